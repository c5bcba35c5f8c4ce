import { type ReactNode, useState } from 'react';
import { applySavedPreferences } from '../data/visualPreferences';

/** Before the first paint, so that the page doesn't change size and colour under the user's eyes. */
export function VisualPreferencesLoader({ children }: { children: ReactNode }) {
  useState(applySavedPreferences);
  return children;
}
