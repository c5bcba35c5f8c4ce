import { expect, type Page, test } from '@playwright/test';
import { signIn } from './signIn';

const customers = (page: Page) => page.getByRole('table', { name: 'Clientes do vendedor' });

test('a planner turns a portfolio into weeks, and finds them again as saved', async ({ page }) => {
  const name = `Semanas de Camila ${Date.now()}`;
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/roteirizacao');
  await page.getByRole('link', { name: 'Novo Roteiro' }).click();
  await page.getByRole('button', { name: /^Vendedor/ }).click();
  await page.getByRole('option').last().click();
  await page.getByLabel('Nome do Roteiro').fill(name);
  await expect(customers(page)).toBeVisible();

  await page.getByRole('button', { name: 'Gerar Sugestão' }).click();
  await page.getByRole('switch', { name: 'Incluir Sábado' }).click();
  await page.getByRole('button', { name: 'Gerar Sugestões' }).click();
  await page.getByRole('button', { name: 'Selecionar todos' }).click();
  const apply = page.getByRole('button', { name: /^Aplicar \d+ sugestões/ });
  const count = Number.parseInt((await apply.innerText()).replace(/\D/g, ''), 10);
  expect(count).toBeGreaterThan(20);
  await apply.click();
  await expect(page.getByText(`${count} clientes com roteiro`)).toBeVisible();

  await page.getByRole('button', { name: 'Calcular KM' }).click();
  await expect(page.getByText('KM calculado para todas as semanas')).toBeVisible();
  await page.getByText('Mapa', { exact: true }).click();
  await page.getByRole('button', { name: 'Selecionar', exact: true }).click();
  const map = page.getByRole('application', { name: 'Mapa do roteiro' });
  await map.scrollIntoViewIfNeeded();
  const area = (await map.boundingBox())!;
  await page.mouse.move(area.x + 60, area.y + 5);
  await page.mouse.down();
  await page.mouse.move(area.x + area.width - 5, area.y + area.height - 90, { steps: 5 });
  await page.mouse.up();
  await page.getByRole('button', { name: 'Mover para Sábado' }).click();
  await expect(page.getByText(/clientes movidos para Sábado/)).toBeVisible();

  await page.getByRole('button', { name: 'Salvar Roteiro' }).click();
  await expect(page.getByText('Roteiro salvo com sucesso!')).toBeVisible();
  const row = page.getByRole('row', { name: new RegExp(name) });
  await expect(row).toContainText(/\d+\.\d km/);
  await row.click();
  await expect(page.getByLabel('Nome do Roteiro')).toHaveValue(name);
  // Saturday was no day of the suggestion: only what was moved on the map stands there.
  await page.getByRole('button', { name: /^Sab \d+/ }).click();
  await expect(
    customers(page)
      .getByRole('checkbox', { name: /^Sábado/ })
      .first(),
  ).toBeChecked();
  await expect(
    customers(page)
      .getByRole('checkbox', { name: /^Segunda/ })
      .first(),
  ).not.toBeChecked();
});
