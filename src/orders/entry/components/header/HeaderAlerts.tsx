/*
 * Translates the results of the order checks, together with the customer's open titles, into
 * alerts above the products. It decides nothing about the order itself, only which messages show
 * side by side and which one silences another. It is worked out from the draft at each render, so
 * an alert goes away as soon as its check no longer holds.
 */
import { formatMoney } from '@/shared/money';
import { BLOCKED_CUSTOMER, orderChecks } from '../../rules/checks/orderChecks';
import type { OrderDraft } from '../../rules/draft';
import { receivablesOf } from '../../rules/header/choices';
import { OrderAlert } from '../totals/OrderAlert';

/** What the customer, the company or the device says against this order, before a product is chosen. */
export function HeaderAlerts({ draft }: { draft: OrderDraft }) {
  // Counts and sum of the customer's titles, used for the wording only; whether an alert shows
  // depends on the checks.
  const { vencidos, aVencer, valorTotal } = receivablesOf(draft);
  const checks = orderChecks(draft);
  const { typingBlocked, defaulterBlocked, customerBlocked, advanceOnly, noAdvanceCondition } = checks;
  // A general block on typing hides the defaulter and advance payment alerts, as nothing about the
  // customer could lift it. The overdue warning gives way to the defaulter alert, which already
  // says why the order stops: a defaulter with 2 overdue titles sees one red alert, not a yellow
  // one as well. The missing position is independent of the others and shows beside them.
  return (
    <>
      {typingBlocked && (
        <OrderAlert tone="danger">
          A digitação de pedidos está temporariamente bloqueada pelo administrador. Entre em contato com o
          suporte para mais informações.
        </OrderAlert>
      )}
      {defaulterBlocked && !typingBlocked && (
        <OrderAlert tone="danger">
          {customerBlocked
            ? BLOCKED_CUSTOMER
            : `Este cliente possui ${vencidos} boleto(s) vencido(s) e ${aVencer} a vencer. Não é possível digitar pedidos para clientes inadimplentes.`}
        </OrderAlert>
      )}
      {advanceOnly && !typingBlocked && (
        <OrderAlert tone={noAdvanceCondition ? 'danger' : 'warning'}>
          {noAdvanceCondition
            ? 'Cliente com títulos vencidos e nenhuma condição de pagamento antecipada disponível para esta tabela de preço. Não é possível salvar o pedido.'
            : 'Cliente com títulos vencidos — somente condição de pagamento antecipada.'}
        </OrderAlert>
      )}
      {checks.overdueTitles && !defaulterBlocked && (
        <OrderAlert tone="warning">
          Atenção: Este cliente possui {vencidos} boleto(s) vencido(s) e {aVencer} a vencer. Total pendente:{' '}
          {formatMoney(valorTotal)}
        </OrderAlert>
      )}
      {checks.positionMissing && (
        <OrderAlert tone="danger">
          A localização GPS é obrigatória para gravar pedidos. Permita o acesso à localização no seu navegador
          e aguarde a captura.
        </OrderAlert>
      )}
    </>
  );
}
