import { type Tone, toneClass } from '@/kit/marks/tones';
import styles from './accents.module.css';

export type Accent = Tone | 'cyan' | 'violet';

/** Class that sets `--tone` and `--tint` to a module's own colour. */
export const accentClass = (accent: Accent) => styles[accent] ?? toneClass(accent);
