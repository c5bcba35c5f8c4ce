/*
 * Edits a user's name and email. The form starts from the given user, and on submit the trimmed
 * values are compared with those first seen to work out the changes to send.
 */
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
import { notice } from '@/shared/notices';
import { type AdminUsuario, useUpdateUsuario } from '../data/usuarios';
import { IdentityFields } from './LoginFields';

type Props = { opened: boolean; onClose: () => void; usuario: AdminUsuario };

export function EditarUsuarioDialog({ opened, onClose, usuario }: Props) {
  // A missing email becomes an empty string, which keeps the input controlled.
  const { form, seen, change } = useDialogForm(opened, { nome: usuario.nome, email: usuario.email ?? '' });
  const update = useUpdateUsuario();

  function submit() {
    const nome = form.nome.trim();
    const email = form.email.trim();
    // The button is only disabled for empty fields; a name of spaces gets past it and is caught
    // here after trimming.
    if (!nome) return notice.error('Nome é obrigatório');
    if (!email) return notice.error('Email é obrigatório');
    update.mutate(
      { userId: usuario.id, changes: changedColumns(seen, { nome, email }) },
      { onSuccess: onClose },
    );
  }

  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title="Editar Usuário"
      submitDisabled={!form.nome || !form.email}
      busy={update.isPending}
      onSubmit={submit}
    >
      <IdentityFields
        field={(name) => ({
          value: form[name],
          onChange: (event) => change({ [name]: event.currentTarget.value }),
        })}
      />
    </FormDialog>
  );
}
