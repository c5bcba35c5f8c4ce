/*
 * Turns the wheel sixty times over 5,000 leads; the window itself must have scrolled by the end,
 * or the run fails.
 */
import { framesWhileMoving } from '../moving.ts';

const TURNS = 60;

export const measure = framesWhileMoving('5,000 leads are scrolled', 'leadList.tsx', 5_000, async (page) => {
  await page.mouse.move(700, 500);
  for (let turn = 0; turn < TURNS; turn++) {
    await page.mouse.wheel(0, 600);
    await page.waitForTimeout(30);
  }
  if ((await page.evaluate(() => window.scrollY)) === 0) throw new Error('Nothing has scrolled.');
});
