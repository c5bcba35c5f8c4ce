/*
 * Moves customers between two salespeople by drawing a rectangle on a map, then undoes the move.
 * The size of both portfolios is read from the table beforehand and serves as the measure for both
 * steps: the first must shrink clearly, and after the return and a reload both must be back at
 * their old numbers.
 */
import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('a portfolio is moved at once on the map and taken back', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/rezoneamento/visual');
  // Reads the number in the fifth cell of the person's row, as nth counts from zero. It reads once
  // and does not wait for a change, so callers poll it after a move.
  const portfolio = async (name: string) =>
    Number(
      await page
        .getByRole('row', { name: new RegExp(name) })
        .getByRole('cell')
        .nth(4)
        .textContent(),
    );
  await expect(page.getByRole('row', { name: /Fernanda Lima/ })).toBeVisible();
  const before = [await portfolio('Fernanda Lima'), await portfolio('Rafael Souza')];
  for (const name of [/Fernanda Lima/, /Rafael Souza/]) {
    await page.getByRole('row', { name }).getByRole('checkbox').first().check();
  }
  await page.getByRole('button', { name: 'Abrir Mapa' }).click();

  const map = page.getByRole('application');
  await expect(map).toBeVisible();
  await page.getByRole('button', { name: 'Seleção retangular' }).click();
  // A hidden element has no bounding box; the visibility check above makes the assertion hold.
  const area = (await map.boundingBox())!;
  await page.mouse.move(area.x + 60, area.y + 4);
  await page.mouse.down();
  // The drag is split into five moves, so the map receives movement in between and not just the
  // end point.
  await page.mouse.move(area.x + area.width - 4, area.y + area.height - 4, { steps: 5 });
  await page.mouse.up();
  await expect(page.getByText(/^\d+ cliente\(s\) selecionado\(s\)$/)).toBeVisible();

  await page.getByRole('button', { name: 'Transferir para' }).click();
  await page.getByRole('option', { name: /Rafael Souza/ }).click();
  await page.getByRole('button', { name: 'Adicionar Movimentação' }).click();
  await page.getByRole('button', { name: 'Confirmar' }).click();
  await page.getByRole('button', { name: /^Salvar Tudo/ }).dblclick();
  await expect(page.getByText(/cliente\(s\) transferido\(s\) com sucesso/)).toBeVisible();
  await page.getByRole('button', { name: 'Fechar', exact: true }).last().click();
  // More than half must have gone: from 20 customers, 9 would pass and 10 would not.
  await expect.poll(() => portfolio('Fernanda Lima')).toBeLessThan(before[0]! / 2);

  await page.getByRole('button', { name: 'Abrir Mapa' }).click();
  // Either order of the two names is accepted on the button.
  await page.getByRole('button', { name: /Fernanda Lima, Rafael Souza|Rafael Souza, Fernanda Lima/ }).click();
  await expect(page.getByText(/cliente\(s\) retornado\(s\) para/)).toBeVisible();
  await page.reload();
  // Reading after a reload shows that the return was stored and not merely drawn on the page.
  await expect.poll(() => portfolio('Fernanda Lima')).toBe(before[0]);
  expect(await portfolio('Rafael Souza')).toBe(before[1]);
});
