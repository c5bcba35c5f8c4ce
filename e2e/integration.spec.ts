import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test.use({ actionTimeout: 15_000 });

test('customers of the company’s own system are mapped, imported, and there', async ({ page }) => {
  test.slow();
  await signIn(page, 'admin@outra.com.br');
  await page.goto('/external-db');
  await page.getByRole('button', { name: 'Testar Conexão' }).click();
  await expect(page.getByText('Conexão estabelecida!')).toBeVisible();

  await page.getByRole('button', { name: 'Mapear campos de Clientes', exact: true }).click();
  const dialog = page.getByRole('dialog', { name: /^Mapeamento de Campos/ });
  await dialog.getByRole('combobox', { name: /^Tabela de Origem/ }).fill('cad_clientes');
  await dialog.getByRole('button', { name: 'Auto-mapear' }).click();
  await dialog.getByRole('button', { name: 'Origem de vendedor_codigo' }).click();
  await page.getByRole('option', { name: 'cod_vendedor' }).click();
  await dialog.getByRole('button', { name: 'Salvar Mapeamento' }).click();
  await expect(dialog).toBeHidden();
  await page.getByRole('button', { name: 'Salvar mapeamento de Clientes' }).click();
  await expect(page.getByText('Mapeamento salvo no banco de dados')).toBeVisible();

  await page.getByRole('button', { name: 'Sincronizar Dados' }).click();
  await expect(page.getByText('Sincronização concluída! 240 registros processados')).toBeVisible();
  await page.goto('/clientes?busca=7017');
  await expect(page.getByText(/São Bento 17/).first()).toBeVisible();
});
