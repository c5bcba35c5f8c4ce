/*
 * A form that adds one user to the CRM with a role. It offers the users that mayJoin accepts and
 * who are not yet members; there only an explicit false in aprovado or ativo shuts somebody out,
 * so a missing value passes.
 */
import { useState } from 'react';
import { type AdminUsuario, useAdminUsuarios } from '@/access/users/data/usuarios';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { type CrmMember, crmMemberRoles, useAddCrmMember } from '../data/crmMembers';

/**
 * The members come from the caller and serve only to leave people out of the choice. They are
 * compared by user_id, since a member's own id is that of the membership.
 */
type Props = DialogState & { companyId: string; members: readonly CrmMember[] };

/** Customers order through the portal; they have no place in the CRM. */
const mayJoin = ({ aprovado, ativo, roles }: AdminUsuario) =>
  aprovado !== false && ativo !== false && !roles.includes('cliente');

export function AdicionarMembroDialog({ open, onOpenChange, companyId, members }: Props) {
  const users = useAdminUsuarios();
  const add = useAddCrmMember();
  // Null until somebody is chosen, which keeps the submit button disabled; the check in onSubmit
  // also narrows the type for the write.
  const [userId, setUserId] = useState<string | null>(null);
  const [role, setRole] = useState('attendant');
  // The dialog stays mounted while closed, so without this reset the last choice would still stand
  // there at the next opening.
  useOnOpen(open, () => {
    setUserId(null);
    setRole('attendant');
  });
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Adicionar Membro ao CRM"
      submitLabel="Adicionar"
      submitDisabled={!userId}
      onSubmit={() =>
        userId && closeWhenDone(add.mutateAsync({ companyId, userId, role }), () => onOpenChange(false))
      }
    >
      <SelectField
        label="Usuário"
        placeholder="Selecione um usuário"
        description="Pessoas da empresa que já podem entrar no sistema"
        emptyText="Ninguém mais para adicionar"
        query={users}
        toOption={(user: AdminUsuario) =>
          mayJoin(user) && !members.some(({ user_id }) => user_id === user.id)
            ? { value: user.id, label: `${user.nome} (${user.email})` }
            : null
        }
        value={userId}
        onChange={setUserId}
      />
      <SelectField
        label="Função"
        options={crmMemberRoles}
        value={role}
        onChange={(chosen) => chosen && setRole(chosen)}
      />
    </FormDialog>
  );
}
