/*
 * Works out value and taxes of single order lines and adds them up for the whole order. Both the
 * rows and the sums of a document come from `taxedLine`, so they follow the same tax rules, and
 * bonus lines are summed apart from the goods.
 */
import { lineTaxes, type ProductTax, storedTaxes } from '@/orders/entry/rules/formulas/taxes';
import { roundToCents } from '@/shared/money';
import { toNumber } from '@/shared/toNumber';

/** By product code, a whole number written as text. */
export type TaxMap = ReadonlyMap<string, ProductTax>;

export type TaxedLine = {
  valor_total: number | null;
  is_bonificado: boolean | null;
  valor_st?: number | null;
  valor_ipi?: number | null;
  produto: { codigo: string | null } | null;
};

/** Value and taxes of one line; what is given away carries none. */
export function taxedLine(line: TaxedLine, taxes: TaxMap) {
  const value = toNumber(line.valor_total);
  if (line.is_bonificado) return { value, st: 0, ipi: 0 };
  // The product code is the key to the tax table; a line without one looks up the empty text.
  return { value, ...storedTaxes(line, lineTaxes(value, taxes.get(line.produto?.codigo ?? ''), true)) };
}

export type OrderTotals = {
  totalMercadorias: number;
  totalBonificacao: number;
  totalST: number;
  totalIPI: number;
  totalComImpostos: number;
};

export function calcOrderTotalsComImpostos(lines: readonly TaxedLine[], taxes: TaxMap): OrderTotals {
  let [goods, bonus, st, ipi] = [0, 0, 0, 0];
  for (const line of lines) {
    const taxed = taxedLine(line, taxes);
    if (line.is_bonificado) bonus += taxed.value;
    else {
      goods += taxed.value;
      st += taxed.st;
      ipi += taxed.ipi;
    }
  }
  // Rounded only after adding, and the grand total from the unrounded sums: 10.004 + 0.004 + 0.004
  // gives 10.01, though its parts show 10.00, 0.00 and 0.00.
  return {
    totalMercadorias: roundToCents(goods),
    totalBonificacao: roundToCents(bonus),
    totalST: roundToCents(st),
    totalIPI: roundToCents(ipi),
    totalComImpostos: roundToCents(goods + st + ipi),
  };
}

/** Codes that the tax table can know: it keeps them as numbers. */
export const numericCodesOf = (lines: readonly TaxedLine[]): number[] => [
  ...new Set(
    lines
      .map(({ produto }) => produto?.codigo ?? '')
      .filter((code) => /^\d+$/.test(code))
      .map(Number),
  ),
];
