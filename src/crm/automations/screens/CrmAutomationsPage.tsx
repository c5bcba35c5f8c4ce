/*
 * Shows the company's automations in a searchable table, with a switch, an action count and a row
 * menu for each. The loaded rules pass through the search filter into the table, and a row picked
 * there feeds either the editor dialog or the log dialog through local state. Toggling and
 * deleting go straight to their write hooks, deletion after a confirmation. The company role
 * decides whether the controls that change something are offered, while reading the list and the
 * logs needs no such role here.
 */
import { Button, Switch } from '@mantine/core';
import { IconBolt, IconHistory, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { CrmPage } from '@/crm/core/components/CrmPage';
import { isCrmAdminRole } from '@/crm/core/rules/memberRoles';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import { TwoLines } from '@/kit/lists/TwoLines';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { formatDate } from '@/shared/dates';
import { countOf, textFinder } from '@/shared/text';
import { CrmAutomationEditorDialog } from '../components/CrmAutomationEditorDialog';
import { CrmAutomationLogsDialog } from '../components/CrmAutomationLogsDialog';
import {
  type Automation,
  useCrmAutomations,
  useDeleteCrmAutomation,
  useToggleCrmAutomation,
} from '../data/automations';
import { automationTriggerLabels } from '../rules/automations';

/** Rules that do the repeating work; only administrators change them. */
export function CrmAutomationsPage() {
  const isPhone = useIsPhone();
  const automations = useCrmAutomations();
  // Governs the create button, the switch and the edit and delete entries of the menu.
  const canChange = isCrmAdminRole(useCrmCompany().companyRole);
  // One write is shared by all rows, so while it is pending the switches of the whole table are
  // disabled, not just the one clicked.
  const toggle = useToggleCrmAutomation();
  const remove = useDeleteCrmAutomation();
  const [search, setSearch] = useAddressSearch();
  // Kept apart from `editing`, because null there already means a new rule and cannot also mean
  // that the dialog is closed.
  const [isEditing, setIsEditing] = useState(false);
  const [editing, setEditing] = useState<Automation | null>(null);
  // The id doubles as the open state: null leaves the log dialog unmounted, and closing sets it
  // back to null.
  const [logsOf, setLogsOf] = useState<string | null>(null);
  // Searches name and description. Before the data arrives the list is empty, and the same result
  // later decides on the empty message, so a search without a match shows the same text as a
  // company without rules.
  const found = textFinder(automations.data ?? [], ({ name, description }) => [name, description])(search);

  // Null opens the editor for a new rule. Both states are set in one go, so the dialog opens with
  // the right record rather than the one edited before.
  function edit(automation: Automation | null) {
    setEditing(automation);
    setIsEditing(true);
  }

  // The rule's name is the message, so the user sees which one is about to go. Nothing is sent
  // unless the answer is yes.
  async function askToDelete({ id, name }: Automation) {
    const isSure = await confirmDeletion({
      title: 'Tem certeza que deseja excluir esta automação?',
      message: name,
    });
    if (isSure) remove.mutate(id);
  }

  return (
    <CrmPage
      title="Automações"
      subtitle={isPhone ? undefined : 'Configure automações para agilizar seus processos de vendas'}
      actions={
        canChange && (
          <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
            Nova Automação
          </Button>
        )
      }
      search={<SearchField value={search} onChange={setSearch} placeholder="Buscar automações..." />}
    >
      <QueryState
        query={automations}
        isEmpty={() => found.length === 0}
        empty={{ icon: IconBolt, title: 'Nenhuma automação encontrada' }}
      >
        {() => (
          <DataTable
            label="Automações"
            rows={found}
            rowKey={({ id }) => id}
            columns={[
              {
                key: 'name',
                title: 'Nome',
                isMain: true,
                cell: ({ name, description }) => <TwoLines main={name} detail={description ?? ''} />,
              },
              {
                key: 'active',
                title: 'Ativa',
                // The position comes from the row and not from local state, so the click sends the
                // opposite of what the row says: an active rule sends `is_active: false`.
                cell: ({ id, name, is_active }) => (
                  <Switch
                    display="inline-block"
                    aria-label={`Ativar ${name}`}
                    checked={is_active}
                    disabled={!canChange || toggle.isPending}
                    onChange={() => toggle.mutate({ id, is_active: !is_active })}
                  />
                ),
              },
              {
                key: 'trigger',
                title: 'Gatilho',
                // A trigger type without a label is shown by its raw value instead of an empty
                // cell.
                cell: ({ trigger_type }) => automationTriggerLabels[trigger_type] ?? trigger_type,
              },
              {
                key: 'actions',
                title: 'Ações',
                cell: ({ actions }) => countOf(actions.length, 'ação', 'ações'),
              },
              { key: 'created', title: 'Criada em', cell: ({ created_at }) => formatDate(created_at) },
              {
                key: 'menu',
                title: '',
                width: 48,
                onPhone: 'corner',
                // The conditional spreads add either one entry or none, which keeps the order
                // fixed. Without the right to change, `Ver Logs` is the one entry left.
                cell: (row) => (
                  <RowMenu
                    label={`Ações de ${row.name}`}
                    items={[
                      ...(canChange ? [{ label: 'Editar', icon: IconPencil, onClick: () => edit(row) }] : []),
                      { label: 'Ver Logs', icon: IconHistory, onClick: () => setLogsOf(row.id) },
                      ...(canChange
                        ? [
                            {
                              label: 'Excluir',
                              icon: IconTrash,
                              danger: true,
                              onClick: () => askToDelete(row),
                            },
                          ]
                        : []),
                    ]}
                  />
                ),
              },
            ]}
          />
        )}
      </QueryState>
      <CrmAutomationEditorDialog open={isEditing} onOpenChange={setIsEditing} automation={editing} />
      {logsOf && <CrmAutomationLogsDialog id={logsOf} onClose={() => setLogsOf(null)} />}
    </CrmPage>
  );
}
