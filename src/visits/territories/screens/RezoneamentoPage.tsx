/*
 * Lists the requests to pass customers between salespeople, with a status filter, counts and a
 * button that opens the form for a new one. The chosen status goes into the database query, and
 * the rows that come back feed both the tiles and the table. Administrators get one more column,
 * in which a waiting request can be approved or rejected after a confirmation. The decision hooks
 * check the role again before they write, so the hidden column is not the only barrier.
 */
import { ActionIcon, Button, Tooltip } from '@mantine/core';
import { IconArrowRight, IconCheck, IconMap, IconPlus, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { useIsAdmin } from '@/access/data/roles';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { FilterChips } from '@/kit/fields/FilterChips';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { formatDate } from '@/shared/dates';
import { AppPage } from '@/shell/components/AppPage';
import { NextStep } from '@/shell/components/NextStep';
import { SolicitarRezoneamentoDialog } from '../components/SolicitarRezoneamentoDialog';
import {
  type Rezoneamento,
  useAprovarRezoneamento,
  useRejeitarRezoneamento,
  useRezoneamentos,
} from '../data/rezoneamentos';

/**
 * Keyed by the status text of a row; the status cell takes both tone and label from here.
 */
const looks: Record<string, { label: string; tone: string }> = {
  pendente: { label: 'Pendente', tone: 'warning' },
  aprovado: { label: 'Aprovado', tone: 'success' },
  rejeitado: { label: 'Rejeitado', tone: 'danger' },
};

/**
 * 'all' is not a status of a row: the page turns it into undefined, which leaves the filter out of
 * the query. The other values go to the database as they stand and have to match the stored text
 * exactly.
 */
const filters = [
  { value: 'all', label: 'Todos' },
  { value: 'pendente', label: 'Pendentes' },
  { value: 'aprovado', label: 'Aprovados' },
  { value: 'rejeitado', label: 'Rejeitados' },
];

/**
 * Built once outside the component, so users without the decision column get the same array at
 * every render.
 */
const columns: TableColumn<Rezoneamento>[] = [
  {
    key: 'cliente',
    title: 'Cliente',
    isMain: true,
    onPhone: 'title',
    cell: ({ cliente }) => (
      <>
        {customerNameOf(cliente)}
        <p className={parts.quiet}>{cliente?.cidade}</p>
      </>
    ),
  },
  {
    key: 'transferencia',
    title: 'Transferência',
    onPhone: 'wide',
    // The request dialog stores a null origin for a customer whom nobody serves, so that case has
    // words of its own, while a missing target shows a dash.
    cell: ({ vendedor_origem, vendedor_destino }) => (
      <span className={parts.toolbar}>
        {vendedor_origem?.nome ?? 'Sem vendedor'}
        <IconArrowRight size={16} aria-label="para" />
        {vendedor_destino?.nome ?? '-'}
      </span>
    ),
  },
  { key: 'motivo', title: 'Motivo', onPhone: 'line', cell: ({ motivo }) => motivo || '-' },
  {
    key: 'status',
    title: 'Status',
    // A status without an entry in looks still shows, in a neutral tone and with its raw text as
    // the label.
    cell: ({ status }) => (
      <StatusPill tone={looks[status]?.tone ?? 'neutral'} label={looks[status]?.label ?? status} />
    ),
  },
  { key: 'data', title: 'Data', cell: ({ created_at }) => formatDate(created_at) },
];

export function RezoneamentoPage() {
  const [status, setStatus] = useAddressParam<string>('status', 'all');
  const [isAsking, setIsAsking] = useState(false);
  // The status is part of the query key in useRezoneamentos, so results of different filters are
  // kept apart.
  const requests = useRezoneamentos(status === 'all' ? undefined : status);
  // While the role is loading this is false, and the decision column joins the table once the
  // answer is yes.
  const isAdmin = useIsAdmin().data === true;
  // Counts among the loaded rows. A dash stands there until they have arrived, so a 0 means that
  // rows were read and none has this status.
  const countOf = (wanted: string) => requests.data?.filter((one) => one.status === wanted).length ?? '–';
  return (
    <AppPage title="Rezoneamento" subtitle="Gerencie transferências de clientes entre vendedores" back="/">
      <div className={parts.toolbar} data-spread>
        <FilterChips label="Status" options={filters} value={status} onChange={setStatus} />
        <div className={parts.line}>
          <Button
            component={Link}
            to="/rezoneamento/visual"
            variant="default"
            leftSection={<IconMap size={18} aria-hidden />}
          >
            Visual
          </Button>
          <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => setIsAsking(true)}>
            Novo
          </Button>
        </div>
      </div>
      <KpiGrid>
        <KpiTile title="Pendentes" value={countOf('pendente')} />
        <KpiTile title="Aprovados" value={countOf('aprovado')} />
        <KpiTile title="Rejeitados" value={countOf('rejeitado')} />
      </KpiGrid>
      <QueryState query={requests} empty={{ title: 'Nenhum rezoneamento encontrado', text: <NextStep /> }}>
        {(rows) => (
          <DataTable
            label="Solicitações de rezoneamento"
            rows={rows}
            rowKey={({ id }) => id}
            columns={isAdmin ? [...columns, decisionColumn] : columns}
          />
        )}
      </QueryState>
      <SolicitarRezoneamentoDialog open={isAsking} onOpenChange={setIsAsking} />
    </AppPage>
  );
}

