/**
 * A price as text from a sheet: "12,50", "1.234,56" and "12.5" alike. Points before a comma separate thousands;
 * without a comma a point is the decimal mark. Text after the number is ignored; `null` when there is none.
 */
export function readDecimal(text: string): number | null {
  const comma = text.indexOf(',');
  const plain = comma < 0 ? text : `${text.slice(0, comma).replaceAll('.', '')}.${text.slice(comma + 1)}`;
  const value = Number.parseFloat(plain);
  return Number.isFinite(value) ? value : null;
}
