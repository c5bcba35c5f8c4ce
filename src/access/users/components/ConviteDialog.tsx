/*
 * Creates an invite link for a new user and then shows it for copying. One dialog has two faces:
 * while no link exists it is a form for email and role, and the link returned by the mutation
 * switches it to the copy view. Each opening starts again at the form.
 */
import { Button, Group, Text, TextInput } from '@mantine/core';
import { useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { type InviteRole, useGenerateTenantInvite } from '../data/usuarios';

type Props = { opened: boolean; onClose: () => void };

const TITLE = 'Gerar Link de Convite';

export function ConviteDialog({ opened, onClose }: Props) {
  const [email, setEmail] = useState('');
  const [role, setRole] = useState<InviteRole>('user');
  const [link, setLink] = useState('');
  const generate = useGenerateTenantInvite();

  // The link has to go as well: it decides which face is shown, so a leftover one would skip the
  // form and offer the previous invite again.
  useOnOpen(opened, () => {
    setEmail('');
    setRole('user');
    setLink('');
  });

  // An empty string means that no link has been made yet. The mutation's onSuccess passes its
  // result straight to setLink, and that alone brings up this view; closing is left to the person,
  // who still has to copy the link.
  if (link) {
    return (
      <PlainDialog opened={opened} onClose={onClose} title={TITLE}>
        <InviteLink link={link} />
        <Group justify="flex-end" mt="lg">
          <Button onClick={onClose}>Fechar</Button>
        </Group>
      </PlainDialog>
    );
  }
  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title={TITLE}
      submitLabel="Gerar Link"
      busy={generate.isPending}
      changed={false}
      onSubmit={() => generate.mutate({ email, inviteRole: role }, { onSuccess: setLink })}
    >
      <Text c="dimmed">
        Gere um link para convidar novos usuários para a empresa. O link expira em 7 dias.
      </Text>
      <TextInput
        label="Email (opcional)"
        type="email"
        placeholder="nome@empresa.com.br"
        description="Se preenchido, apenas este email poderá usar o convite."
        value={email}
        onChange={(event) => setEmail(event.currentTarget.value)}
      />
      <div>
        <Text fw={600} size="sm" mb={6}>
          Papel
        </Text>
        <SegmentedFilter
          label="Papel"
          fullWidth
          value={role}
          onChange={setRole}
          options={[
            { value: 'user', label: 'Usuário' },
            { value: 'admin', label: 'Administrador' },
          ]}
        />
      </div>
    </FormDialog>
  );
}

/**
 * Focusing the field selects the whole link, so it can also be copied by hand if the copy button
 * fails.
 */
const InviteLink = ({ link }: { link: string }) => (
  <>
    <Group gap="xs" align="flex-end" wrap="nowrap">
      <TextInput
        flex={1}
        label="Link do convite"
        readOnly
        value={link}
        onFocus={(event) => event.currentTarget.select()}
      />
      <CopyTextButton text={link} withText success="Link copiado!" failure="Erro ao copiar link" />
    </Group>
    <Text c="dimmed" size="sm" mt="xs">
      Compartilhe este link com o usuário que deseja convidar.
    </Text>
  </>
);
