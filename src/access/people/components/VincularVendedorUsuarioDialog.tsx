/*
 * Links a salesperson to an existing user account by email, replaces that link or removes it.
 * Linking goes through the form's submit and unlinking through a separate button, each with its
 * own mutation. Both end in close, which clears the typed email and old errors, because the
 * component stays mounted between openings.
 */
import { Button, Text, TextInput } from '@mantine/core';
import { IconUnlink } from '@tabler/icons-react';
import { useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { type LinkableVendedor, useLinkedEmail, useLinkLogin, useUnlinkLogin } from '../data/loginLink';
import { isEmail } from '../rules/vendedorForm';
import styles from './VincularVendedorUsuarioDialog.module.css';

type Props = { open: boolean; onOpenChange: (open: boolean) => void; vendedor: LinkableVendedor | null };

/** Ties a salesperson who was imported or created without a login to one. */
export function VincularVendedorUsuarioDialog({ open, onOpenChange, vendedor }: Props) {
  const [email, setEmail] = useState('');
  const [fault, setFault] = useState<string | null>(null);
  const link = useLinkLogin();
  const unlink = useUnlinkLogin();
  // The account's email is asked for only while the dialog is open; closed, the hook gets null.
  const linkedEmail = useLinkedEmail(open ? vendedor?.user_id : null).data;
  const isLinked = Boolean(vendedor?.user_id);
  // Shared by both actions, so linking can't start while unlinking is running, nor the other way
  // round.
  const isBusy = link.isPending || unlink.isPending;

  // Every way out passes through here: cancelling, a finished link and a finished unlink. Without
  // the resets, the next person would open with the previous email or error.
  function close() {
    setEmail('');
    setFault(null);
    link.reset();
    unlink.reset();
    onOpenChange(false);
  }

  async function submit() {
    if (!vendedor) return;
    // An error from an earlier unlink would otherwise stay on screen beside the result of this
    // attempt.
    unlink.reset();
    const isValid = isEmail(email);
    // Checked on submit only, so the message stays while the email is being corrected and goes at
    // the next valid submit or on closing.
    setFault(isValid ? null : 'Email inválido');
    if (!isValid) return;
    // If linking fails, the await throws and close is skipped: the dialog stays open with the
    // email, and the rejection passes to whoever called submit.
    await link.mutateAsync({ vendedor, email });
    close();
  }

  return (
    <FormDialog
      opened={open && vendedor !== null}
      onClose={close}
      title="Vincular Vendedor a Usuário"
      submitLabel={isLinked ? 'Alterar Vínculo' : 'Vincular'}
      busy={isBusy}
      changed={email !== ''}
      onSubmit={submit}
    >
      <Text c="dimmed">
        {isLinked
          ? 'Este vendedor já está vinculado a um usuário. Você pode desvincular ou vincular a outro usuário.'
          : 'Vincule este vendedor a uma conta de usuário existente. As metas e visitas dele vão junto.'}
      </Text>
      <div className={styles.person}>
        <div>
          <strong>{vendedor?.nome}</strong>
          <span>Código: {vendedor?.codigo}</span>
          {linkedEmail && <span>Vinculado a: {linkedEmail}</span>}
        </div>
        {isLinked && (
          <Button
            variant="subtle"
            color="red"
            size="compact-md"
            leftSection={<IconUnlink size={18} aria-hidden />}
            loading={unlink.isPending}
            disabled={isBusy}
            onClick={() => vendedor && unlink.mutate(vendedor, { onSuccess: close })}
          >
            Desvincular
          </Button>
        )}
      </div>
      {unlink.error && (
        <Text c="red" role="alert">
          {unlink.error.message || 'Erro ao desvincular vendedor'}
        </Text>
      )}
      <TextInput
        label="Email do Usuário"
        type="email"
        placeholder="nome@empresa.com.br"
        description="Digite o email do usuário que deseja vincular a este vendedor."
        value={email}
        error={fault}
        disabled={isBusy}
        onChange={(event) => setEmail(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
