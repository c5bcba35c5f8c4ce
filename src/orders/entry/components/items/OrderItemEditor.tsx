/*
 * Edits one order line, as a grid row with typed fields or as a compact card with steppers and a
 * keypad. The line itself stays in the draft: each entry goes out as an event with the line's id,
 * and the new figures return through `item`. Volume discount, price look, discount cap and taxes
 * are derived anew at each render and serve the display only. Local state covers just which keypad
 * is open and whether it opened by itself.
 */
import { ActionIcon, UnstyledButton } from '@mantine/core';
import { IconMinus, IconPlus } from '@tabler/icons-react';
import { memo, type ReactNode, useEffect, useRef, useState } from 'react';
import { calcPoliticaDesconto } from '@/catalog/discounts/rules/volumePolicy';
import { formatMoney } from '@/shared/money';
import { formatNumber, roundTo } from '@/shared/numbers';
import { parseLeadingDecimal } from '../../rules/formulas/leadingNumber';
import { lineTaxes } from '../../rules/formulas/taxes';
import { overriddenDiscount } from '../../rules/lineKinds';
import { hundredthsText, readHundredths } from '../../rules/lineTexts';
import styles from './items.module.css';
import { LineActions } from './LineActions';
import { type KeypadField, LineKeypad } from './LineKeypad';
import { GiftMark, giftKindOf, LineDetails } from './LineMarks';
import type { LineProps } from './lineContext';
import { priceLook } from './priceLook';
import { TypedField } from './TypedField';
import { UnitChoice } from './UnitChoice';
import { VolumeDiscountBadge } from './VolumeDiscountBadge';

type Props = LineProps & {
  /**
   * Picks the layout throughout, and on the first render also decides whether the keypad may open
   * by itself.
   */
  compact: boolean;
  /** Just added or asked for: it comes into sight, and on a desk its quantity can be typed at once. */
  isActive: boolean;
  /** Just picked: on a phone the keypad for its quantity is open already. */
  asksQuantity?: boolean;
  /** The quantity was entered; the next product can follow. */
  onQuantityDone?: () => void;
};

/**
 * Stands in for an input on gift lines; as an `output` with a label it is still announced by name.
 */
const ReadOnly = ({ label, children }: { label: string; children: ReactNode }) => (
  <output className={styles.readOnly} aria-label={label}>
    {children}
  </output>
);

/**
 * Uses the same reader as the price and discount events, so the shaped text and the number that is
 * sent follow one rule.
 */
const asMoney = (typed: string) => hundredthsText(readHundredths(typed));

