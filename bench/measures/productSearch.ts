import type { Measure } from '../measure.ts';
import { timeOnOrderForm } from '../orderForm.ts';

const SEARCHES = ['arroz', 'caf', 'serra', '1234', 'biscoito boa', 'fei', 'mol', '9'];

export const measure: Measure = {
  what: 'a key typed in the search over 10,000 products, to the painted result, at the 95th percentile',
  aim: 50,
  unit: ' ms',
  take: (house) =>
    timeOnOrderForm(house, async (page, tools) => {
      await page.getByRole('button', { name: /Pesquisar produto/ }).click();
      const field = page.getByRole('textbox', { name: 'Pesquisar produto' });
      await page.getByText('Exibindo até 150').waitFor();
      await page.waitForTimeout(500);
      return field.evaluate(
        async (input: HTMLInputElement, { url, searches }) => {
          const { msToPainted, typeInto } = (await import(url)) as typeof import('../pages/orderForm.tsx');
          const times: number[] = [];
          for (const search of searches) {
            for (let end = 1; end <= search.length; end++) {
              times.push(await msToPainted(() => typeInto(input, search.slice(0, end))));
            }
            await msToPainted(() => typeInto(input, ''));
          }
          return times;
        },
        { url: tools, searches: SEARCHES },
      );
    }),
};
