/*
 * Adds up the weight of order lines in kilograms and counts the lines whose product has none, so a
 * total can be shown as incomplete.
 */
import { toBaseUnits } from '@/catalog/prices/rules/saleUnits';
import { formatNumber } from '@/shared/numbers';
import { toNumber } from '@/shared/toNumber';

type Weighed = { peso_bruto?: number | null; peso_liquido?: number | null };

/** Kilograms of one base unit. */
export const getProdutoPeso = (product: Weighed | null | undefined) =>
  Math.max(0, toNumber(product?.peso_bruto)) || toNumber(product?.peso_liquido);

export type PesoItem = { produtoId: string; quantidade: number; fatorConversao?: number | null };
export type PesoTotal = { pesoTotal: number; itensSemPeso: number; temPeso: boolean };

export function calcPesoTotal(
  lines: readonly PesoItem[],
  weightOf: (productId: string) => number | undefined,
): PesoTotal {
  let total = 0;
  let itensSemPeso = 0;
  for (const line of lines) {
    // An unknown product and a weight of 0 are treated alike: the line adds nothing and is
    // counted.
    const weight = weightOf(line.produtoId) ?? 0;
    if (weight > 0)
      total += weight * toBaseUnits(toNumber(line.quantidade), { fator_conversao: line.fatorConversao });
    else itensSemPeso += 1;
  }
  // Rounded to whole grams, so a total under half a gram becomes 0 and temPeso is false.
  const pesoTotal = Math.round(total * 1000) / 1000;
  return { pesoTotal, itensSemPeso, temPeso: pesoTotal > 0 };
}

export const formatPeso = (kilograms: number) => `${formatNumber(kilograms)} kg`;
