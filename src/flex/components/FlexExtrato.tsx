/*
 * Lists a month's movements with a text search and a type filter, both kept in the address. The
 * caller supplies the movements, the seller picker and the block of pending items, so the same
 * list serves one person's statement and that of several. Filtering happens here on the rows
 * already loaded, and the count, the empty message and the table all work from the filtered
 * result.
 */
import { Badge, Group } from '@mantine/core';
import { IconReceipt } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatShortDate, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import type { QueryLike } from '@/shared/queryLike';
import { countOf, joinFilled, matchesSearch } from '@/shared/text';
import { type FlexUserTransaction, LONGEST_STATEMENT } from '../data/movements';
import styles from './flex.module.css';
import { SignedMoney } from './MovementList';
import { flexUserTypeIcons, shownDescription, statementFilters, statementLooks } from './movementLooks';

/**
 * The caller decides whose movements these are; showsPeople has to agree with that, as it governs
 * the name column, the name search and the limit named in the description.
 */
type Props = {
  transactions: QueryLike<FlexUserTransaction[]>;
  /** Several people's movements at once, each with its name. */
  showsPeople: boolean;
  /**
   * Placed beside the search tools as it comes, so the caller keeps control of the choice of
   * seller.
   */
  vendedorSelector: ReactNode;
  /** What does not count yet. */
  pending: ReactNode;
};

/**
 * Joins the icon and the label of a movement type, each looked up by the type. A new type
 * therefore needs an entry in both tables, or there is no icon to render.
 */
function TypeMark({ type }: { type: FlexUserTransaction['transaction_type'] }) {
  const Icon = flexUserTypeIcons[type];
  const { label, tone } = statementLooks[type];
  // The looks may name the tone accent, which is shown on the pill as info; other tones pass
  // through unchanged.
  return (
    <Group gap={6} wrap="nowrap" component="span" display="inline-flex">
      <Icon size={16} aria-hidden style={{ flex: 'none' }} />
      <StatusPill size="sm" label={label} tone={tone === 'accent' ? 'info' : tone} />
    </Group>
  );
}

/**
 * The date must stay first: the table for several people takes this entry by position and puts the
 * name column right after it.
 */
const columns: readonly TableColumn<FlexUserTransaction>[] = [
  {
    key: 'date',
    title: 'Data',
    width: 150,
    cell: ({ created_at }) => `${formatShortDate(created_at)} ${formatTime(created_at)}`,
  },
  { key: 'type', title: 'Tipo', cell: (row) => <TypeMark type={row.transaction_type} /> },
  { key: 'description', title: 'Descrição', onPhone: 'title', cell: shownDescription },
  {
    key: 'order',
    title: 'Pedido',
    // Movements without an order, or with an order that has no number, show a dash.
    cell: ({ pedido }) =>
      pedido?.numero ? (
        <Badge variant="outline" color="gray" ff="monospace">
          #{pedido.numero}
        </Badge>
      ) : (
        '-'
      ),
  },
  {
    key: 'amount',
    title: 'Valor',
    align: 'right',
    cell: ({ amount }) => <SignedMoney amount={amount} />,
  },
  {
    key: 'balance',
    title: 'Saldo',
    align: 'right',
    // The balance as recorded with the movement, not added up from the visible rows, so it stays
    // right when a filter hides some of them.
    cell: ({ balance_after }) => formatMoney(balance_after),
  },
];

/**
 * Kept apart from the other columns because it would repeat the same name on every row of a single
 * person's statement.
 */
const personColumn: TableColumn<FlexUserTransaction> = {
  key: 'person',
  title: 'Vendedor',
  cell: ({ vendedor }) => vendedor?.nome ?? '-',
};

/** The newest movements of the month, to be searched and filtered. */
export function FlexExtrato({ transactions, pending, showsPeople, vendedorSelector }: Props) {
  const [search, setSearch] = useAddressSearch();
  // An empty string means no type filter. The picker speaks of null instead, so the value is
  // converted in both directions below.
  const [type, setType] = useAddressParam<string>('tipo', '');
  // Stays undefined until the movements arrive, which keeps the description from claiming zero
  // results meanwhile. A row must pass both tests; the search also covers the order number and the
  // other party of a transfer, and the owner's name only where that is on show.
  const rows = transactions.data?.filter(
    (row) =>
      (!type || row.transaction_type === type) &&
      matchesSearch(
        [
          shownDescription(row),
          row.pedido?.numero,
          row.transfer_counterpart?.vendedor?.nome,
          showsPeople && row.vendedor?.nome ? row.vendedor.nome : null,
        ],
        search,
      ),
  );
  // Compared with the number of rows loaded, not of rows found. If the list came back full and the
  // search leaves 3, the description says 3 found among the newest of the month, as older ones may
  // not have been loaded.
  const most = showsPeople ? LONGEST_STATEMENT.ofMany : LONGEST_STATEMENT.ofOne;
  return (
    <Section
      title="Extrato de Movimentações"
      description={
        rows &&
        joinFilled(
          [
            countOf(rows.length, 'transação encontrada', 'transações encontradas'),
            // The search looks at no others.
            transactions.data?.length === most && `entre as ${most} mais recentes do mês`,
          ],
          ' ',
        )
      }
    >
      <div className={styles.tools}>
        <SearchField value={search} onChange={setSearch} placeholder="Buscar..." />
        <SelectField
          label="Tipo"
          hideLabel
          placeholder="Tipo"
          clearable
          options={statementFilters}
          value={type || null}
          onChange={(value) => setType(value ?? '')}
        />
        {vendedorSelector}
      </div>
      {pending}
      <QueryState
        query={{ ...transactions, data: rows }}
        empty={{ title: 'Nenhuma transação encontrada', icon: IconReceipt, tone: 'neutral' }}
      >
        {(shown) => (
          // Without a link or button in it, only a focused box can be scrolled by keyboard.
          // biome-ignore lint/a11y/noNoninteractiveTabindex: see above
          <section className={styles.rows} aria-label="Movimentações do mês" tabIndex={0}>
            <DataTable
              label="Extrato de Movimentações"
              columns={showsPeople ? [columns[0]!, personColumn, ...columns.slice(1)] : columns}
              rows={shown}
              rowKey={({ id }) => id}
            />
          </section>
        )}
      </QueryState>
    </Section>
  );
}
