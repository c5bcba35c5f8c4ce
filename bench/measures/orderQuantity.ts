/*
 * Adds one product to the order, then clicks its plus button sixty times and times each click to
 * the painted totals.
 */
import type { Measure } from '../measure.ts';
import { timeOnOrderForm } from '../orderForm.ts';

export const measure: Measure = {
  what: 'a quantity changed in an order of 100 lines, to the painted totals',
  aim: 16,
  unit: ' ms',
  take: (house) =>
    timeOnOrderForm(house, async (page, tools) => {
      await page
        .getByRole('button', { name: /^Arroz/ })
        .first()
        .click();
      const more = page.getByRole('button', { name: 'Aumentar quantidade' });
      return more.evaluate(async (button: HTMLElement, url) => {
        const { msToPainted } = (await import(url)) as typeof import('../pages/painted.ts');
        const times: number[] = [];
        // Each click waits for the paint of the one before. The loop runs in the page, which keeps
        // the test tool's messages out of the times.
        for (let round = 0; round < 60; round++) times.push(await msToPainted(() => button.click()));
        return times;
      }, tools);
    }),
};