/**
 * Stands below the page that uses it, which works because the page reads it while rendering, after
 * the whole module has run. At the top level above, a const declared later could not be read yet.
 */
const decisionColumn: TableColumn<Rezoneamento> = {
  key: 'acoes',
  title: 'Ações',
  onPhone: 'corner',
  // For a decided request this is false, which React draws as nothing. Decision is a component of
  // its own because it calls hooks, which a cell drawn for some rows and not for others could not
  // do directly.
  cell: (request) => request.status === 'pendente' && <Decision request={request} />,
};

/**
 * Each waiting row has its own pair of write hooks, so a running decision turns off the buttons of
 * its own row and not those of the others.
 */
function Decision({ request: { id, cliente, vendedor_destino } }: { request: Rezoneamento }) {
  const approve = useAprovarRezoneamento();
  const reject = useRejeitarRezoneamento();
  // Either write turns off both buttons, so a request cannot be rejected from this row while its
  // approval is still under way.
  const isRunning = approve.isPending || reject.isPending;
  // Part of the button labels as well as of the questions, so that a screen reader can tell the
  // buttons of one row from those of another.
  const name = cliente?.razao_social ?? '';

  async function handleApprove() {
    const isSure = await confirmAction({
      title: 'Aprovar Rezoneamento',
      message: `O cliente ${name} será transferido para ${vendedor_destino?.nome ?? ''}.`,
      confirmLabel: 'Aprovar',
    });
    // mutate and not mutateAsync: there is no promise to wait for here, and the texts for success
    // and failure are given in the hook.
    if (isSure) approve.mutate(id);
  }
  async function handleReject() {
    const isSure = await confirmAction({
      title: 'Rejeitar Rezoneamento',
      message: `A solicitação do cliente ${name} será rejeitada.`,
      confirmLabel: 'Rejeitar',
      danger: true,
    });
    // The row may have been decided elsewhere since it was loaded. useRejeitarRezoneamento looks
    // for the pending status again in its update, so the answer does not rest on what this row
    // shows.
    if (isSure) reject.mutate(id);
  }

  return (
    <span className={parts.line}>
      <Tooltip label="Aprovar">
        <ActionIcon
          size={40}
          variant="light"
          aria-label={`Aprovar ${name}`}
          disabled={isRunning}
          onClick={handleApprove}
        >
          <IconCheck size={18} aria-hidden />
        </ActionIcon>
      </Tooltip>
      <Tooltip label="Rejeitar">
        <ActionIcon
          size={40}
          variant="light"
          color="red"
          aria-label={`Rejeitar ${name}`}
          disabled={isRunning}
          onClick={handleReject}
        >
          <IconX size={18} aria-hidden />
        </ActionIcon>
      </Tooltip>
    </span>
  );
}
