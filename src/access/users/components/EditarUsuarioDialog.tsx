import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { notice } from '@/shared/notices';
import { type AdminUsuario, useUpdateUsuario } from '../data/usuarios';
import { IdentityFields, useLoginDraft } from './LoginFields';

type Props = { opened: boolean; onClose: () => void; usuario: AdminUsuario };

export function EditarUsuarioDialog({ opened, onClose, usuario }: Props) {
  const { draft, field, startWith } = useLoginDraft();
  const update = useUpdateUsuario();
  useOnOpen(opened, () => startWith({ nome: usuario.nome, email: usuario.email ?? '' }));

  function submit() {
    const nome = draft.nome.trim();
    const email = draft.email.trim();
    if (!nome) return notice.error('Nome é obrigatório');
    if (!email) return notice.error('Email é obrigatório');
    update.mutate({ userId: usuario.id, nome, email }, { onSuccess: onClose });
  }

  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title="Editar Usuário"
      submitDisabled={!draft.nome || !draft.email}
      busy={update.isPending}
      onSubmit={submit}
    >
      <IdentityFields field={field} />
    </FormDialog>
  );
}
