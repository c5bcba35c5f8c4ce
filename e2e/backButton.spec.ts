/*
 * Goes back through the browser's history, as the phone's button does, and checks that each step
 * takes away just the topmost layer. The tests stack layers of different kinds, such as a dialog,
 * a question, a search or an open dashboard, and end by checking the address. A layer that left a
 * history entry behind would show there as a step that leads nowhere.
 */
import { expect } from '@playwright/test';
import { addProduct, openOrderFor } from './orderForm';
import { signIn } from './signIn';
import { test } from './test';

test('the phone’s back button closes what lies over a page, and only then leaves the page', async ({
  page,
}) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await page.getByRole('link', { name: 'Clientes' }).click();
  const dialog = page.getByRole('dialog');
  const register = page.getByRole('button', { name: 'Novo Cliente' });

  await register.click();
  await dialog.getByLabel('Nome Fantasia').fill('Mercado');
  await page.goBack();
  const question = page.getByRole('dialog', { name: 'Descartar alterações?' });
  await expect(question).toBeVisible();
  // Going back on the question counts as staying: it closes and the form keeps what was typed. The
  // next step back has to ask again, since the input is still unsaved.
  await page.goBack();
  await expect(question).toBeHidden();
  await expect(dialog.getByLabel('Nome Fantasia')).toHaveValue('Mercado');
  await page.goBack();
  await question.getByRole('button', { name: 'Descartar' }).click();
  await expect(dialog).toHaveCount(0);
  await expect(page).toHaveURL('/clientes');

  // Closed by its own button, a dialog costs no further step back.
  await register.click();
  await dialog.getByRole('button', { name: 'Cancelar' }).click();
  await expect(dialog).toHaveCount(0);
  // One step must lead home; an entry left over from the cancelled dialog would keep the page on
  // the customers.
  await page.goBack();
  await expect(page).toHaveURL('/');
});

test('the phone’s back button leaves the product search before the order, and the order before the page', async ({
  page,
}) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await openOrderFor(page, '2109');
  await addProduct(page, '1060', '2');
  await page.getByRole('button', { name: /^Pesquisar produto/ }).click();
  // The search lies over the order, so this step closes the search alone. The next one meets an
  // order that already has a line, and therefore a question.
  await page.goBack();
  await expect(page.getByRole('textbox', { name: 'Pesquisar produto' })).toHaveCount(0);
  await page.goBack();
  await page.getByRole('button', { name: 'Sair e descartar' }).click();
  await expect(page.getByRole('heading', { name: 'Novo Pedido' })).toHaveCount(0);
  await expect(page).toHaveURL(/\/pedidos\b/);

  // However often the form was opened and closed, one step leaves the page.
  for (let times = 0; times < 2; times += 1) {
    await page.getByRole('button', { name: 'Novo Pedido' }).first().click();
    await page.getByRole('button', { name: 'Fechar' }).click();
    await expect(page.getByRole('heading', { name: 'Novo Pedido' })).toHaveCount(0);
  }
  // After two rounds of opening and closing, a single step still has to leave the page, so
  // leftovers can't add up.
  await page.goBack();
  await expect(page).toHaveURL('/');
});

test('the phone’s back button leads from a dashboard to the list of them', async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/bi');
  await page.getByRole('button', { name: /^Vendas da distribuidora/ }).click();
  await page.getByRole('button', { name: 'Parâmetro' }).click();
  // The dialog goes first and the dashboard second; both steps end within the same page, at the
  // list.
  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Meus Dashboards' })).toBeVisible();
  await expect(page).toHaveURL('/bi');
});