/** One line with its fields: a row on a desk, a card of large buttons on a phone. */
export const OrderItemEditor = memo(function OrderItemEditor(props: Props) {
  const { item, context, tax, lastPdvStock, problem, compact, isActive, onQuantityDone } = props;
  const { send, policies, clientId } = context;
  // Read on the first render only. Later changes of `asksQuantity` or of the layout don't open the
  // keypad again, so a line that should ask anew has to be mounted anew.
  const [isAsking, setIsAsking] = useState(compact && !!props.asksQuantity);
  // Starts from the flag above, so an asking line opens on its quantity and the others with no
  // keypad.
  const [keypad, setKeypad] = useState<KeypadField | null>(isAsking ? 'quantity' : null);
  const root = useRef<HTMLDivElement>(null);
  // Filled only by the typed quantity field. On a compact layout and on campaign lines it stays
  // null, and becoming active then just scrolls.
  const quantityInput = useRef<HTMLInputElement>(null);

  // Depends on `isActive` alone, so edits to an active line don't pull the focus back to its
  // quantity. With "nearest", a line that is already in full view doesn't move.
  useEffect(() => {
    if (!isActive) return;
    root.current?.scrollIntoView({ block: 'nearest' });
    quantityInput.current?.focus();
  }, [isActive]);

  const lineId = item.id;
  const enterQuantity = (quantity: number) => send({ type: 'quantityEntered', lineId, quantity });
  const step = (by: number) => {
    // Rounding to three decimals removes floating-point remainders: 2.3 - 1 gives
    // 1.2999999999999998 and is sent as 1.3.
    const next = roundTo(item.quantity + by, 3);
    // A step that would end at zero or below is dropped; taking a line out is a separate event.
    if (next > 0) enterQuantity(next);
  };

  // Follows the present quantity. The result feeds the badge, the tone and the title here, while
  // the percent in the field still comes from `item.discountPercent`. An empty client id is passed
  // as null, meaning no customer.
  const volume = calcPoliticaDesconto(policies, {
    produtoId: item.productId,
    grupoId: item.grupoId ?? null,
    clienteId: clientId || null,
    quantidade: item.quantity,
  });
  const look = priceLook(item, context.flexLimit);
  // The stricter limit wins: 15 on the line and 12 for the state give 12. Without a state ceiling,
  // 100 leaves the line's own limit in force. Below 100 the compact layout shows it as a hint.
  const cap = Math.min(item.maxDiscount, context.stateCeiling ?? 100);
  // Null means that no typed discount was replaced, so the notice below is tied to null and not to
  // a falsy value.
  const overridden = overriddenDiscount(item);
  // Gifts can't have their price or discount edited. Quantity follows another rule: it is locked
  // for campaign lines only, so a bonus line can still change it.
  const isFixed = !!item.campanhaId || !!item.isBonificado;
  // A volume discount takes precedence over the warning. With a cap of 12, a discount of 12 warns
  // and one of 8 has no tone. The test for more than zero keeps a line without discount from
  // warning when its cap is 0.
  const discountTone =
    volume.percentualDesconto > 0
      ? 'success'
      : item.discountPercent > 0 && item.discountPercent >= cap
        ? 'warning'
        : undefined;
  // The first entry is `false` without a volume discount, and the filter drops it so that no stray
  // word or blank line gets into the title.
  const discountTitle = [
    volume.percentualDesconto > 0 && 'Desconto de volume aplicado!',
    `Desconto máximo: ${formatNumber(cap)}%`,
  ]
    .filter(Boolean)
    .join('\n');

  // Based on the final value of the whole line, so the tax amounts are brought down to one unit
  // only when they are shown.
  const taxes = lineTaxes(item.finalValue, tax, context.paysST);
  // A final value of 90 for 4 units gives 22.50; with 10 of taxes on top it is 100 / 4 = 25. A
  // quantity of zero shows 0 where a division would give Infinity or NaN.
  const perUnit = (value: number) => formatMoney(item.quantity > 0 ? value / item.quantity : 0);

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't be laid out as a grid row everywhere
    <div
      ref={root}
      className={compact ? styles.editor : styles.row}
      data-kind={giftKindOf(item)}
      role="group"
      aria-label={item.productName}
    >
      <div className={styles.product}>
        <div className={styles.name}>
          <span>
            {item.isBonificado && <GiftMark text="Item bonificado" />}
            {item.productName}
          </span>
          {item.campanhaId && <span className={styles.badge}>🎁 Campanha #{item.campanhaId}</span>}
          <VolumeDiscountBadge {...volume} nomePolitica={volume.politicaAplicada?.nome} />
        </div>
        <LineDetails item={item} lastPdvStock={lastPdvStock} />
        {overridden !== null && (
          <div className={styles.details} role="status">
            <span data-tone="warning">
              O desconto de volume de {formatNumber(item.discountPercent)}% substituiu os{' '}
              {formatNumber(overridden)}% digitados
            </span>
          </div>
        )}
        {problem && (
          <div className={styles.problem} data-obstacle>
            {problem}
          </div>
        )}
      </div>

      <Cell label="Unidade" area="unit" compact={compact}>
        <UnitChoice
          item={item}
          compact={compact}
          onChoose={(unidadeId) => send({ type: 'unitChosen', lineId, unidadeId })}
        />
      </Cell>

      <Cell label="Qtd" area="quantity" compact={compact}>
        {item.campanhaId ? (
          <ReadOnly label="Qtd">{item.quantity}</ReadOnly>
        ) : compact ? (
          <div className={styles.stepper}>
            <ActionIcon
              aria-label="Diminuir quantidade"
              disabled={item.quantity <= 1}
              onClick={() => step(-1)}
            >
              <IconMinus size={22} aria-hidden />
            </ActionIcon>
            <UnstyledButton
              className={styles.field}
              aria-label={`Qtd ${item.quantity}`}
              onClick={() => setKeypad('quantity')}
            >
              {item.quantity}
            </UnstyledButton>
            <ActionIcon aria-label="Aumentar quantidade" onClick={() => step(1)}>
              <IconPlus size={22} aria-hidden />
            </ActionIcon>
          </div>
        ) : (
          <TypedField
            inputRef={(input) => {
              // A callback ref, so that the effect above can reach the input inside `TypedField`;
              // React clears it when the field goes away.
              quantityInput.current = input;
            }}
            label="Qtd"
            text={String(item.quantity)}
            onLeave={(text) => {
              // Text without a readable number keeps the old quantity, and zero or less is raised
              // to 0.001, so leaving the field can't bring a line down to nothing.
              const quantity = Math.max(0.001, parseLeadingDecimal(text) ?? item.quantity);
              // Merely passing through the field must not send an event.
              if (quantity !== item.quantity) enterQuantity(quantity);
            }}
            onKeyDown={(event) => {
              // In a line that isn't active, Enter gets no special treatment and ends at the
              // arrow-key test below.
              if (event.key === 'Enter' && isActive) {
                // Else the same key press would reach the button that gets the focus.
                event.preventDefault();
                onQuantityDone?.();
              }
              if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return;
              // Keeps the browser from moving the cursor to the start or end of the text.
              event.preventDefault();
              const input = event.currentTarget;
              // Counts from what stands in the input, not from the stored quantity: with 12 typed
              // over a stored 5, ArrowUp leads to 13. Unreadable text counts as 0.
              const next = (parseLeadingDecimal(input.value) ?? 0) + (event.key === 'ArrowUp' ? 1 : -1);
              // Order matters: the field is left first, so whatever leaving sends for the typed
              // text comes before the stepped quantity, which therefore has the last word. The
              // focus then returns for the next key press.
              input.blur();
              // ArrowDown at 1 would give 0, so no step is sent.
              if (next > 0) enterQuantity(roundTo(next, 3));
              input.focus();
            }}
          />
        )}
      </Cell>

      <Cell
        label="Preço"
        area="price"
        compact={compact}
        hint={look.isBelow && `(ref: ${formatMoney(look.reference)})`}
        hintTone={look.color === 'yellow' ? 'warning' : 'danger'}
      >
        {isFixed ? (
          <ReadOnly label="Preço">{formatMoney(item.price)}</ReadOnly>
        ) : (
          <div className={styles.marked} data-tone={look.mark.tone}>
            {compact ? (
              <UnstyledButton
                className={styles.field}
                data-tone={look.mark.tone}
                aria-label={`Preço ${hundredthsText(item.price)}`}
                onClick={() => setKeypad('price')}
              >
                {hundredthsText(item.price)}
              </UnstyledButton>
            ) : (
              <TypedField
                label="Preço"
                text={hundredthsText(item.price)}
                shape={asMoney}
                title={look.title}
                tone={look.mark.tone}
                onLeave={(text) => send({ type: 'priceEntered', lineId, price: readHundredths(text) })}
              />
            )}
            <look.mark.icon size={16} aria-hidden />
          </div>
        )}
      </Cell>

      <Cell
        label="Desc %"
        area="discount"
        compact={compact}
        hint={cap < 100 && `(máx ${formatNumber(cap)}%)`}
        hintTone="warning"
      >
        {isFixed ? (
          <ReadOnly label="Desc %">{hundredthsText(item.discountPercent)}%</ReadOnly>
        ) : compact ? (
          <UnstyledButton
            className={styles.field}
            data-tone={discountTone}
            aria-label={`Desc % ${hundredthsText(item.discountPercent)}`}
            onClick={() => setKeypad('discount')}
          >
            {hundredthsText(item.discountPercent)}
          </UnstyledButton>
        ) : (
          <TypedField
            label="Desc %"
            text={hundredthsText(item.discountPercent)}
            shape={asMoney}
            title={discountTitle}
            tone={discountTone}
            onLeave={(text) => send({ type: 'discountEntered', lineId, percent: readHundredths(text) })}
          />
        )}
      </Cell>

      <Cell label="Total" area="total" compact={compact}>
        <output className={styles.value} data-figures>
          {formatMoney(item.finalValue)}
        </output>
      </Cell>

      <div className={styles.unitPrices} data-figures>
        <span>
          Preço Unit. c/ Desc. <b>{perUnit(item.finalValue)}</b>
        </span>
        {taxes.st + taxes.ipi > 0 && (
          <span>
            Preço Unit. c/ ST+IPI <b>{perUnit(item.finalValue + taxes.st + taxes.ipi)}</b>
          </span>
        )}
      </div>

      <LineActions {...props} />

      {keypad && (
        <LineKeypad
          field={keypad}
          item={item}
          isAsking={isAsking}
          onAnswered={item.isBonificado ? undefined : onQuantityDone}
          send={send}
          onClose={() => {
            // Both are reset together. If the asking flag stayed set, a keypad opened later by a
            // press would still carry the product's name in its title and report the quantity as
            // answered.
            setKeypad(null);
            setIsAsking(false);
          }}
        />
      )}
    </div>
  );
});

type CellProps = {
  label: string;
  /**
   * Names the grid area on the compact card. In the row layout it is unused, and the cells follow
   * their order in the markup, which must therefore match the head row.
   */
  area: string;
  compact: boolean;
  /**
   * Allows `false` so that callers can write a condition followed by `&&` and the text.
   */
  hint?: string | false;
  hintTone?: string;
  children: ReactNode;
};

/** On a desk the list's head row names the columns. */
function Cell({ label, area, compact, hint, hintTone, children }: CellProps) {
  // Label and hint exist on the compact card only, and are hidden from screen readers because the
  // controls inside carry labels of their own.
  return (
    <div className={styles.cell} style={compact ? { gridArea: area } : undefined}>
      {compact && (
        <span className={styles.label} aria-hidden>
          {label} {hint && <span data-tone={hintTone}>{hint}</span>}
        </span>
      )}
      {children}
    </div>
  );
}
