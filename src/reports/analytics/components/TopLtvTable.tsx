/*
 * Lists customers by lifetime value, each with a rank, a health score and a trend. The column
 * definitions do the work: they pick and format the fields of a customer, and take the tones for
 * health and trend from `rules/customerMetrics`, so those colours are changed there and not here.
 */
import { DataTable } from '@/kit/lists/DataTable';
import type { TableColumn } from '@/kit/lists/tableView';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatMoney } from '@/shared/money';
import { healthGroups, type MetricsCustomer, trendOf } from '../rules/customerMetrics';
import { Part } from './Part';

/**
 * `place` is not part of the payload; it is added from the position in the list when the rows are
 * built.
 */
type Ranked = MetricsCustomer & { place: number };

const columns: TableColumn<Ranked>[] = [
  { key: 'lugar', title: '#', onPhone: 'corner', cell: ({ place }) => place },
  {
    key: 'cliente',
    title: 'Cliente',
    isMain: true,
    onPhone: 'title',
    cell: ({ nome, diasDesdeUltimaCompra }) => (
      <>
        {nome}
        <div className={parts.quiet}>Última compra: {diasDesdeUltimaCompra}d</div>
      </>
    ),
  },
  {
    key: 'ltv',
    title: 'LTV',
    align: 'right',
    cell: ({ ltvHistorico, ltvProjetado }) => (
      <>
        {formatMoney(ltvHistorico)}
        <div className={parts.quiet}>Proj: {formatMoney(ltvProjetado)}</div>
      </>
    ),
  },
  {
    key: 'pedidos',
    title: 'Pedidos',
    align: 'right',
    onPhone: 'hidden',
    cell: ({ totalPedidos }) => totalPedidos,
  },
  {
    key: 'ticket',
    title: 'Ticket',
    align: 'right',
    onPhone: 'hidden',
    cell: ({ ticketMedio }) => formatMoney(ticketMedio),
  },
  {
    key: 'saude',
    title: 'Saúde',
    // The pill shows the score but is coloured by the status, which arrives separately; no
    // threshold is applied to the score here. A status that `healthGroups` doesn't list gets the
    // neutral tone.
    cell: ({ healthScore, healthStatus }) => (
      <StatusPill
        size="sm"
        tone={healthGroups.find(({ id }) => id === healthStatus)?.tone ?? 'neutral'}
        label={String(healthScore)}
      />
    ),
  },
  { key: 'trend', title: 'Trend', cell: ({ tendencia }) => <StatusPill size="sm" {...trendOf(tendencia)} /> },
];

/**
 * The customers are neither sorted nor cut here, so they must arrive ranked and already limited to
 * the ten that the title promises.
 */
export const TopLtvTable = ({ customers }: { customers: readonly MetricsCustomer[] }) => (
  <Part
    title="Top 10 Clientes por LTV"
    info="Ranking dos 10 clientes com maior Lifetime Value histórico. Inclui LTV projetado, health score e tendência de compra."
  >
    <DataTable
      label="Top 10 Clientes por LTV"
      columns={columns}
      rows={customers.map((customer, index) => ({ ...customer, place: index + 1 }))}
      rowKey={({ id }) => id}
    />
  </Part>
);
