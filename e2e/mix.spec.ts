/*
 * Covers the product mix from two sides: the salesperson who fills an order from a counted shelf
 * and a proposal, and the leader who looks for gaps in the month's sales. The order is built with
 * the shared order form helpers, and its total is the thread through the test: it must change when
 * proposals are applied, and the sent order must show it. The connection for proposals is cut in
 * between, which must not empty the list.
 */
import { expect } from '@playwright/test';
import { addProduct, openOrderFor, total } from './orderForm';
import { signIn } from './signIn';
import { test } from './test';

test('the shelf is counted, and the order that the system proposes is sent', async ({ page }) => {
  // What is proposed differs from day to day, and may earn a discount that the form then offers.
  await page.addLocatorHandler(page.getByRole('button', { name: 'Não, obrigado' }), (button) =>
    button.click(),
  );
  await signIn(page, 'vendedor@exemplo.com.br');
  await openOrderFor(page, '2061');
  // The returned line is where the stock is registered, so the count of 3 belongs to this product.
  const line = await addProduct(page, '1060', '12');
  await line.getByRole('button', { name: 'Registrar estoque no PDV' }).click();
  const count = page.getByRole('dialog', { name: 'Estoque no PDV' });
  await count.getByRole('button', { name: /^Quantidade em Estoque/ }).click();
  // The quantity is entered on a keypad in a second dialog, which is confirmed before the count
  // itself can be saved.
  const keypad = page.getByRole('dialog', { name: 'Quantidade em Estoque' });
  await keypad.getByRole('button', { name: '3', exact: true }).click();
  await keypad.getByRole('button', { name: 'Confirmar' }).click();
  await count.getByRole('button', { name: 'Salvar' }).click();
  await expect(page.getByText('Estoque PDV registrado')).toBeVisible();
  await expect(page.getByText('PDV: 3')).toBeVisible();

  // Noted before anything is proposed, to compare with the total afterwards.
  const before = await total(page).locator('b').textContent();
  await page.getByRole('button', { name: 'Pedido Inteligente' }).click();
  await page.getByRole('button', { name: 'Pular tour' }).click();
  const proposal = page.getByRole('dialog', { name: /^Pedido Inteligente/ });
  await proposal.getByRole('tab', { name: 'Todos' }).click();
  await expect(proposal.getByText(/última há|Não compra há|prateleira/).first()).toBeVisible();
  // The signal goes while one is taken: what is left to choose from stays.
  await page.route(/generate-smart-order/, (route) => route.abort());
  await proposal.getByRole('button', { name: 'Adicionar', exact: true }).first().click();
  // The read is tried three times more, over seven seconds, before the copy is said to be one.
  await expect(proposal.getByText(/^Cópia salva/)).toBeVisible({ timeout: 30_000 });
  // Takes the same pattern as the route above; otherwise the block would stay and later requests
  // would be aborted too.
  await page.unroute(/generate-smart-order/);
  await proposal.getByRole('button', { name: 'Aplicar tudo' }).click();
  await expect(page.getByText(/sugestões aplicadas ao pedido/)).toBeVisible();
  await expect(total(page)).not.toContainText(before!);
  // Read again after applying, since this amount is the one that the sent order has to show.
  const value = await total(page).locator('b').textContent();
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(page.getByText('Pedido criado com sucesso!')).toBeVisible();
  await expect(page.getByRole('article').filter({ hasText: '2061' }).first()).toContainText(value!);
});

test('the month’s mix leads to the customer who lacks a line', async ({ page }) => {
  await signIn(page, 'lider@exemplo.com.br');
  await page.goto('/analise-mix');
  await expect(page.getByText('% Linhas Premium')).toBeVisible();
  // The year before last stands for a period without sales. Returning to the current year shows
  // that the empty state does not stick.
  await page.getByRole('combobox', { name: 'Ano' }).selectOption(String(new Date().getFullYear() - 2));
  await expect(page.getByText('Sem dados de vendedores')).toBeVisible();
  await page.getByRole('combobox', { name: 'Ano' }).selectOption(String(new Date().getFullYear()));
  await expect(page.getByRole('figure', { name: 'Vendas por linha de produto' })).toContainText('Mercearia');

  await page.getByRole('tab', { name: 'Cobertura de Mix' }).click();
  await page.getByRole('button', { name: /^Baixa\/Zero/ }).click();
  const customers = page.getByRole('list', { name: 'Clientes por Cobertura de Mix' });
  // The first entry is expected to be the customer with the lowest coverage, and the dialog must
  // repeat the same percentage.
  const lowest = customers.getByRole('button').first();
  await expect(lowest).toContainText('33%');
  await lowest.click();
  const mix = page.getByRole('dialog');
  await expect(mix).toContainText('33%');
  await mix.getByText('Por Linha').click();
  await expect(mix.getByLabel('Não atingida').first()).toBeVisible();
});
