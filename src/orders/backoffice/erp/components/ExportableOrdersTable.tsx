/*
 * Shows the orders that can be exported and lets the user pick them, by the row or by its
 * checkbox. It keeps no selection of its own: the chosen ids come in from the parent, and each
 * toggle hands a whole new list back through `onChange`.
 */
import { Checkbox } from '@mantine/core';
import { DataTable } from '@/kit/lists/DataTable';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { bonusNote } from '@/shared/orderFigures';
import { joinFilled } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import { ON_ITS_WAY_TO_ERP } from '../../list/rules/orderStatus';
import type { ExportableOrder } from '../rules/erpOrder';
import { exportStatusLabels } from '../rules/sendSettings';
import styles from './erp.module.css';

/** What is made of the orders stands below them, and has to stay in reach. */
const ORDERS_ON_A_PAGE = 50;

/**
 * `selected` holds order ids; the table changes only by receiving a new list.
 */
type Props = {
  orders: readonly ExportableOrder[];
  selected: readonly string[];
  onChange: (selected: string[]) => void;
};

/** Any tap on a row takes its order in or out. */
export function ExportableOrdersTable({ orders, selected, onChange }: Props) {
  // A set, so that each row finds its state without searching the list.
  const isSelected = new Set(selected);
  const toggle = (id: string) => onChange(toggled(selected, id));
  return (
    <DataTable
      label="Pedidos para exportar"
      rows={orders}
      pageSize={ORDERS_ON_A_PAGE}
      rowKey={({ id }) => id}
      onRowClick={({ id }) => toggle(id)}
      columns={[
        {
          key: 'escolha',
          title: '',
          width: 48,
          onPhone: 'corner',
          // This column has no title, so the label names the order for screen readers.
          cell: ({ id, numero }) => (
            <Checkbox
              className={styles.choice}
              aria-label={`Selecionar pedido ${numero}`}
              checked={isSelected.has(id)}
              onChange={() => toggle(id)}
            />
          ),
        },
        {
          key: 'numero',
          title: 'Nº',
          onPhone: 'title',
          cell: ({ numero }) => <span className={styles.number}>{numero}</span>,
        },
        { key: 'data', title: 'Data', cell: ({ data_pedido }) => formatDate(data_pedido) },
        {
          key: 'cliente',
          title: 'Cliente',
          // Left without a gap when the code or the name is missing.
          cell: ({ cliente_codigo, cliente_nome }) => joinFilled([cliente_codigo, cliente_nome], ' '),
        },
        { key: 'uf', title: 'UF', cell: ({ cliente_uf }) => cliente_uf ?? '-' },
        { key: 'operacao', title: 'Operação', cell: ({ operacao_codigo }) => operacao_codigo ?? '-' },
        {
          key: 'total',
          title: 'Total',
          align: 'right',
          // The note on bonus goods stands quietly below the total and gets the whole order, not
          // just the amount.
          cell: (order) => (
            <>
              {formatMoney(order.valor_total)}
              <div className={parts.quiet}>{bonusNote(order)}</div>
            </>
          ),
        },
        {
          key: 'status',
          title: 'Status',
          // Approved orders are green, any other status is a warning, and one without a label
          // shows as stored. The second line appears as long as `envio_erp_desde` is filled.
          cell: ({ status, envio_erp_desde }) => (
            <>
              <StatusPill
                tone={status === 'approved' ? 'success' : 'warning'}
                label={exportStatusLabels[status] ?? status}
              />
              {envio_erp_desde && <div className={parts.quiet}>{ON_ITS_WAY_TO_ERP}</div>}
            </>
          ),
        },
      ]}
    />
  );
}
