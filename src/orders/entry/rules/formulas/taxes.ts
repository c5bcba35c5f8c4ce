import { toNumber } from '@/shared/toNumber';
import { roundAsErp } from './roundAsErp';

/** Tax figures of one product in one state, in percent. */
export type ProductTax = {
  produto_codigo: number;
  pc_margem_va: number;
  pc_aliq_icms_st: number;
  pc_ipi: number;
  pc_icms_int: number;
};

/** ICMS collected ahead for the customer's own sale: on the value with its usual margin, less what is due already. */
export function calcValorST(
  value: number,
  mva: number,
  stRate: number | null | undefined,
  icmsInterno = 0,
): number {
  if (!stRate) return 0;
  const tax = value * (1 + mva / 100) * (stRate / 100) - value * (icmsInterno / 100);
  return roundAsErp(Math.max(0, tax));
}

const calcValorIPI = (value: number, rate: number | null | undefined) =>
  rate ? roundAsErp((value * rate) / 100) : 0;

/** Both taxes of one line; ST only where the customer pays it. */
export function lineTaxes(value: number, tax: ProductTax | null | undefined, paysST: boolean) {
  if (!tax) return { st: 0, ipi: 0 };
  return {
    st: paysST ? calcValorST(value, tax.pc_margem_va, tax.pc_aliq_icms_st, tax.pc_icms_int) : 0,
    ipi: calcValorIPI(value, tax.pc_ipi),
  };
}

/** What is stored with the line: an order that has gone to the ERP keeps its taxes. Lines from before follow the rates. */
export const storedTaxes = (
  { valor_st, valor_ipi }: { valor_st?: number | null; valor_ipi?: number | null },
  byRates: { st: number; ipi: number },
) => (valor_st == null || valor_ipi == null ? byRates : { st: toNumber(valor_st), ipi: toNumber(valor_ipi) });
