/*
 * Creates a user from name, email and password. The draft outlives closing the dialog and is
 * emptied only after the user has been created, so a failed attempt can be corrected and sent
 * again.
 */
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { notice } from '@/shared/notices';
import { useCreateUsuario } from '../data/usuarios';
import { passwordFault } from '../rules/userFilters';
import { IdentityFields, NewPasswordFields, useLoginDraft } from './LoginFields';

type Props = { opened: boolean; onClose: () => void };

export function NovoUsuarioDialog({ opened, onClose }: Props) {
  const { draft, field, clear } = useLoginDraft();
  const create = useCreateUsuario();

  function submit() {
    // The repeated password serves only the comparison and is split off, so it is not sent with
    // the login.
    const { confirmPassword, ...login } = draft;
    const fault = passwordFault(login.password, confirmPassword);
    if (fault) return notice.error(fault);
    create.mutate(login, {
      onSuccess: () => {
        // Clears before closing, as the next opening would otherwise show this user's data and
        // password.
        clear();
        onClose();
      },
    });
  }

  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title="Criar Novo Usuário"
      submitLabel="Criar Usuário"
      submitDisabled={!draft.email || !draft.nome || !draft.password}
      busy={create.isPending}
      // What was typed is still there at the next opening.
      changed={false}
      onSubmit={submit}
    >
      <IdentityFields field={field} />
      <NewPasswordFields field={field} label="Senha" />
    </FormDialog>
  );
}
