/**
 * Holds the font sizes and accent colours a user can choose, the defaults, and the reading of
 * stored choices. The types are derived from the two tables, so a new entry there widens them by
 * itself.
 */
export const fontSizes = {
  small: { rootPixels: 13, label: 'P' },
  medium: { rootPixels: 14, label: 'M' },
  large: { rootPixels: 16, label: 'G' },
} as const;

/** Hue, saturation and lightness, as the theme's variables want them. */
export const accentColors = {
  blue: { label: 'Azul', hsl: '200 98% 39%' },
  green: { label: 'Verde', hsl: '142 76% 36%' },
  purple: { label: 'Roxo', hsl: '262 83% 58%' },
  orange: { label: 'Laranja', hsl: '24 95% 53%' },
  rose: { label: 'Rosa', hsl: '346 77% 49%' },
  teal: { label: 'Turquesa', hsl: '173 80% 40%' },
} as const;

export type FontSize = keyof typeof fontSizes;
export type AccentColor = keyof typeof accentColors;
export type VisualPreferences = { fontSize: FontSize; accentColor: AccentColor };

export const defaultPreferences: VisualPreferences = { fontSize: 'medium', accentColor: 'blue' };

/**
 * Nothing stored, broken JSON or a bare value such as `14` all give an empty object, so reading
 * never throws and a caller can lay the result over the defaults.
 */
export function readPreferences(stored: string | null): Partial<VisualPreferences> {
  try {
    const record: unknown = JSON.parse(stored ?? 'null');
    return typeof record === 'object' && record !== null ? record : {};
  } catch {
    return {};
  }
}
