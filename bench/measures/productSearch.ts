/*
 * Opens the product search of the order form and types several words into it, for a time per key.
 * The first results must be showing before the typing starts, or their loading would be measured
 * too.
 */
import type { Measure } from '../measure.ts';
import { timeOnOrderForm } from '../orderForm.ts';
import { timeTypingInto } from '../typing.ts';

const WORDS = ['arroz', 'caf', 'serra', '1234', 'biscoito boa', 'fei', 'mol', '9'];

export const measure: Measure = {
  what: "a key typed in the order's search over 10,000 products, to the painted result",
  aim: 25,
  unit: ' ms',
  take: (house) =>
    timeOnOrderForm(house, async (page, tools) => {
      await page.getByRole('button', { name: /Pesquisar produto/ }).click();
      await page.getByText('Exibindo até 150').waitFor();
      return timeTypingInto(page.getByRole('textbox', { name: 'Pesquisar produto' }), tools, WORDS);
    }),
};
