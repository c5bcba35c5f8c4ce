/*
 * Turns the outcome of the order rules into notices for the salesperson. Each render works out the
 * checks, totals, line counts and FLEX figures from the draft; the checks mostly decide whether a
 * notice appears, and the other values fill in its words. Several notices can stand together, but
 * those on red prices, bonus limit and observations exclude one another. The component is memoized
 * on the draft, so a change must arrive as a new draft object to be seen.
 */
import { memo } from 'react';
import { formatMoney, formatMoneyPlain } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { bonusNote } from '@/shared/orderFigures';
import { toNumber } from '@/shared/toNumber';
import {
  type LineOverCeiling,
  linesOverSellerCeiling,
  linesOverStateCeiling,
  redLines,
  stateCeiling,
  yellowLines,
} from '../../rules/checks/lineChecks';
import { orderChecks } from '../../rules/checks/orderChecks';
import { standingReasons } from '../../rules/checks/standing';
import { orderTotals } from '../../rules/checks/totals';
import type { OrderDraft } from '../../rules/draft';
import { orderFlex } from '../../rules/flex/orderFlex';
import { conditionOf } from '../../rules/header/choices';
import { customerUf } from '../../rules/header/customer';
import { conditionSurcharge } from '../../rules/pricing/tablePrice';
import { OrderAlert } from './OrderAlert';
import styles from './totals.module.css';

/**
 * Used for reductions and ceilings alike, so that the two figures in a line can be compared as
 * they are read.
 */
const percent = (value: number) => `${formatNumber(value, 1, 1)}%`;

/**
 * Shared by the seller's ceiling and the state's. `word` names the kind of reduction where the
 * heading does not, and stays empty for plain discounts.
 */
const OverCeiling = ({ lines, word = '' }: { lines: readonly LineOverCeiling[]; word?: string }) => (
  <ul className={styles.overCeiling}>
    {lines.map(({ line, reduction, ceiling }) => (
      <li key={line.id}>
        {line.productCode} - {line.productName}: {word}
        {percent(reduction)} (máx: {percent(ceiling)})
      </li>
    ))}
  </ul>
);

