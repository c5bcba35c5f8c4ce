/*
 * Shows how the order's total is made up, from counts and weight through discounts to taxes. The
 * figures are read from the draft at each render and none is kept here. The one thing that flows
 * back is the general discount, sent as an event with the text as typed; the new totals then
 * arrive with the next draft.
 */
import { Button, TextInput } from '@mantine/core';
import { memo, useState } from 'react';
import { formatMoney, roundToCents } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { countOf } from '@/shared/text';
import { toNumber } from '@/shared/toNumber';
import { orderChecks } from '../../rules/checks/orderChecks';
import { orderTotals } from '../../rules/checks/totals';
import type { OrderDraft } from '../../rules/draft';
import type { DraftEvent } from '../../rules/events';
import { formatPeso } from '../../rules/formulas/weight';
import styles from './totals.module.css';

type Props = { draft: OrderDraft; send: (event: DraftEvent) => void };

/** How the order's value comes about. */
export function OrderTotalsPanel({ draft, send }: Props) {
  // The discount total is rounded to cents before it is compared with zero, so a remainder such as
  // 0.003 does not bring up a row that reads 0,00.
  const totals = orderTotals(draft);
  // The split into units and combos is shown when the order has both kinds, since with one kind it
  // would add nothing to the count of SKUs.
  const { weight, unitLines, comboLines, soldTotal, st, ipi, paysST } = totals;
  const { belowMinimumOrder } = orderChecks(draft);
  // The missing amount is measured from the order total, which can include bonus items, while the
  // large figure shows the sold total. With a minimum of 300, 200 sold and an order total of 250,
  // the panel shows 200 and says that 50 are missing.
  const minimum = toNumber(draft.market.company?.valor_minimo_pedido);
  return (
    <section className={styles.panel} aria-label="Totais do pedido" data-figures>
      <p className={styles.counts}>
        <span>
          {totals.skus} SKU{totals.skus === 1 ? '' : 's'}
        </span>
        <span>
          {formatNumber(totals.units, 3)} {totals.units === 1 ? 'unidade' : 'unidades'}
        </span>
        {weight.temPeso && (
          <span
            title={
              weight.itensSemPeso > 0
                ? `${countOf(weight.itensSemPeso, 'item', 'itens')} sem peso cadastrado`
                : undefined
            }
          >
            {formatPeso(weight.pesoTotal)}
            {weight.itensSemPeso > 0 && ' (parcial)'}
          </span>
        )}
        {unitLines > 0 && comboLines > 0 && (
          <span>
            ({unitLines} unit. + {comboLines} combo)
          </span>
        )}
      </p>

      {roundToCents(totals.discountTotal) > 0 && (
        <Row label="Desconto aplicado">
          -{formatMoney(totals.discountTotal)} ({formatNumber(totals.discountPercent, 1, 1)}%)
        </Row>
      )}
      {totals.portalDiscount > 0 && (
        <Row label="Desconto do portal" good>
          -{formatMoney(totals.portalDiscount)}
        </Row>
      )}
      {totals.comboSavings > 0 && (
        <Row label="Economia em combos" good>
          -{formatMoney(totals.comboSavings)}
        </Row>
      )}
      <GeneralDiscount send={send} />

      <div className={styles.grand} data-low={belowMinimumOrder || undefined}>
        <span>Total do Pedido</span>
        <b>{formatMoney(soldTotal)}</b>
      </div>
      {belowMinimumOrder && (
        <p className={styles.missing}>
          Faltam {formatMoney(minimum - totals.orderTotal)} para o mínimo de {formatMoney(minimum)}
        </p>
      )}
      {st + ipi > 0 && (
        <Row label={paysST ? 'Total c/ ST + IPI' : 'Total c/ IPI'} strong>
          {formatMoney(totals.totalWithTaxes)}
        </Row>
      )}
      <div className={styles.taxes}>
        {paysST && (
          <div>
            <span>Valor ST</span>
            <b>{formatMoney(st)}</b>
          </div>
        )}
        <div>
          <span>Valor IPI</span>
          <b>{formatMoney(ipi)}</b>
        </div>
      </div>
    </section>
  );
}

type RowProps = { label: string; good?: boolean; strong?: boolean; children: React.ReactNode };

/**
 * False becomes undefined so that React leaves the attribute out. Otherwise it would write
 * `data-good="false"`, and a style that asks for the mere presence of the attribute would match.
 */
const Row = ({ label, good, strong, children }: RowProps) => (
  <div className={styles.row} data-good={good || undefined} data-strong={strong || undefined}>
    <span>{label}</span>
    <span>{children}</span>
  </div>
);

/**
 * Takes `send` and not the draft, so a stable `send` keeps this form from being drawn again at
 * each change of the order.
 */
const GeneralDiscount = memo(function GeneralDiscount({ send }: Pick<Props, 'send'>) {
  // Raw text, not a number, so a half-typed value such as "2," can stand. It stays in the field
  // after it is applied.
  const [text, setText] = useState('');
  return (
    <form
      className={styles.general}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page again.
        event.preventDefault();
        send({ type: 'generalDiscountEntered', text });
      }}
    >
      <TextInput
        label="Desconto geral"
        placeholder="0,00"
        inputMode="decimal"
        autoComplete="off"
        rightSection="%"
        value={text}
        onChange={(event) => setText(event.currentTarget.value)}
      />
      <Button type="submit" variant="default">
        Aplicar
      </Button>
      <p>Calculado sobre o preço base de cada item. Não afeta combos, mix, campanhas e bonificações.</p>
    </form>
  );
});
