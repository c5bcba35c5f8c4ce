/** What the backend sends as a number, as text or not at all. */
export function toNumber(value: unknown, whenMissing = 0): number {
  if (value === null || value === undefined || value === '') return whenMissing;
  const number = Number(value);
  return Number.isFinite(number) ? number : whenMissing;
}
