/*
 * Keeps an administrator's desk and a salesperson's page open side by side, and checks that both
 * follow a change without being reloaded. The goal is deleted and created anew, so that the page
 * passes from having none to a known amount. One sale must then raise the report's total and the
 * goal's progress by the same number of cents. `amountAfter` supplies these figures, and both
 * starting values have to be read before the order is placed.
 */
import { expect, type Page } from '@playwright/test';
import { addProduct, openOrderFor } from './orderForm';
import { signIn } from './signIn';
import { test } from './test';

/** "R$ 1.234,56" after a name on the screen, in cents. */
async function amountAfter(page: Page, name: string): Promise<number> {
  // `name` goes into the pattern as it is, so it must not hold characters that are special there.
  // The expectation waits until an amount stands after the name; only then is the text read and
  // matched for good.
  const pattern = new RegExp(`${name}\\s*R\\$\\s*([\\d.]+,\\d\\d)`);
  await expect(page.locator('main')).toHaveText(pattern);
  // Dropping all but the digits turns '1.234,56' into 123456. Whole cents keep the sum at the end
  // of the test exact.
  return Number((await page.locator('main').innerText()).match(pattern)![1]!.replace(/\D/g, ''));
}

test('a goal that the administrator sets moves with each sale, and so does the report', async ({
  page,
  browser,
  baseURL,
}) => {
  test.setTimeout(120_000);
  // `browser.newPage` brings a context of its own, so the administrator and the salesperson stay
  // signed in at the same time.
  const desk = await browser.newPage({ baseURL, viewport: { width: 1440, height: 900 } });
  await signIn(desk, 'admin@exemplo.com.br');
  await desk.goto('/admin?section=metas');
  await desk.getByRole('button', { name: 'Excluir meta de Rafael Souza' }).click();
  // `exact` is needed because the names of the buttons in the list, such as 'Excluir meta de
  // Rafael Souza', contain the same word.
  await desk.getByRole('button', { name: 'Excluir', exact: true }).click();
  await expect(desk.getByText('Meta excluída com sucesso')).toBeVisible();

  await signIn(page, 'rafael@exemplo.com.br');
  await page.goto('/metas');
  await expect(page.getByText('Nenhuma meta de faturamento definida para este mês.')).toBeVisible();

  await desk.getByRole('button', { name: 'Nova Meta' }).click();
  await desk
    .getByRole('dialog')
    .getByRole('button', { name: /^Vendedor/ })
    .click();
  await desk.getByRole('option', { name: /Rafael/ }).click();
  await desk.getByLabel('Valor da Meta (R$)').fill('987654,00');
  await desk.getByRole('button', { name: 'Salvar' }).click();
  await expect(desk.getByText('Meta criada com sucesso')).toBeVisible();
  // The open page follows by itself, as the report does below.
  await expect(page.getByText(/R\$\s987\.654,00/)).toBeVisible();
  const soldBefore = await amountAfter(page, 'Meta de Faturamento');

  // The month that was chosen for one list of goals holds for the next one, too.
  await desk.getByRole('button', { name: /^Ano/ }).click();
  await desk.getByRole('option', { name: '2025' }).click();
  await desk.getByRole('link', { name: 'Metas por Produto' }).click();
  await expect(desk.getByText(/^Metas de Produtos - .*2025$/)).toBeVisible();

  await desk.goto('/relatorios');
  const reportedBefore = await amountAfter(desk, 'Total Vendas');

  await openOrderFor(page, '2155');
  await addProduct(page, '1060', '90');
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(page.getByText('Pedido criado com sucesso!')).toBeVisible();

  // The desk stays on the report while the order is placed elsewhere, so the poll passes only if
  // the report brings itself up to date.
  await expect.poll(() => amountAfter(desk, 'Total Vendas')).toBeGreaterThan(reportedBefore);
  // The sale is measured on the report rather than taken from the order. If the total goes from
  // 100000 to 112500 cents, the sale is 12500, and the goal has to rise by just that. No other
  // order may come in between, as it would be counted, too.
  const sale = (await amountAfter(desk, 'Total Vendas')) - reportedBefore;
  await page.goto('/metas');
  await expect.poll(() => amountAfter(page, 'Meta de Faturamento')).toBe(soldBefore + sale);
});
