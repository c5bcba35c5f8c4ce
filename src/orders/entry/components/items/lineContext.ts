import type { DiscountPolicy } from '@/catalog/discounts/rules/volumePolicy';
import type { ShelfStock } from '@/mix/data/stockChecks';
import type { DraftEvent } from '../../rules/events';
import type { ProductTax } from '../../rules/formulas/taxes';
import type { OrderFormItem } from '../../rules/orderLine';

/** What all lines of one order share. The same object until one of these changes: lines compare it. */
export type LineContext = {
  send: (event: DraftEvent) => unknown;
  clientId: string;
  customerCode: string | null;
  customerName: string | null;
  policies: readonly DiscountPolicy[];
  /** Highest price cut that needs no approval, in percent. */
  flexLimit: number;
  paysST: boolean;
  /** Highest discount for the customer's state and an order of this value. */
  stateCeiling: number | null;
  onStockCheck?: (line: OrderFormItem) => void;
};

export type LineProps = {
  item: OrderFormItem;
  context: LineContext;
  tax: ProductTax | null;
  hasSalesHistory: boolean;
  lastPdvStock?: ShelfStock;
  /** Why this line holds the order back. */
  problem?: string;
};
