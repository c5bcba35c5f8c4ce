const PREFIX = 'CLI';

/** One more than the greatest number in use. By text "CLI999" would stand above "CLI1000" for ever. */
export function nextClienteCodigo(codes: readonly (string | null)[]): string {
  const numbers = codes.map((code) => Number(/CLI(\d+)/.exec(code ?? '')?.[1] ?? 0));
  const greatest = numbers.reduce((most, number) => Math.max(most, number), 0);
  return PREFIX + String(greatest + 1).padStart(3, '0');
}

/** One that the app made up, not one that somebody typed with a meaning. */
export const isProposedCodigo = (code: unknown) => typeof code === 'string' && /^CLI\d+$/.test(code);
