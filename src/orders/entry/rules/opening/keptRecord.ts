import type { OrderHeader } from '../orderHeader';
import type { OrderFormItem } from '../orderLine';
import type { EditedOrder } from './storedOrder';

/** What the user has put into an order, as it survives the end of the app. The catalog is read anew. */
export type KeptDraft = OrderHeader & {
  mode: 'new' | 'edit' | 'replicate';
  keepAsDraft: boolean;
  items: readonly OrderFormItem[];
  itemsLoaded: boolean;
  editedOrder: EditedOrder | null;
  usualTableId: string;
  appliedComboGroupIds: readonly string[];
  promptedComboGroupIds: readonly string[];
  comboGroupPrefill: Readonly<Record<string, Readonly<Record<string, number>>>>;
  /** In the lines' prices. */
  surcharge: number | null;
};
