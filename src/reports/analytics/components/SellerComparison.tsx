/*
 * Shows the same list of salespeople twice, as lying bars and as a ranked table. Nothing is
 * ordered here: the bars take the lines as they come, and the rank is the position in the list, so
 * the caller has to pass them best first.
 */
import { BarChart } from '@/kit/charts/BarChart';
import { DataTable } from '@/kit/lists/DataTable';
import type { TableColumn } from '@/kit/lists/tableView';
import { Section } from '@/kit/page/Section';
import { formatCompactMoney, formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { averageTicket, type SellerLine } from '../rules/salesReport';
import styles from './reports.module.css';

/**
 * The rank is fixed before the table sorts, so a row keeps its number when the reader sorts by
 * another column.
 */
type Ranked = SellerLine & { place: number };

/**
 * Shared by the cell and by the sort of the ticket column, so that the order always agrees with
 * the figure shown.
 */
const ticketOf = ({ totalVendas, totalPedidos }: SellerLine) => averageTicket(totalVendas, totalPedidos);

const columns: TableColumn<Ranked>[] = [
  { key: 'lugar', title: '#', onPhone: 'corner', cell: ({ place }) => place, sortBy: ({ place }) => place },
  { key: 'vendedor', title: 'Vendedor', isMain: true, onPhone: 'title', cell: ({ nome }) => nome },
  {
    key: 'vendas',
    title: 'Vendas',
    align: 'right',
    cell: ({ totalVendas }) => formatMoney(totalVendas),
    // Sorts by the raw number; the formatted money would sort as text.
    sortBy: ({ totalVendas }) => totalVendas,
  },
  {
    key: 'pedidos',
    title: 'Pedidos',
    align: 'right',
    cell: ({ totalPedidos }) => formatNumber(totalPedidos),
    sortBy: ({ totalPedidos }) => totalPedidos,
  },
  {
    key: 'ticket',
    title: 'Ticket',
    align: 'right',
    cell: (line) => formatMoney(ticketOf(line)),
    sortBy: ticketOf,
  },
];

/** All salespeople of the reader beside each other. */
export const SellerComparison = ({ lines }: { lines: readonly SellerLine[] }) => (
  <div className={styles.columns} data-even>
    <Section title="Comparativo de Vendedores">
      <BarChart
        label="Vendas por vendedor"
        lying
        rows={lines}
        category="nome"
        series={[{ key: 'totalVendas', label: 'Total Vendas', tone: 'accent' }]}
        format={formatMoney}
        formatAxis={formatCompactMoney}
      />
    </Section>
    <Section title="Ranking de Vendas">
      <DataTable
        label="Ranking de Vendas"
        columns={columns}
        rows={lines.map((line, index) => ({ ...line, place: index + 1 }))}
        rowKey={({ vendedor_id }) => vendedor_id}
      />
    </Section>
  </div>
);
