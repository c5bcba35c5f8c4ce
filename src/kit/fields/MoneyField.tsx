import { DecimalField, type DecimalFieldProps } from './DecimalField';

/** Reais and cents; not below zero unless `min` says so. */
export const MoneyField = ({ min = 0, ...field }: DecimalFieldProps) => (
  <DecimalField leftSection="R$" min={min} maxDigits={2} minDigits={2} placeholder="0,00" {...field} />
);
