/*
 * Keeps font size and accent colour on the device and applies them to the root element of the
 * page. Saved values can be applied once without any state, or through the hook, which applies and
 * saves on each change.
 */
import { useEffect, useState } from 'react';
import { deviceText } from '@/shared/textStorage';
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

const storedPreferences = () => readPreferences(deviceText.read(KEY));

/** A value that this build doesn't know leaves the page as it is. */
function applyToPage({ fontSize, accentColor }: Partial<VisualPreferences>) {
  // The size goes on the root element, so lengths given in `rem` scale with it.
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

  // Runs on mounting too, so the defaults are stored even before the user changes anything.
  useEffect(() => {
    applyToPage(preferences);
    deviceText.write(KEY, JSON.stringify(preferences));
  }, [preferences]);

  return {
    ...preferences,
    // Builds on the current state, so a size and a colour set in the same moment are both kept.
    setFontSize: (fontSize: FontSize) => setPreferences((current) => ({ ...current, fontSize })),
    setAccentColor: (accentColor: AccentColor) => setPreferences((current) => ({ ...current, accentColor })),
  };
}
