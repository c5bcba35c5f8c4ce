/*
 * Drags the first card of the first column to one of the next four columns, eight times over, as
 * the movement that `framesWhileMoving` is given. The first column's heading must read differently
 * afterwards, or the run fails.
 */
import { framesWhileMoving } from '../moving.ts';

const MOVES = 8;

export const measure = framesWhileMoving(
  'a card is taken, moved and dropped among 2,000 deals',
  'board.tsx',
  2_000,
  async (page) => {
    const columns = await page
      .getByRole('region')
      .filter({ has: page.getByRole('heading') })
      .all();
    const count = columns[0]!.getByRole('heading');
    const before = await count.textContent();
    for (let move = 0; move < MOVES; move++) {
      const grip = columns[0]!.getByRole('button', { name: /^Mover/ }).first();
      const from = (await grip.boundingBox())!;
      // Targets go 1, 2, 3, 4 and round again, so the board needs five columns.
      const to = (await columns[1 + (move % 4)]!.boundingBox())!;
      await page.mouse.move(from.x + 10, from.y + 10);
      await page.mouse.down();
      await page.mouse.move(to.x + 100, to.y + 250, { steps: 40 });
      await page.mouse.up();
      await page.waitForTimeout(200);
    }
    if ((await count.textContent()) === before) throw new Error('No card has moved.');
  },
);
