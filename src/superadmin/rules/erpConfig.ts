/** Of the ERP's own settings: an object is written out, anything else stands as it was typed. */
export const shownErpConfig = (config: unknown): string =>
  typeof config === 'string' ? config : (JSON.stringify(config ?? undefined, null, 2) ?? '');

export function typedErpConfig(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
