/** The longest decimal number with which a text begins, its first comma read as a point: "10,5 %" is 10.5. */
export function parseLeadingDecimal(text: string): number | null {
  const value = Number.parseFloat(text.replace(',', '.'));
  return Number.isFinite(value) ? value : null;
}
