/*
 * Lists the members of the company's CRM, lets an administrator change their role or remove them,
 * and opens the dialog that adds one. The company comes first: its id starts the query for the
 * members and goes to the dialog. The columns' handlers and the dialog write through the hooks of
 * crmMembers.
 */
import { ActionIcon, Badge, Button, Text } from '@mantine/core';
import { IconTrash, IconUserPlus } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import { Section } from '@/kit/page/Section';
import { SelectField } from '@/kit/pickers/SelectField';
import {
  type CrmMember,
  crmMemberRoles,
  useChangeCrmRole,
  useCrmGlobalCompany,
  useCrmMembers,
  useRemoveCrmMember,
} from '../data/crmMembers';
import { AdicionarMembroDialog } from './AdicionarMembroDialog';

/** Who works in the CRM, and in which role. */
export function CrmEmpresasSection() {
  const company = useCrmGlobalCompany();
  // Until the company's id has arrived this is called with undefined, which keeps the query
  // switched off. The hook itself has to run in every render.
  const members = useCrmMembers(company.data);
  const changeRole = useChangeCrmRole();
  const remove = useRemoveCrmMember();
  const [isAdding, setIsAdding] = useState(false);

  // Takes the id of the membership, not of the user, as the delete works on that row.
  async function askToRemove(id: string, isAdmin: boolean) {
    // isAdmin changes only the wording, because an administrator becomes a member again on opening
    // the CRM; the removal itself is the same.
    const isSure = await confirmDeletion({
      title: 'Remover membro?',
      message: isAdmin
        ? 'Administradores do sistema continuam com acesso ao CRM e voltam a ser membros quando o abrem.'
        : 'O usuário perderá acesso ao módulo CRM.',
      confirmLabel: 'Remover',
    });
    // A declined question ends here with nothing written.
    if (isSure) remove.mutate(id);
  }

  // Built inside the component because the cells call its mutations. A member's profile can be
  // null, so names and addresses fall back to a dash and the labels to 'membro'.
  const columns: TableColumn<CrmMember>[] = [
    { key: 'usuario', title: 'Usuário', isMain: true, cell: ({ profile }) => profile?.nome ?? '—' },
    { key: 'email', title: 'Email', cell: ({ profile }) => profile?.email ?? '—' },
    {
      key: 'funcao',
      title: 'Função',
      width: 200,
      onPhone: 'wide',
      // The value comes from the row and not from local state. A cleared field or the role that
      // the member already has writes nothing.
      cell: ({ id, role, profile }) => (
        <SelectField
          label={`Função de ${profile?.nome ?? 'membro'}`}
          hideLabel
          options={crmMemberRoles}
          value={role}
          onChange={(chosen) => chosen && chosen !== role && changeRole.mutate({ id, role: chosen })}
        />
      ),
    },
    {
      key: 'acoes',
      title: 'Ações',
      align: 'right',
      onPhone: 'corner',
      cell: ({ id, profile, isAdmin }) => (
        <ActionIcon
          title="Remover"
          aria-label={`Remover ${profile?.nome ?? 'membro'}`}
          onClick={() => askToRemove(id, isAdmin)}
        >
          <IconTrash size={19} aria-hidden />
        </ActionIcon>
      ),
    },
  ];

  // The first section has only a heading and stays outside QueryState, so it shows before the
  // company is known. The dialog sits inside, where companyId is certain to exist. The line above
  // the table reads '1 membro' for one row and '2 membros' for two.
  return (
    <>
      <Section
        plain
        title="Configurações do CRM"
        description="Gerencie os membros que têm acesso ao módulo CRM"
        actions={<Badge color="green">CRM Ativo</Badge>}
      >
        {null}
      </Section>
      <QueryState query={company}>
        {(companyId) => (
          <Section
            plain
            title="Membros do CRM"
            description="Usuários com acesso ao módulo CRM WhatsApp"
            actions={
              <Button leftSection={<IconUserPlus size={18} aria-hidden />} onClick={() => setIsAdding(true)}>
                Adicionar Membro
              </Button>
            }
          >
            <QueryState
              query={members}
              empty={{
                title:
                  'Nenhum membro adicionado. Adicione usuários com role "crm" para que tenham acesso ao módulo.',
              }}
            >
              {(rows) => (
                <>
                  <Text c="dimmed" size="sm">
                    {rows.length} membro{rows.length !== 1 && 's'}
                  </Text>
                  <DataTable label="Membros do CRM" columns={columns} rows={rows} rowKey={({ id }) => id} />
                </>
              )}
            </QueryState>
            <AdicionarMembroDialog
              open={isAdding}
              onOpenChange={setIsAdding}
              companyId={companyId}
              members={members.data ?? []}
            />
          </Section>
        )}
      </QueryState>
    </>
  );
}
