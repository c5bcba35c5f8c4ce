/*
 * Lays out the whole presentation in a real jsPDF document and checks that words neither overlap
 * nor run past the panel on the module pages. drawnWords replaces pdf.text with a function that
 * measures each line before passing the call on, and the test compares the resulting boxes page by
 * page.
 */
import { jsPDF } from 'jspdf';
import { expect, test } from 'vitest';
import { presentationModules } from '../rules/presentationModules';
import { drawPresentation } from './drawPresentation';

const MM_PER_POINT = 25.4 / 72;
/**
 * Must follow PANEL_WIDTH in drawPresentation.ts.
 */
const PANEL_END = 95;

type Box = { text: string; left: number; right: number; top: number; bottom: number };

/** Draws without pictures, and answers where the words of each page stand. */
async function drawnWords() {
  const pdf = new jsPDF({ orientation: 'landscape', format: 'a4', unit: 'mm' });
  const pages: Box[][] = [];
  const write = pdf.text;
  pdf.text = (text, x, y, options, ...rest) => {
    const size = pdf.getFontSize() * MM_PER_POINT;
    for (const [line, words] of [text].flat().entries()) {
      const width = pdf.getTextWidth(words);
      const left = options?.align === 'right' ? x - width : x;
      const base = y + line * size * pdf.getLineHeightFactor();
      const page = pdf.getCurrentPageInfo().pageNumber - 1;
      pages[page] ??= [];
      // At 9 points, or 3.175 mm, a box reaches from 2.29 mm above the baseline down to it;
      // strokes below the baseline don't count.
      pages[page].push({ text: words, left, right: left + width, top: base - size * 0.72, bottom: base });
    }
    return write.call(pdf, text, x, y, options, ...rest);
  };
  await drawPresentation(pdf, new Map());
  return pages;
}

test('no words of the presentation stand over others or leave their panel', async () => {
  const pages = await drawnWords();
  expect(pages).toHaveLength(presentationModules.length + 3);
  // Each pair is compared once, and boxes that merely touch don't collide.
  const collisions = pages.flatMap((boxes) =>
    boxes.flatMap((one, place) =>
      boxes
        .slice(place + 1)
        .filter(
          (other) =>
            one.left < other.right &&
            other.left < one.right &&
            one.top < other.bottom &&
            other.top < one.bottom,
        )
        .map((other) => `${one.text} / ${other.text}`),
    ),
  );
  expect(collisions).toEqual([]);
  // Cover, index and closing page have no panel, so they are left out.
  const outside = pages.slice(2, -1).flatMap((boxes) => boxes.filter(({ right }) => right > PANEL_END));
  expect(outside).toEqual([]);
});
