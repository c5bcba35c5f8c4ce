/*
 * Shows the list of proposals and opens the dialogs to view, edit, send or create one. The page
 * holds a single state that says which dialog is open and for which proposal, and the list merely
 * reports what was chosen. That state drives one query shared by the dialogs. Viewing uses the
 * query directly, while editing and sending wait for the result of useFreshStart. The list keeps
 * its own filters: the status goes into its query, the search works on the rows already loaded.
 */
import { Button } from '@mantine/core';
import { IconEye, IconFileText, IconPencil, IconPlus, IconSend, IconTrash } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { CrmPage } from '@/crm/core/components/CrmPage';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { SelectField } from '@/kit/pickers/SelectField';
import { useFreshStart } from '@/kit/records/useFreshStart';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { textFinder } from '@/shared/text';
import { ProposalEditorDialog } from '../components/ProposalEditorDialog';
import { ProposalViewerDialog } from '../components/ProposalViewerDialog';
import { SendProposalDialog } from '../components/SendProposalDialog';
import {
  type ListedProposal,
  useCrmProposal,
  useCrmProposals,
  useDeleteCrmProposal,
} from '../data/proposals';
import { proposalStatus, proposalStatuses } from '../rules/proposal';
import styles from './CrmProposalsPage.module.css';

/**
 * Null means that no dialog is open. An id of null goes with 'edit' and stands for a new proposal;
 * viewing and sending name an existing one.
 */
type Open = { dialog: 'edit' | 'view' | 'send'; id: string | null } | null;

/**
 * 'all' is an option of this filter and not a status that a proposal can have, so it must be
 * translated before it reaches the query.
 */
const statusOptions = [{ value: 'all', label: 'Todos os status' }, ...proposalStatuses];

/** What was offered to whom, and what became of it. */
export function CrmProposalsPage() {
  // One state for all dialogs, so two can't be open at once. Going from viewing to sending swaps
  // the dialog and keeps the id.
  const [open, setOpen] = useState<Open>(null);
  // For a new proposal the id is null here, just as when nothing is open. The editor then opens at
  // once and gets null; with an id it waits for data, and a plain dialog shows the state of the
  // query until then.
  const query = useCrmProposal(open?.id ?? null);
  // What is edited or sent is the proposal as it stands now, not as it was read some minutes ago.
  const proposal = useFreshStart(query, Boolean(open?.id) && open?.dialog !== 'view');
  const close = () => setOpen(null);
  return (
    <CrmPage
      title="Propostas Comerciais"
      subtitle="Crie e gerencie propostas profissionais para seus clientes"
      actions={
        <Button
          leftSection={<IconPlus size={18} aria-hidden />}
          onClick={() => setOpen({ dialog: 'edit', id: null })}
        >
          Nova Proposta
        </Button>
      }
    >
      <ProposalList onOpen={(dialog, id) => setOpen({ dialog, id })} />
      {open?.dialog === 'view' && (
        <ProposalViewerDialog
          query={query}
          onClose={close}
          onSend={() => setOpen({ ...open, dialog: 'send' })}
        />
      )}
      {open?.dialog === 'edit' && (!open.id || proposal.data) && (
        <ProposalEditorDialog proposal={proposal.data ?? null} onClose={close} />
      )}
      {open?.dialog === 'send' && proposal.data && (
        <SendProposalDialog proposal={proposal.data} onClose={close} />
      )}
      {open?.id && open.dialog !== 'view' && !proposal.data && (
        <ViewDialog
          opened
          onClose={close}
          title={open.dialog === 'edit' ? 'Editar Proposta' : 'Enviar Proposta'}
        >
          <QueryState query={proposal}>{() => null}</QueryState>
        </ViewDialog>
      )}
    </CrmPage>
  );
}

/**
 * With || a blank contact name also gives way to the account, and the dash appears when neither
 * has a name.
 */
const clientOf = ({ contact, account }: ListedProposal) => contact?.name || account?.razao_social || '-';

