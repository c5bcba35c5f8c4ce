export type FlexColor = 'green' | 'yellow' | 'red';

/** A price typed exactly at the limit may lie below it in the last binary digit. */
const ROUNDING = 1e-9;

/** How a line stands to the commercial policy: price cut and discount together against the company's limit. */
export function getFlexColor(flexPercent: number, limit = 10, discountPercent = 0): FlexColor {
  const reduction = flexPercent + discountPercent;
  if (reduction <= 0) return 'green';
  return reduction <= limit + ROUNDING ? 'yellow' : 'red';
}
