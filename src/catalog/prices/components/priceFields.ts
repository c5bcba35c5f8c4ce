/*
 * Keeps the percentages of a product price in one list, from which the type of the editable fields
 * is derived, and gives the value with nothing filled in.
 */
import type { ProductPrice } from '../data/productPrices';

/** Where a table may deviate from the product. */
export const PERCENTAGES = [
  { name: 'margem', title: 'Margem %', label: 'Margem (%)' },
  { name: 'tolerancia_abaixo', title: 'Tol. Abaixo %', label: 'Tol. Abaixo (%)' },
  { name: 'tolerancia_acima', title: 'Tol. Acima %', label: 'Tol. Acima (%)' },
] as const;

/**
 * `as const` keeps the names literal, so a percentage added to the list must also exist in
 * `ProductPrice` and in `noPrice`.
 */
export type PriceFields = Pick<ProductPrice, 'preco' | (typeof PERCENTAGES)[number]['name']>;
export const noPrice: PriceFields = {
  preco: null,
  margem: null,
  tolerancia_abaixo: null,
  tolerancia_acima: null,
};