/**
 * Stays mounted beside the open dialog, so opening and closing one leaves the list in place.
 */
function ProposalList({ onOpen }: { onOpen: (dialog: 'edit' | 'view' | 'send', id: string) => void }) {
  const [status, setStatus] = useAddressParam<string>('status', 'all');
  const [search, setSearch] = useAddressSearch();
  // An empty filter asks for every status. Clearing the select gives null, which is set back to
  // 'all' and so ends up here as well.
  const proposals = useCrmProposals(status === 'all' ? {} : { status });
  const remove = useDeleteCrmProposal();
  // The finder is rebuilt when the rows change, not at each keystroke; the search text is passed
  // in later. Until the rows have loaded it works on an empty list. A proposal can be found by its
  // title, its contact or its account.
  const find = useMemo(
    () =>
      textFinder(proposals.data ?? [], ({ title, contact, account }) => [
        title,
        contact?.name,
        account?.razao_social,
      ]),
    [proposals.data],
  );

  // Waits for the answer and shows the title in the question, so that the user sees which proposal
  // is meant. Without a yes nothing is deleted.
  async function askToDelete({ id, title }: ListedProposal) {
    const isSure = await confirmDeletion({
      title: 'Tem certeza que deseja excluir esta proposta?',
      message: title,
    });
    if (isSure) remove.mutate(id);
  }

  return (
    <>
      <div className={styles.filters}>
        <SearchField value={search} onChange={setSearch} placeholder="Buscar propostas..." />
        <SelectField
          label="Status"
          hideLabel
          options={statusOptions}
          value={status}
          onChange={(value) => setStatus(value ?? 'all')}
        />
      </div>
      <QueryState
        query={proposals}
        isEmpty={() => find(search).length === 0}
        empty={{ icon: IconFileText, title: 'Nenhuma proposta encontrada' }}
      >
        {() => (
          <DataTable
            label="Propostas"
            rows={find(search)}
            rowKey={({ id }) => id}
            onRowClick={({ id }) => onOpen('view', id)}
            columns={[
              { key: 'title', title: 'Título', cell: ({ title }) => title, onPhone: 'title' },
              { key: 'client', title: 'Cliente', cell: clientOf },
              {
                key: 'value',
                title: 'Valor',
                align: 'right',
                // A total of 0 is shown as a dash too, like a missing one.
                cell: ({ total_value }) => (total_value ? formatMoney(total_value) : '-'),
              },
              {
                key: 'status',
                title: 'Status',
                // A status missing from proposalStatuses still gets a pill, neutral and without a
                // label, and doesn't break the row.
                cell: (row) => (
                  <StatusPill
                    size="sm"
                    tone={proposalStatus(row.status)?.tone ?? 'neutral'}
                    label={proposalStatus(row.status)?.label ?? ''}
                  />
                ),
              },
              {
                key: 'valid',
                title: 'Validade',
                cell: ({ valid_until }) => formatDate(valid_until) || '-',
              },
              {
                key: 'views',
                title: 'Visualizações',
                align: 'right',
                cell: ({ view_count }) => view_count,
              },
              {
                key: 'menu',
                title: '',
                width: 48,
                onPhone: 'corner',
                // This menu offers sending for drafts only. A sent proposal gets the entry back
                // once its prices are edited, as that turns it into a draft again.
                cell: (row) => (
                  <RowMenu
                    label={`Ações de ${row.title}`}
                    items={[
                      { label: 'Visualizar', icon: IconEye, onClick: () => onOpen('view', row.id) },
                      { label: 'Editar', icon: IconPencil, onClick: () => onOpen('edit', row.id) },
                      ...(row.status === 'draft'
                        ? [{ label: 'Enviar', icon: IconSend, onClick: () => onOpen('send', row.id) }]
                        : []),
                      { label: 'Excluir', icon: IconTrash, danger: true, onClick: () => askToDelete(row) },
                    ]}
                  />
                ),
              },
            ]}
          />
        )}
      </QueryState>
    </>
  );
}
