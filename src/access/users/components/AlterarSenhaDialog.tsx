/*
 * Lets an administrator set a new password for a given user. The shared login draft holds both
 * entries, the password rule checks them on submit, and the dialog closes once the update
 * succeeds.
 */
import { Text } from '@mantine/core';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { notice } from '@/shared/notices';
import { type AdminUsuario, useUpdatePassword } from '../data/usuarios';
import { passwordFault } from '../rules/userFilters';
import { NewPasswordFields, useLoginDraft } from './LoginFields';

type Props = { opened: boolean; onClose: () => void; usuario: AdminUsuario };

export function AlterarSenhaDialog({ opened, onClose, usuario }: Props) {
  const { draft, field, clear } = useLoginDraft();
  const update = useUpdatePassword();
  // Empties the draft at each opening, so a password typed for one user is not still there for the
  // next.
  useOnOpen(opened, clear);

  function submit() {
    const fault = passwordFault(draft.password, draft.confirmPassword);
    // A fault ends the submit before any request; the entries stay for correction.
    if (fault) return notice.error(fault);
    update.mutate({ userId: usuario.id, newPassword: draft.password }, { onSuccess: onClose });
  }

  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title="Alterar Senha"
      submitDisabled={!draft.password || !draft.confirmPassword}
      busy={update.isPending}
      onSubmit={submit}
    >
      <Text>
        Alterando senha de <b>{usuario.nome}</b> ({usuario.email})
      </Text>
      <NewPasswordFields field={field} label="Nova Senha" />
    </FormDialog>
  );
}