/** What the order as a whole still lacks, or what becomes of it when it is sent. */
export const OrderAlerts = memo(function OrderAlerts({ draft }: { draft: OrderDraft }) {
  // The conditions come from here and are not worked out again below, so a limit is changed in the
  // rules and not in this component.
  const checks = orderChecks(draft);
  const { orderTotal, soldTotal, grossTotal, bonusTotal } = orderTotals(draft);
  // What the order total holds beyond the sold total is given away as a bonus. The note stands
  // beside the order total in the minimum notice, and an empty note is dropped by
  // `filter(Boolean)`, so no loose comma remains.
  const givenAway = bonusNote({ valor_bonificacao: orderTotal - soldTotal });
  const { company } = draft.market;
  const condition = conditionOf(draft);
  // The instalment notice turns this into a minimum for the whole order: 150 for each of 3
  // instalments gives 450. A condition without a number of instalments counts as one.
  const minimumInstalment = toNumber(condition?.valor_minimo_parcela);
  // Null becomes 0, which shows no notice. The sign picks the wording and the figure is shown
  // without it: 2.5 reads as a surcharge of 2.50%, -3 as a discount of 3.00%.
  const surcharge = conditionSurcharge(draft) ?? 0;
  // This count also chooses among the approval notices. With red lines the coordinator's notice is
  // shown, and the one about observations needs a count of 0. A bonus over its limit hides both
  // and names the supervisor instead.
  const red = redLines(draft).length;
  // Lines with a flexed price are mentioned just when the order needs no approval by the checks,
  // so the mild notice does not stand beside the one that announces the approval.
  const yellow = yellowLines(draft).length;
  // Supplies the two amounts in the last notice; whether that notice appears is up to
  // `checks.flexInsufficient`.
  const flex = orderFlex(draft);

  return (
    <>
      {checks.belowMinimumOrder && (
        <OrderAlert tone="danger">
          O valor mínimo do pedido é {formatMoney(toNumber(company?.valor_minimo_pedido))}. Valor atual:{' '}
          {[formatMoney(orderTotal), givenAway].filter(Boolean).join(', ')}. Adicione mais produtos para
          continuar.
        </OrderAlert>
      )}
      {checks.belowMinimumInstalment && condition && (
        <OrderAlert tone="danger">
          O valor da parcela ({formatMoney(checks.instalmentValue)}) está abaixo do mínimo de{' '}
          {formatMoney(minimumInstalment)} para a condição "{condition.descricao}" ({condition.parcelas ?? 1}
          x). Valor mínimo do pedido: {formatMoney(minimumInstalment * (condition.parcelas ?? 1))}.
        </OrderAlert>
      )}
      {checks.belowConditionMinimum && (
        <OrderAlert tone="danger">
          O valor total do pedido ({formatMoney(orderTotal)}) está abaixo do valor mínimo de{' '}
          {formatMoney(checks.conditionMinimumValue)} para esta condição de pagamento vinculada à tabela de
          preço selecionada.
        </OrderAlert>
      )}
      {surcharge !== 0 && (
        <OrderAlert tone="neutral">
          A condição de pagamento selecionada {surcharge > 0 ? 'possui um acréscimo' : 'concede um desconto'}{' '}
          de {Math.abs(surcharge).toFixed(2)}% sobre o preço base dos itens.
        </OrderAlert>
      )}
      {checks.overSellerCeiling && (
        <OrderAlert tone="danger">
          <b>Flexibilidade acima do permitido!</b> Ajuste o preço ou desconto dos itens abaixo para poder
          salvar o pedido:
          <OverCeiling lines={linesOverSellerCeiling(draft)} word="flexibilidade efetiva " />
        </OrderAlert>
      )}
      {checks.overStateCeiling && (
        <OrderAlert tone="danger">
          <b>Desconto acima do limite por UF/Valor!</b> Regra obrigatória para {customerUf(draft)} com pedido
          bruto de {formatMoney(grossTotal)} (máx desconto: {percent(stateCeiling(draft) ?? 0)}). Ajuste os
          itens:
          <OverCeiling lines={linesOverStateCeiling(draft)} />
        </OrderAlert>
      )}
      {checks.approvalDisabled && (
        <OrderAlert tone="danger">
          <b>Bloqueado:</b> {red} item(ns) com preço abaixo da política comercial. O envio para aprovação está
          desabilitado. Ajuste os preços para poder salvar o pedido.
        </OrderAlert>
      )}
      {checks.requiresApproval && !checks.bonusOverLimit && red > 0 && (
        <OrderAlert tone="danger">
          <b>Atenção:</b> {red} item(ns) com preço abaixo da política comercial. Este pedido será enviado para{' '}
          <b>aprovação do coordenador</b>.
        </OrderAlert>
      )}
      {checks.bonusOverLimit && (
        <OrderAlert tone="warning">
          <b>Atenção:</b> O valor total dos itens bonificados ({formatMoneyPlain(bonusTotal)}) excede o limite
          de {formatMoneyPlain(toNumber(company?.valor_maximo_bonificacao_sem_aprovacao))} sem aprovação. Este
          pedido será enviado para <b>aprovação do supervisor</b>.
        </OrderAlert>
      )}
      {checks.observationApproval && !checks.bonusOverLimit && red === 0 && (
        <OrderAlert tone="warning">
          <b>Atenção:</b> Este pedido contém observações. Será enviado para <b>aprovação do supervisor</b>.
        </OrderAlert>
      )}
      {standingReasons(draft).length > 0 && (
        <OrderAlert tone="warning">
          <b>Atenção:</b> {standingReasons(draft).join(' ')} Este pedido vai esperar por <b>aprovação</b>.
        </OrderAlert>
      )}
      {yellow > 0 && !checks.requiresApproval && (
        <OrderAlert tone="warning">
          {yellow} item(ns) com preço flexionado. Permitido, mas reduz a margem de lucro.
        </OrderAlert>
      )}
      {checks.flexInsufficient && (
        <OrderAlert tone="danger">
          <b>Saldo FLEX insuficiente:</b> consumo de {formatMoneyPlain(flex.totalConsumed)} excede o saldo do
          vendedor ({formatMoneyPlain(toNumber(flex.currentBalance))}). O pedido só pode ser{' '}
          <b>salvo como rascunho</b> até que o vendedor tenha saldo suficiente.
        </OrderAlert>
      )}
    </>
  );
});
