import { expect, type Locator, type Page } from '@playwright/test';

/** Each walk has a customer of its own, so that none finds another's orders. */
export async function openOrderFor(page: Page, customerCode: string) {
  // Not only today's: an order written at midnight is yesterday's a moment later.
  await page.goto('/pedidos?periodo=tudo');
  await page.getByRole('button', { name: 'Novo Pedido' }).first().click();
  await choose(page, 'Cliente', customerCode);
  await choose(page, 'Filial', '1');
  await showTab(page, 'Itens');
}

export async function choose(page: Page, field: string, text: string) {
  await page.getByRole('combobox', { name: field }).click();
  await page.getByRole('combobox', { name: `Buscar em ${field}` }).fill(text);
  await page.getByRole('option').first().click();
}

export const showTab = (page: Page, tab: string) =>
  page.getByRole('button', { name: new RegExp(`^${tab}`) }).click();

export async function typeOnKeypad(page: Page, digits: string) {
  const keypad = page.getByRole('dialog').last();
  for (const digit of digits) await keypad.getByRole('button', { name: digit, exact: true }).click();
  await keypad.getByRole('button', { name: 'Confirmar' }).click();
}

/** As the customer speaks: the code or a few letters, then how many. The search is open, and is again afterwards. */
export async function nameProduct(page: Page, search: string, quantity: string) {
  const field = page.getByRole('textbox', { name: 'Pesquisar produto' });
  await field.fill(search);
  await field.press('Enter');
  await typeOnKeypad(page, quantity);
  await expect(field).toBeFocused();
}

/** Back to the line just written, which is open. */
export const adjustWrittenLine = (page: Page) => page.getByRole('button', { name: /^Ajustar/ }).click();

/** One product by itself. Gives the open line. */
export async function addProduct(page: Page, search: string, quantity: string): Promise<Locator> {
  await page.getByRole('button', { name: /^Pesquisar produto/ }).click();
  await nameProduct(page, search, quantity);
  await adjustWrittenLine(page);
  const line = page.getByRole('group').filter({ hasText: search });
  await expect(line.getByRole('button', { name: `Qtd ${quantity}` })).toBeVisible();
  return line;
}

export const total = (page: Page) =>
  page.getByLabel('Totais do pedido').getByText('Total do Pedido').locator('..');
