/** Put on a field whose typed text is no value that it could take. */
export const REFUSED = { 'data-refused': true };

export const isRefused = (field: Element) => field.matches('[data-refused]');

/**
 * Leads to the first field around `place` that refuses what was typed in it; answers whether there is one. Forms
 * ask it by themselves, a button that saves outside of one asks it first.
 */
export function goToRefusedField(place: Element): boolean {
  const scope = place.closest('form, [role="dialog"], main') ?? document.body;
  const field = scope.querySelector<HTMLElement>('[data-refused]');
  // A field that keeps the focus would not yet say what is wrong.
  if (field === document.activeElement) field?.blur();
  field?.focus();
  return field !== null;
}
