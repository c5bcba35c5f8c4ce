/*
 * Imports a CSV of thirty customers, ten of them without a name, and checks that the bad rows are
 * reported by line while the others arrive. The file is built in memory and handed straight to the
 * file input.
 */
import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('a file with ten bad rows brings all its other customers', async ({ page }) => {
  // A repeated walk must not meet the customers of the first one.
  const run = String(Date.now()).slice(-7);
  // Every third row, from n = 0 to n = 27, has an empty name: ten bad rows and twenty good ones.
  const lines = Array.from(
    { length: 30 },
    (_, n) => `${run}${n};${n % 3 === 0 ? '' : `Mercearia ${run}${n} Ltda`};São Paulo;1.500,50`,
  );
  const file = ['codigo;razao_social;uf;limite_credito', ...lines].join('\r\n');

  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/external-db?aba=files');
  await page.getByRole('button', { name: 'Importar Arquivo CSV' }).click();
  const dialog = page.getByRole('dialog', { name: 'Importar CSV' });
  await dialog
    .locator('input[type=file]')
    .setInputFiles({ name: 'clientes.csv', mimeType: 'text/csv', buffer: Buffer.from(file) });
  await dialog.getByLabel('Tabela de destino').click();
  await page.getByRole('option', { name: 'Clientes', exact: true }).click();
  await dialog.getByRole('button', { name: 'Visualizar' }).click();
  await dialog.getByRole('button', { name: 'Importar 30 Registros' }).click();
  await expect(dialog.getByText('20 registros processados')).toBeVisible();
  await expect(dialog.getByText(/^Linhas ignoradas .*: 2, 5, 8, 11, 14, 17, 20, 23, 26, 29$/)).toBeVisible();

  // Row 1 has a name, as 1 is not divisible by 3, so it must have been kept.
  await page.goto(`/clientes?busca=${run}1`);
  await expect(page.getByText(`Mercearia ${run}1 Ltda`)).toBeVisible();
});
