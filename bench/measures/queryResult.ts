/*
 * Scrolls a long result, sorts it by two columns, filters it by typing and scrolls what is left.
 */
import { framesWhileMoving } from '../moving.ts';

export const measure = framesWhileMoving(
  'a result of 10,000 rows is searched, sorted and scrolled',
  'queryResult.tsx',
  10_000,
  async (page) => {
    const box = page.getByRole('region', { name: 'Resultados' });
    await box.hover();
    for (let turn = 0; turn < 60; turn++) await page.mouse.wheel(0, 700);
    await page.getByRole('button', { name: 'nome_fantasia' }).click();
    await page.getByRole('button', { name: 'valor_total' }).click();
    await page.getByRole('searchbox').or(page.getByRole('textbox')).first().pressSequentially('sorocaba', {
      delay: 80,
    });
    // A fourth of the rows must remain: 2.500 of 10,000, or 250 of 1,000. The unescaped dot takes
    // any thousands separator.
    await page.getByText(/^(2.500|250) de /).waitFor();
    for (let turn = 0; turn < 60; turn++) await page.mouse.wheel(0, 700);
  },
);
