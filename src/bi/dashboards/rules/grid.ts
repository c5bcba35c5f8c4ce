/*
 * Holds the measures of the dashboard grid and keeps moved or resized widgets inside it.
 */
import type { BiWidgetPosition } from './records';

export const biGridColumns = 12;
export const biGridRowHeight = 80;
export const biGridGap = 16;

/**
 * Gaps lie only between rows, so one is taken off: two rows take 2 * 96 - 16 = 176.
 */
export const heightOf = (rows: number) => rows * (biGridRowHeight + biGridGap) - biGridGap;

/**
 * If the limits cross, the least wins.
 */
const between = (value: number, least: number, most: number) => Math.max(least, Math.min(value, most));

export const moved = (at: BiWidgetPosition, columns: number, rows: number): BiWidgetPosition => ({
  ...at,
  x: between(at.x + columns, 0, biGridColumns - at.w),
  y: Math.max(0, at.y + rows),
});

/**
 * The left edge stays put, so the width may only grow to the columns right of x. Neither side
 * shrinks below 2.
 */
export const resized = (at: BiWidgetPosition, columns: number, rows: number): BiWidgetPosition => ({
  ...at,
  w: between(at.w + columns, 2, biGridColumns - at.x),
  h: Math.max(2, at.h + rows),
});
