import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('a leader finds what is wrong and opens the salesperson behind it', async ({ page }) => {
  await signIn(page, 'lider@exemplo.com.br');
  await page.goto('/lideranca');
  await page.getByRole('link', { name: 'Ver Radar' }).click();
  await page.getByRole('button', { name: 'Preço Baixo' }).click();
  const exception = page.getByRole('article').filter({ hasText: 'abaixo da tabela' });
  await expect(exception).toHaveCount(1);
  await exception.getByRole('link', { name: 'Rafael Souza' }).click();
  await expect(page.getByRole('heading', { name: 'Rafael Souza' })).toBeVisible();
  await expect(page.getByText('Vendas do Mês')).toBeVisible();

  // The way back leads to the same exceptions.
  await page.goBack();
  await expect(exception).toHaveCount(1);
});

test('an administrator looks at the module as one of the leaders, until he leaves it', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/lideranca');
  await expect(page.getByText('Usuário não encontrado na estrutura comercial')).toBeVisible();

  await page.getByRole('button', { name: 'Visualizar como' }).first().click();
  await page.getByRole('textbox', { name: 'Buscar líder' }).fill('menezes');
  await page.getByRole('option', { name: /Carlos Menezes/ }).click();
  await expect(page.getByText('Olá, Carlos!')).toBeVisible();
  await page.getByRole('navigation').getByRole('link', { name: 'Minha Equipe' }).click();
  await expect(page.getByText('4 vendedores vinculados')).toBeVisible();
  await expect(page.getByRole('link', { name: /João Pereira/ })).toContainText('R$');

  await page.getByRole('button', { name: 'Sair', exact: true }).click();
  await page.getByRole('option', { name: 'Voltar à minha visão' }).click();
  await expect(page.getByText('0 vendedores vinculados')).toBeVisible();
});

test('an appointment that was left half written keeps its customer, and an unread day is no empty one', async ({
  page,
}) => {
  await signIn(page, 'lider@exemplo.com.br');
  await page.route('**/rest/v1/agenda_supervisor**', (route) => route.fulfill({ status: 500, json: {} }));
  await page.goto('/lideranca/agenda/2030-01-02');
  await expect(page.getByText('Não foi possível carregar')).toBeVisible({ timeout: 30_000 });
  await expect(page.getByText('0 compromissos')).toBeHidden();

  const open = page.getByRole('button', { name: 'Novo', exact: true });
  const dialog = page.getByRole('dialog', { name: 'Novo Compromisso' });
  await open.click();
  await dialog.getByRole('button', { name: /^Tipo de Compromisso/ }).click();
  await page.getByRole('option', { name: 'Visita a Cliente' }).click();
  await expect(page.getByRole('option', { name: 'Visita a Cliente' })).toBeHidden();
  await dialog.getByRole('button', { name: /^Cliente/ }).click();
  const customer = page.getByRole('option').first();
  const name = await customer.innerText();
  await customer.click();
  await dialog.getByRole('button', { name: 'Cancelar' }).click();
  await open.click();
  await expect(dialog.getByRole('button', { name: /^Cliente/ })).toContainText(name);
});
