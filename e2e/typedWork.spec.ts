import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('a route plan that is being edited outlives what is read behind it, and is not left unasked', async ({
  page,
  context,
}) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/roteirizacao');
  await page.getByRole('row', { name: /Roteiro João Pereira/ }).click();
  const name = page.getByLabel('Nome do Roteiro');
  await name.fill('Semana nova');

  await page.getByRole('button', { name: 'Salvar Base' }).click();
  await expect(page.getByText('Ponto de partida salvo com sucesso!')).toBeVisible();
  await expect(name).toHaveValue('Semana nova');
  const reread = page.waitForResponse(/\/rest\/v1\/roteiros\b/);
  await context.setOffline(true);
  await expect(page.locator('html.offline')).toHaveCount(1);
  await context.setOffline(false);
  await reread;
  await expect(name).toHaveValue('Semana nova');

  await page.getByRole('button', { name: 'Abrir menu' }).click();
  await page.getByRole('link', { name: 'Clientes', exact: true }).click();
  await page.getByRole('button', { name: 'Continuar editando' }).click();
  await expect(name).toHaveValue('Semana nova');
});

test('settings that were typed are kept until they are thrown away on purpose', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/admin?section=flexibilidade');
  const field = page.getByRole('main').getByRole('textbox').first();
  await expect(field).toBeVisible();
  await field.fill('12');
  const question = page.getByRole('dialog', { name: 'Descartar alterações?' });
  const other = page.getByRole('link', { name: 'Regras de Venda' });

  await other.click();
  await question.getByRole('button', { name: 'Continuar editando' }).click();
  await expect(field).toHaveValue('12');
  await page.goBack();
  await expect(question).toBeVisible();
  await page.goBack();
  await expect(field).toHaveValue('12');
  await other.click();
  await question.getByRole('button', { name: 'Descartar' }).click();
  await expect(page).toHaveURL(/section=regras-venda/);
});

test('the pages of another leader begin without what was chosen for the last one', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/lideranca/visitas?vendedor=00000000-0000-4000-8000-000000000000');
  await page.getByRole('button', { name: 'Visualizar como' }).first().click();
  await page.getByRole('option', { name: /Carlos/ }).click();
  await expect(page.getByText(/^Visualizando/).first()).toBeVisible();
  await expect(page).toHaveURL(/\/lideranca\/visitas$/);
});

test('a comment that was typed and not sent is there again when its ticket is', async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/crm/tickets');
  const ticket = page.getByText('Nota fiscal com endereço errado');
  const comment = page.getByLabel('Comentário', { exact: true });
  await ticket.click();
  await comment.fill('Pedir carta de correção');
  await page.keyboard.press('Escape');
  await expect(comment).toHaveCount(0);
  await ticket.click();
  await expect(comment).toHaveValue('Pedir carta de correção');
  await page.getByRole('button', { name: 'Enviar' }).click();
  await expect(page.getByRole('list', { name: 'Comentários' })).toContainText('Pedir carta de correção');
  await expect(comment).toHaveValue('');
});
