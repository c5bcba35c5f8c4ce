/*
 * Follows the FLEX balance from a single discount to the closing of a month. The first test gives
 * a discount in an order and finds it in the statement. The second sends money from the leader to
 * a colleague, closes the month as administrator, checks both exported files and then adjusts the
 * leader's balance. Its steps build on one another, and it changes users by closing one page and
 * opening another.
 */
import { readFile } from 'node:fs/promises';
import { expect } from '@playwright/test';
import { addProduct, openOrderFor, typeOnKeypad } from './orderForm';
import { signIn } from './signIn';
import { test } from './test';

test.describe.configure({ timeout: 120_000 });

test('a price cut is in the statement', async ({ page }) => {
  await signIn(page, 'vendedor@exemplo.com.br');
  await openOrderFor(page, '2113');
  const line = await addProduct(page, '1066', '12');
  await line.getByRole('button', { name: /^Desc %/ }).click();
  await typeOnKeypad(page, '6');
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(page.getByText('Pedido criado com sucesso!')).toBeVisible();
  const card = page.getByRole('article').filter({ hasText: '2113' }).first();
  // The number is read from the saved order's card, and the statement is then searched for it.
  // Exactly one entry may come up, so the discount must be booked once.
  const [number] = (await card.textContent())!.match(/PED-\d+/)!;

  await page.goto('/flex?aba=extrato');
  await page.getByRole('searchbox', { name: 'Buscar' }).fill(number);
  await expect(page.getByText('1 transação encontrada')).toBeVisible();
  await expect(page.getByText(`Desconto concedido abaixo da margem (Pedido ${number})`)).toBeVisible();
});

test('a transfer reaches its receiver, and the month is closed and printed', async ({ browser }) => {
  let page = await browser.newPage();
  await signIn(page, 'lider@exemplo.com.br');
  await page.goto('/flex/transferencias');
  await page.getByRole('button', { name: /^Transferir para/ }).click();
  await page.getByRole('option', { name: /^Fernanda Lima/ }).click();
  // An amount far above the balance has to show the maximum and block the button; only then is a
  // valid one entered.
  await page.getByLabel('Valor', { exact: true }).fill('1000000');
  await expect(page.getByText(/^Valor máximo: /)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Transferir', exact: true })).toBeDisabled();
  await page.getByLabel('Valor', { exact: true }).fill('12,34');
  await page.getByRole('button', { name: 'Transferir', exact: true }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Confirmar' }).click();
  await expect(page.getByText('Transferência realizada com sucesso!')).toBeVisible();
  await expect(page.getByText('-R$ 12,34').first()).toBeVisible();

  // Left open, it would go on filling its device.
  await page.close();
  page = await browser.newPage();
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/flex?aba=extrato');
  // Carlos is the sender, signed in above as the leader. The same transfer that took 12,34 from
  // him must stand as a credit in the statement.
  await page.getByRole('searchbox', { name: 'Buscar' }).fill('Carlos');
  await expect(page.getByText('+R$ 12,34').first()).toBeVisible();
  await page.getByRole('tab', { name: 'Fechamento' }).click();
  await page.getByRole('button', { name: 'Fechar Mês' }).click();
  await page.getByLabel('Observações (opcional)').fill('Conferido com a diretoria');
  await page.getByRole('button', { name: 'Confirmar Fechamento' }).click();
  await expect(page.getByText('Fechado', { exact: true })).toBeVisible();
  await expect(page.getByText('Conferido com a diretoria')).toBeVisible();

  // The wait for the download is set up together with the click, so that a quick file is not
  // missed.
  const [pdf] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Exportar PDF' }).click(),
  ]);
  expect(pdf.suggestedFilename()).toMatch(/^fechamento-flex-usuarios-\d{4}-\d\d\.pdf$/);
  const [csv] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Exportar CSV' }).click(),
  ]);
  const [head, ...rows] = (await readFile(await csv.path(), 'utf8')).split('\n');
  // The file begins with a byte order mark, which reading as UTF-8 leaves in place, so it belongs
  // to the expected heading.
  expect(head).toBe(
    '\uFEFFVendedor;Código;Saldo Inicial;Créditos;Transf. Entrada;Transf. Saída;Ajustes;Saldo Final',
  );
  // One row for each of eight people. A line break at the end of the file would add an empty
  // ninth.
  expect(rows).toHaveLength(8);
  for (const row of rows) {
    // Name and code are dropped and six numbers remain. They need a decimal point, for `Number`
    // makes NaN of "12,34" and the sum would fail.
    const [opening, credits, came, went, adjusted, closing] = row.split(';').slice(2).map(Number);
    // Opening 100, credits 20 and 12.34 sent must close at 107.66. The comparison allows for
    // rounding in floating point, and `row` is shown if it fails.
    expect(opening! + credits! + came! - went! + adjusted!, row).toBeCloseTo(closing!);
  }

  // What comes after the closing counts in the next month, for who has it, too.
  await page.getByRole('tab', { name: 'Ranking' }).click();
  await page.getByRole('button', { name: 'Ajustar saldo' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('button', { name: /^Vendedor/ }).click();
  await page.getByRole('option', { name: /^Carlos Menezes/ }).click();
  await expect(dialog.getByText(/^Saldo atual: /)).toBeVisible();
  await dialog.getByLabel('Valor', { exact: true }).fill('41,50');
  await dialog.getByLabel('Motivo').fill('Verba extra');
  // The dialog announces the balance after the adjustment, and the text behind "ajuste: " is kept
  // as it stands. It is read before confirming, while the dialog is certainly open.
  const after = (await dialog.getByText(/^Saldo atual: /).textContent())!.split('ajuste: ')[1]!;
  await dialog.getByRole('button', { name: 'Confirmar Ajuste' }).click();
  await expect(page.getByText('Ajuste FLEX realizado')).toBeVisible();
  await page.close();
  page = await browser.newPage();
  await signIn(page, 'lider@exemplo.com.br');
  await page.goto('/flex/transferencias');
  // The leader must see exactly the balance that the administrator was promised, although the
  // month is already closed.
  await expect(page.getByText(after, { exact: true }).first()).toBeVisible();
});
