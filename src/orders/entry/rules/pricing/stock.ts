import { toBaseUnits } from '@/catalog/prices/rules/saleUnits';
import { formatNumber } from '@/shared/numbers';
import { toNumber } from '@/shared/toNumber';
import type { OrderDraft } from '../draft';
import type { OrderFormItem } from '../orderLine';

const SMALLEST_QUANTITY = 0.001;

/** Until the user's rules are read nothing is sold that isn't there. */
export const sellsWithoutStock = (draft: OrderDraft) => draft.market.own?.permitir_venda_sem_estoque === true;

/** Stock is counted in base units, so a box takes as many of them as it holds. */
const baseUnits = (lines: readonly OrderFormItem[]) =>
  lines.reduce((sum, line) => sum + toBaseUnits(line.quantity, { fator_conversao: line.fatorConversao }), 0);

const linesOf = (draft: OrderDraft, productId: string) =>
  draft.items.filter((line) => line.productId === productId);

/** Base units of the product that the order holds, in lines of any kind. */
export const orderedQuantity = (draft: OrderDraft, productId: string) => baseUnits(linesOf(draft, productId));

export const freeStock = (
  draft: OrderDraft,
  productId: string,
  stock: number | null | undefined,
  except: (line: OrderFormItem) => boolean = () => false,
) => toNumber(stock) - baseUnits(linesOf(draft, productId).filter((line) => !except(line)));

/** How many sale units the free base units make: of boxes whole ones only. */
export function unitsWithin(freeBaseUnits: number, factor = 1): number {
  const units = freeBaseUnits / (factor || 1);
  return factor > 1 ? Math.floor(units) : units;
}

export const atLeastSmallest = (quantity: number) => Math.max(SMALLEST_QUANTITY, quantity);

/** At most the free stock, and never nothing: the line stays for the user to decide. */
export const withinStock = (quantity: number, units: number) =>
  quantity > units ? atLeastSmallest(units) : quantity;

export const quantityText = (quantity: number) => formatNumber(quantity, 3);
