/*
 * Takes the compressed size of the 'visitors' part of the app's site against 220 KB.
 */
import type { Measure } from '../measure.ts';
import { compressedSize } from './firstPaint.ts';

export const measure: Measure = {
  what: "JavaScript for a visitor's first page, compressed",
  aim: 220,
  unit: ' KB',
  take: async ({ app }) => compressedSize((await app()).site, 'visitors'),
};
