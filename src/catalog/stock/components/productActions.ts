import type { Product } from '../../products/rules/product';

/** What can be done from one product of the stock page. */
export type ProductActions = {
  produto: Product;
  onManageUnits: (product: Product) => void;
  onEdit?: (product: Product) => void;
  onViewMovimentacoes?: (product: Product) => void;
  isAdmin: boolean;
};
