/*
 * Shows a customer's earlier purchases of one product in a read-only dialog. The query hook gets
 * both codes and the open flag, and its state picks one of four bodies: spinner, error text, empty
 * text or table. The component keeps no state; closing is reported to the caller, which owns open.
 */
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { useTold } from '@/kit/lists/toldFailures';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { joinFilled } from '@/shared/text';
import { useProductSalesHistory } from '../../data/purchaseHistory';
import styles from './search.module.css';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /**
   * Used for the query as well as the heading, unlike the two names, which are only displayed.
   */
  productCodigo: string | null;
  productNome: string | null;
  clienteCodigo: string | null;
  clienteNome: string | null;
};

/** When, how much and at which price the customer bought the product before. */
export function ProductSalesHistoryDialog({
  open,
  onOpenChange,
  productCodigo,
  productNome,
  clienteCodigo,
  clienteNome,
}: Props) {
  // The open flag goes along because this hook runs even while the dialog is closed.
  const sales = useProductSalesHistory(clienteCodigo, productCodigo, open);
  useTold([sales]);
  // The order of the checks matters. The error text needs an error without data, so rows that are
  // at hand stay visible despite a failure. The empty text comes after it, or a failed request
  // would read as no earlier sales.
  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title="Histórico de Vendas" size="md">
      <p className={styles.historyHead}>
        <b>{joinFilled([productCodigo, productNome], ' — ')}</b>
        {clienteNome && <span>Cliente: {clienteNome}</span>}
      </p>
      {sales.isLoading ? (
        <PageSpinner />
      ) : !sales.data && sales.isError ? (
        <p className={styles.note}>Erro ao carregar histórico</p>
      ) : !sales.data?.length ? (
        <p className={styles.note}>Nenhuma venda anterior deste produto para este cliente.</p>
      ) : (
        <table className={styles.history}>
          <thead>
            <tr>
              <th>Data</th>
              <th>Qtd</th>
              <th>Preço Unit.</th>
            </tr>
          </thead>
          <tbody>
            {sales.data.map((sale) => (
              <tr key={sale.id}>
                <td>{formatDate(sale.data)}</td>
                <td>{formatNumber(sale.quantidade, 3)}</td>
                <td>{formatMoney(sale.precoUnitario)}</td>
              </tr>
            ))}
          </tbody>
        </table>
      )}
    </ViewDialog>
  );
}
