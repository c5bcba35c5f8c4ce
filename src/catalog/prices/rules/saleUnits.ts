import { toNumber } from '@/shared/toNumber';

/** A unit in which a product is sold besides its base unit: `fator_conversao` base units make one of it. */
export type SaleUnit = {
  unidade_id: string;
  fator_conversao: number | null;
  /** Of one such unit; none or 0 follows the base price. */
  preco: number | null;
};

type Factor = { fator_conversao?: number | null };

export const conversionFactor = (unit: Factor | null | undefined) => toNumber(unit?.fator_conversao) || 1;

export const toBaseUnits = (quantity: number, unit: Factor | null | undefined) =>
  quantity * conversionFactor(unit);

/** Price of one sale unit. Not rounded: cents are settled with the line. */
export const saleUnitPrice = (
  basePrice: number,
  unit: Pick<SaleUnit, 'fator_conversao' | 'preco'> | null | undefined,
) => toNumber(unit?.preco) || basePrice * conversionFactor(unit);

/** The unit proposed first when the product is sold. */
export const proposedUnit = <T extends { unidade_padrao: boolean | null }>(units: readonly T[]): T | null =>
  units.find((unit) => unit.unidade_padrao) ?? units[0] ?? null;
