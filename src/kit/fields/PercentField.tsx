import { DecimalField, type DecimalFieldProps } from './DecimalField';

type Props = DecimalFieldProps & { maxDigits?: number };

/** 12.5 stands for 12,5%. From 0 to 100 unless `min` and `max` say otherwise. */
export const PercentField = ({ min = 0, max = 100, maxDigits = 2, ...field }: Props) => (
  <DecimalField rightSection="%" min={min} max={max} maxDigits={maxDigits} placeholder="0" {...field} />
);
