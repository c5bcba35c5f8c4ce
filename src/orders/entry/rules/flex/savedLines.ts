/*
 * Turns the stored lines of an order into the credits and debits to book in a FLEX budget. Each
 * stored row is first paired with the order line it was written from, because only that line
 * carries the combo, campaign and volume marks that decide its policy. Prices, quantities and
 * discounts are then taken from the row, so the movement follows what was stored.
 */
import { toNumber } from '@/shared/toNumber';
import { roundAsErp } from '../formulas/roundAsErp';
import type { OrderInputLine } from '../saving/orderInput';
import { calcItemFlex, type FlexRuleSettings, policyTypeOf } from './itemFlex';

/** A line as the backend has stored it. */
export type SavedLine = {
  id: string;
  produto_id: string | null;
  quantidade: number;
  preco_unitario: number;
  /**
   * Without a reference, only a gift can still move the budget.
   */
  preco_referencia: number | null;
  percentual_desconto: number | null;
  is_bonificado: boolean | null;
};

/**
 * The amount is not negative; the direction stands in transaction_type alone.
 */
export type FlexMovement = {
  item_pedido_id: string;
  transaction_type: 'CREDIT' | 'DEBIT';
  base_price: number;
  applied_price: number;
  /**
   * The margin that was applied: the product's own, or that of the settings where the product has
   * none.
   */
  margin_percent: number;
  quantity: number;
  amount: number;
  description: string;
};

/**
 * Price and discount are rounded on the line's side before comparing: a typed 7.006 % has to match
 * a stored 7.01.
 */
const isWrittenFrom = (saved: SavedLine, line: OrderInputLine) =>
  line.productId === (saved.produto_id ?? '') &&
  line.quantity === toNumber(saved.quantidade) &&
  roundAsErp(line.price) === toNumber(saved.preco_unitario) &&
  roundAsErp(line.discountPercent) === toNumber(saved.percentual_desconto) &&
  !!line.isBonificado === !!saved.is_bonificado;

/** The lines come back in an order of the backend's own, and a product may stand on several of them. */
function pairLines(saved: readonly SavedLine[], lines: readonly OrderInputLine[]) {
  // A copy, since matched lines are taken out of it and the caller's list must stay whole.
  const left = [...lines];
  return saved.map((row) => {
    // Removing the match keeps two equal rows from sharing one line. A row that fits no line is
    // paired with null.
    const at = left.findIndex((line) => isWrittenFrom(row, line));
    return [row, at < 0 ? null : left.splice(at, 1)[0]!] as const;
  });
}

const describe = (isBonus: boolean, isCredit: boolean) => {
  if (isBonus) return 'Item bonificado: consumo total do FLEX';
  return isCredit ? 'Venda acima do preço de referência' : 'Desconto concedido abaixo da margem';
};

/** What a stored order moves in the salesperson's budget. */
export function flexMovements(
  saved: readonly SavedLine[],
  lines: readonly OrderInputLine[],
  settings: FlexRuleSettings,
  margins: ReadonlyMap<string, number | null>,
  orderNumber: string | null | undefined,
): FlexMovement[] {
  return pairLines(saved, lines).flatMap(([row, line]) => {
    const isBonus = !!row.is_bonificado;
    const reference = toNumber(row.preco_referencia);
    // A row without its line has no known policy and is skipped. With a reference of 0, an
    // ordinary sale of 3 at 10 would look like a credit of 30; a gift is charged at its price and
    // needs no reference.
    if (!line || (!isBonus && !reference)) return [];
    const policyType = policyTypeOf(line);
    const price = toNumber(row.preco_unitario);
    const result = calcItemFlex(
      {
        productId: row.produto_id ?? '',
        productName: '',
        basePrice: reference,
        price,
        quantity: toNumber(row.quantidade),
        discountPercent: toNumber(row.percentual_desconto),
        isBonificado: isBonus,
        policyType,
        margemProduto: margins.get(row.produto_id ?? '') ?? null,
      },
      settings,
    );
    const { flexType } = result;
    // Lines inside the margin and excluded ones give an empty list, which flatMap drops.
    if (flexType !== 'CREDIT' && flexType !== 'DEBIT') return [];
    const suffix = orderNumber ? ` (Pedido ${orderNumber})` : '';
    // A gift without a reference records its own price as the base.
    return {
      item_pedido_id: row.id,
      transaction_type: flexType,
      base_price: reference || price,
      applied_price: price,
      margin_percent: result.marginPercent,
      quantity: toNumber(row.quantidade),
      amount: Math.abs(result.flexAmount),
      description: describe(isBonus, flexType === 'CREDIT') + suffix,
    };
  });
}
