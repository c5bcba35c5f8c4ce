import { useEffect, useState } from 'react';
import {
  type AccentColor,
  accentColors,
  defaultPreferences,
  type FontSize,
  fontSizes,
  readPreferences,
  type VisualPreferences,
} from '../rules/visualPreferences';

const KEY = 'visual-preferences';

function storedPreferences(): Partial<VisualPreferences> {
  try {
    return readPreferences(localStorage.getItem(KEY));
  } catch {
    return {};
  }
}

/** A value that this build doesn't know leaves the page as it is. */
function applyToPage({ fontSize, accentColor }: Partial<VisualPreferences>) {
  const { style } = document.documentElement;
  const size = fontSize && fontSizes[fontSize];
  if (size) style.fontSize = `${size.rootPixels}px`;
  const accent = accentColor && accentColors[accentColor];
  if (!accent) return;
  style.setProperty('--primary', accent.hsl);
  style.setProperty('--ring', accent.hsl);
}

export const applySavedPreferences = () => applyToPage(storedPreferences());

export function useVisualPreferences() {
  const [preferences, setPreferences] = useState<VisualPreferences>(() => ({
    ...defaultPreferences,
    ...storedPreferences(),
  }));

  useEffect(() => {
    applyToPage(preferences);
    try {
      localStorage.setItem(KEY, JSON.stringify(preferences));
    } catch {
      // They then hold until the app is closed.
    }
  }, [preferences]);

  return {
    ...preferences,
    setFontSize: (fontSize: FontSize) => setPreferences((current) => ({ ...current, fontSize })),
    setAccentColor: (accentColor: AccentColor) => setPreferences((current) => ({ ...current, accentColor })),
  };
}
