import { formatNumber } from '@/shared/numbers';
import { toNumber } from '@/shared/toNumber';
import type { ProductUnit } from './market';

/** "CX 12": the factor is named unless the unit's code holds it already. */
export function unitLabel({ unidade, fator_conversao }: ProductUnit): string {
  const code = unidade?.codigo || 'UN';
  const factor = toNumber(fator_conversao);
  return factor <= 1 || code.includes(String(factor)) ? code : `${code} ${formatNumber(factor, 3)}`;
}

/** Typed digits fill up from the cents: "1250" is 12.50, and so is "12,50". */
export const readHundredths = (text: string) => Number(text.replace(/\D/g, '')) / 100;

export const hundredthsText = (value: number) => value.toFixed(2).replace('.', ',');
