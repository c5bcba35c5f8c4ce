/*
 * Walks through the leadership module in the role of a leader and of an administrator. The leader
 * goes from an exception to the salesperson behind it and back, and writes an appointment that is
 * left unfinished. The administrator has no place in the sales structure, so the module is empty
 * for him until he views it as somebody else. Names are mostly read from the screen and compared
 * later, which leaves the tests independent of who comes first in a list.
 */
import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('a leader finds what is wrong and opens the salesperson behind it', async ({ page }) => {
  await signIn(page, 'lider@exemplo.com.br');
  await page.goto('/lideranca');
  await page.getByRole('link', { name: 'Ver Radar' }).click();
  // On the first days of a month nobody has sold cheaply yet, but somebody has always been forgotten.
  await page.getByRole('button', { name: 'Sem Visita' }).click();
  // The locator is evaluated anew at each use, so after the way back it looks for such an
  // exception on the restored page.
  const exception = page.getByRole('article').filter({ hasText: 'dias sem visita' }).first();
  const salesperson = exception.getByRole('link').first();
  const name = (await salesperson.innerText()).trim();
  await salesperson.click();
  await expect(page.getByRole('heading', { name })).toBeVisible();
  await expect(page.getByText('Vendas do Mês')).toBeVisible();

  // The way back leads to the same exceptions.
  await page.goBack();
  // The pressed state shows that the chosen filter came back too, and not just the page.
  await expect(page.getByRole('button', { name: 'Sem Visita', pressed: true })).toBeVisible();
  await expect(exception).toBeVisible();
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
  // The count belongs to the chosen leader. Once the view is left it must fall to 0, the
  // administrator's own team.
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
  // Each request to this table is answered with an error, so the day can never be read.
  await page.route('**/rest/v1/agenda_supervisor**', (route) => route.fulfill({ status: 500, json: {} }));
  await page.goto('/lideranca/agenda/2030-01-02');
  await expect(page.getByText('Não foi possível carregar')).toBeVisible({ timeout: 30_000 });
  // Stands after the error message on purpose: while the page is still loading, the missing text
  // would prove nothing.
  await expect(page.getByText('0 compromissos')).toBeHidden();

  const open = page.getByRole('button', { name: 'Novo', exact: true });
  const dialog = page.getByRole('dialog', { name: 'Novo Compromisso' });
  await open.click();
  await dialog.getByRole('button', { name: /^Tipo de Compromisso/ }).click();
  await page.getByRole('option', { name: 'Visita a Cliente' }).click();
  // The next step takes the first option on the page, which could belong to the list of types
  // while that is still closing.
  await expect(page.getByRole('option', { name: 'Visita a Cliente' })).toBeHidden();
  await dialog.getByRole('button', { name: /^Cliente/ }).click();
  const customer = page.getByRole('option').first();
  const name = await customer.innerText();
  await customer.click();
  await dialog.getByRole('button', { name: 'Cancelar' }).click();
  // Cancelling and opening again must bring the same customer back, whose name was noted before
  // the choice.
  await open.click();
  await expect(dialog.getByRole('button', { name: /^Cliente/ })).toContainText(name);
});
