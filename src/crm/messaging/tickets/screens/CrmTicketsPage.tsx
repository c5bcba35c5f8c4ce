/*
 * Lists the company's tickets with counts, a status filter, a search and a menu of actions per
 * row. The two filters work in different places: the status goes into the query, so another choice
 * is another read, while the search only narrows the rows already here. Both come from the address
 * rather than from local state. A click on a row or 'Ver Detalhes' opens the detail dialog through
 * show(), and the menu's other actions write a status at once, without opening it.
 */
import { Button } from '@mantine/core';
import { IconCheck, IconEye, IconLifebuoy, IconPlayerPlay, IconPlus } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import { TwoLines } from '@/kit/lists/TwoLines';
import type { TableColumn } from '@/kit/lists/tableView';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatDateTime } from '@/shared/dates';
import { textFinder } from '@/shared/text';
import { nameOfAccount } from '../../../core/accounts/rules/names';
import { CrmPage } from '../../../core/components/CrmPage';
import { CrmTicketDetailDialog } from '../components/CrmTicketDetailDialog';
import { NewTicketDialog } from '../components/NewTicketDialog';
import { type Ticket, useCrmTickets, useSetTicketStatus } from '../data/tickets';
import { pillOf, ticketKinds, ticketPriorities, ticketStatuses } from '../rules/tickets';

/**
 * Built from ticketStatuses, so a status added there appears here by itself. 'all' is what
 * fetchTickets takes as no filter.
 */
const filters = [
  { value: 'all', label: 'Todos' },
  ...ticketStatuses.map(({ value, filter }) => ({ value, label: filter })),
];

export function CrmTicketsPage() {
  const [status, setStatus] = useAddressParam<string>('status', 'all');
  const [search, setSearch] = useAddressSearch();
  const tickets = useCrmTickets(status);
  const write = useSetTicketStatus();
  // NewTicketDialog stays mounted whatever this says, which is why a half-typed ticket survives
  // closing.
  const [isCreating, setIsCreating] = useState(false);
  const [opened, setOpened] = useState<Ticket | null>(null);
  // Apart from opened: closing leaves the ticket in place, so the dialog does not lose its content
  // while it closes.
  const [isOpen, setIsOpen] = useState(false);
  // Rebuilt when the rows change, not at each letter typed. Account and contact may be missing,
  // hence the optional chaining.
  const find = useMemo(
    () =>
      textFinder(tickets.data ?? [], ({ titulo, account, contact }) => [
        titulo,
        account?.razao_social,
        account?.nome_fantasia,
        contact?.name,
      ]),
    [tickets.data],
  );
  const found = find(search);
  // A dash until rows are read, so that 0 means a real zero.
  const count = (wanted: string) => tickets.data?.filter((ticket) => ticket.status === wanted).length ?? '–';

  // Keeps the row as it was when clicked; the dialog reads the ticket anew by its id.
  function show(ticket: Ticket) {
    setOpened(ticket);
    setIsOpen(true);
  }

  const columns: TableColumn<Ticket>[] = [
    {
      key: 'ticket',
      title: 'Ticket',
      isMain: true,
      onPhone: 'title',
      sortBy: ({ titulo }) => titulo,
      cell: ({ titulo, descricao }) => <TwoLines main={titulo} detail={descricao} />,
    },
    {
      key: 'conta',
      title: 'Conta/Contato',
      // The account goes before the contact: with both, only the account shows. Without one, an
      // empty contact name is passed over for the phone, and a missing phone for '-'.
      cell: ({ account, contact }) =>
        account ? nameOfAccount(account) : contact?.name || contact?.phone || '-',
    },
    {
      key: 'tipo',
      title: 'Tipo',
      // Kinds have no tone, so they are plain text instead of a pill; one not in the list is shown
      // as stored.
      cell: ({ tipo }) => ticketKinds.find(({ value }) => value === tipo)?.label ?? tipo,
    },
    {
      key: 'prioridade',
      title: 'Prioridade',
      cell: ({ prioridade }) => <StatusPill size="sm" {...pillOf(ticketPriorities, prioridade)} />,
    },
    {
      key: 'status',
      title: 'Status',
      cell: (ticket) => <StatusPill size="sm" {...pillOf(ticketStatuses, ticket.status)} />,
    },
    {
      key: 'criado',
      title: 'Criado em',
      // Sorts by the stored time, not by the text shown.
      sortBy: ({ created_at }) => created_at,
      cell: ({ created_at }) => formatDateTime(created_at),
    },
    {
      key: 'acoes',
      title: 'Ações',
      align: 'right',
      onPhone: 'corner',
      cell: (ticket) => (
        <RowMenu
          label={`Ações de ${ticket.titulo}`}
          items={[
            { label: 'Ver Detalhes', icon: IconEye, onClick: () => show(ticket) },
            {
              label: 'Iniciar Atendimento',
              icon: IconPlayerPlay,
              onClick: () => write.mutate({ id: ticket.id, status: 'em_andamento' }),
            },
            {
              label: 'Marcar Resolvido',
              icon: IconCheck,
              // By way of stampsFor this also sets resolved_at, which 'em_andamento' above does
              // not.
              onClick: () => write.mutate({ id: ticket.id, status: 'resolvido' }),
            },
          ]}
        />
      ),
    },
  ];

  return (
    <CrmPage
      title="Suporte / Tickets"
      subtitle="Gerencie solicitações de suporte e atendimento"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => setIsCreating(true)}>
          Novo Ticket
        </Button>
      }
      search={<SearchField value={search} onChange={setSearch} placeholder="Buscar tickets..." />}
    >
      <KpiGrid>
        <KpiTile title="Total de Tickets" value={tickets.data?.length ?? '–'} />
        <KpiTile title="Abertos" value={count('aberto')} />
        <KpiTile title="Em Andamento" value={count('em_andamento')} />
        <KpiTile title="Resolvidos" value={count('resolvido')} />
      </KpiGrid>
      <div style={{ maxWidth: 260 }}>
        <SelectField
          label="Status"
          options={filters}
          value={status}
          onChange={(next) => setStatus(next ?? 'all')}
        />
      </div>
      <QueryState
        query={tickets}
        isEmpty={() => found.length === 0}
        empty={{
          icon: IconLifebuoy,
          title: 'Nenhum ticket encontrado',
          text: search ? 'Tente ajustar sua busca' : 'Crie seu primeiro ticket',
        }}
      >
        {() => (
          <DataTable
            label="Tickets"
            columns={columns}
            rows={found}
            rowKey={({ id }) => id}
            onRowClick={show}
          />
        )}
      </QueryState>
      <NewTicketDialog open={isCreating} onOpenChange={setIsCreating} />
      <CrmTicketDetailDialog open={isOpen} onOpenChange={setIsOpen} ticket={opened} />
    </CrmPage>
  );
}
