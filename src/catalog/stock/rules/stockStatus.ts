import { toNumber } from '@/shared/toNumber';

export type StockFigures = { estoque_disponivel?: number | null; estoque_minimo?: number | null };

export type StockStatus = {
  kind: 'semEstoque' | 'estoqueBaixo' | 'normal';
  label: string;
  tone: 'danger' | 'warning' | 'success';
};

const OUT: StockStatus = { kind: 'semEstoque', label: 'Sem Estoque', tone: 'danger' };
const LOW: StockStatus = { kind: 'estoqueBaixo', label: 'Estoque Baixo', tone: 'warning' };
const NORMAL: StockStatus = { kind: 'normal', label: 'Normal', tone: 'success' };

export const STOCK_STATUSES = [OUT, LOW, NORMAL];

export function getEstoqueStatus(product: StockFigures): StockStatus {
  const quantity = toNumber(product.estoque_disponivel);
  if (quantity === 0) return OUT;
  return quantity <= toNumber(product.estoque_minimo) ? LOW : NORMAL;
}

/** Something is left to sell, but no more than the minimum. */
export const isRunningLow = (product: StockFigures) =>
  toNumber(product.estoque_disponivel) > 0 && getEstoqueStatus(product) === LOW;

export function countByStatus(products: readonly StockFigures[]): Record<StockStatus['kind'], number> {
  const counts = { semEstoque: 0, estoqueBaixo: 0, normal: 0 };
  for (const product of products) counts[getEstoqueStatus(product).kind]++;
  return counts;
}

/** Beyond it a key was held down, or a barcode read into the wrong field. */
export const MOST_STOCK = 999_999_999;
/** Of a counted quantity. */
export const COUNT_LIMITS = { min: 0, max: MOST_STOCK, maxDigits: 3 };
export const STOCK_TOO_LARGE = 'O estoque vai até 999.999.999';
export const isStockTooLarge = (quantity: number) => quantity > MOST_STOCK;
