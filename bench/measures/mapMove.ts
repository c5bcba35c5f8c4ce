/*
 * Drags the map forth and back twelve times and turns the wheel after every fourth drag.
 */
import { framesWhileMoving } from '../moving.ts';

const DRAGS = 12;

export const measure = framesWhileMoving(
  'the map of 3,000 customers is dragged and zoomed',
  'map.tsx',
  3_000,
  async (page) => {
    for (let drag = 0; drag < DRAGS; drag++) {
      // Even drags go from (450, 250) to (950, 450), odd ones the same way back.
      const way = drag % 2 ? -1 : 1;
      await page.mouse.move(700 - way * 250, 350 - way * 100);
      await page.mouse.down();
      await page.mouse.move(700 + way * 250, 350 + way * 100, { steps: 25 });
      await page.mouse.up();
      if (drag % 4 === 3) await page.mouse.wheel(0, way * 240);
      await page.waitForTimeout(300);
    }
  },
);
