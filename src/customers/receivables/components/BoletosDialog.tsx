/*
 * Shows a customer's bills in a dialog: a count for each status, the total still pending, and a
 * table. The bills are asked for only while the dialog is open, and each one's status is worked
 * out once before the tiles and the table use it. On a phone most columns are hidden and their
 * facts move into the cell of the value.
 */
import { IconFileDollar } from '@tabler/icons-react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import type { Cliente } from '../../portfolio/rules/customer';
import { useBoletos } from '../data/boletos';
import {
  type Boleto,
  type BoletoStatus,
  boletoStatus,
  boletoStatusStyles,
  pendingValue,
} from '../rules/boleto';
import styles from './BoletosDialog.module.css';

type Props = { open: boolean; onOpenChange: (open: boolean) => void; cliente: Cliente };

/**
 * The status is matched against the derived one of each bill, so it must be spelled as
 * boletoStatus returns it.
 */
const tiles = [
  { title: 'Vencidos', status: 'vencido', tone: 'danger' },
  { title: 'A Vencer', status: 'a_vencer', tone: 'warning' },
  { title: 'Em Aberto', status: 'aberto', tone: 'info' },
  { title: 'Pagos', status: 'pago', tone: 'success' },
] as const;

const Status = ({ status }: { status: BoletoStatus }) => (
  <StatusPill size="sm" {...boletoStatusStyles[status]} />
);

/**
 * A missing number counts as 1, so a bill without instalments reads 1/1.
 */
const parcelaOf = ({ parcela, total_parcelas }: Boleto) => `${parcela ?? 1}/${total_parcelas ?? 1}`;

/** What one customer owes, and what it has paid. */
export function BoletosDialog({ open, onOpenChange, cliente }: Props) {
  // A null id keeps the query disabled while the dialog is closed, so a mounted dialog costs no
  // request until it opens.
  const boletos = useBoletos(open ? cliente.id : null);
  return (
    <ViewDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={`Boletos - ${customerNameOf(cliente)}`}
    >
      <QueryState query={boletos}>{(rows) => <Bills rows={rows} />}</QueryState>
    </ViewDialog>
  );
}

function Bills({ rows }: { rows: readonly Boleto[] }) {
  // The derived status goes into a field of its own, shown, and leaves the stored status as it
  // was. Tiles and pills read the same field, so their numbers agree.
  const bills = rows.map((bill) => ({ ...bill, shown: boletoStatus(bill) }));
  const pending = pendingValue(rows);
  return (
    <div className={styles.bills}>
      <KpiGrid>
        {tiles.map(({ title, status, tone }) => {
          const count = bills.filter(({ shown }) => shown === status).length;
          // The tone is dropped at zero, so a customer with nothing overdue does not get a tile in
          // the danger tone.
          return <KpiTile key={status} title={title} value={count} tone={count > 0 ? tone : undefined} />;
        })}
      </KpiGrid>
      {pending > 0 && (
        <p className={styles.pending}>
          Valor pendente total: <strong>{formatMoney(pending)}</strong>
        </p>
      )}
      {bills.length === 0 ? (
        <div className={styles.none}>
          <IconFileDollar size={40} stroke={1.4} aria-hidden />
          Nenhum boleto encontrado
        </div>
      ) : (
        <DataTable
          label="Boletos"
          rows={bills}
          rowKey={({ id }) => id}
          columns={[
            { key: 'numero', title: 'Número', onPhone: 'hidden', cell: (bill) => bill.numero_boleto },
            { key: 'parcela', title: 'Parcela', onPhone: 'hidden', cell: parcelaOf },
            {
              key: 'vencimento',
              title: 'Vencimento',
              onPhone: 'hidden',
              cell: (bill) => formatDate(bill.data_vencimento),
            },
            {
              key: 'valor',
              title: 'Valor',
              align: 'right',
              onPhone: 'title',
              // Number, instalment, due date and status have no column of their own on a phone, so
              // this cell repeats them in spans styled for it.
              cell: (bill) => (
                <span className={styles.value}>
                  {formatMoney(bill.valor)}
                  <span className={styles.onPhone}>
                    <Status status={bill.shown} />
                  </span>
                  <span className={styles.onPhone} data-facts>
                    Venc. {formatDate(bill.data_vencimento)}
                    <br />
                    {bill.numero_boleto} · {parcelaOf(bill)}
                  </span>
                </span>
              ),
            },
            {
              key: 'status',
              title: 'Status',
              onPhone: 'hidden',
              cell: (bill) => <Status status={bill.shown} />,
            },
          ]}
        />
      )}
    </div>
  );
}
