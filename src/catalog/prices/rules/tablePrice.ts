import { toNumber } from '@/shared/toNumber';

/** What a price table says of one product; an empty percentage means the product's own. */
export type TablePrice = {
  produto_id: string;
  preco: number | null;
  margem: number | null;
  tolerancia_abaixo: number | null;
  tolerancia_acima: number | null;
};

/** The product's own price in the table, 0 included, else its base price with the table's adjustment. */
export const priceInTable = (
  basePrice: number | null | undefined,
  ownPrice: number | null | undefined,
  adjustmentPercent: number | null | undefined,
) => ownPrice ?? toNumber(basePrice) * (1 + toNumber(adjustmentPercent) / 100);
