/*
 * Compares the same month's figures on several screens, seen by a salesperson and by his leader.
 * The leader's count of visits is read first, then the salesperson saves an order and justifies a
 * visit without a sale, and at the end the leader's page is opened afresh. `figure` turns the text
 * on a screen into a number, and `settled` does so once the network is quiet.
 */
import { expect, type Page } from '@playwright/test';
import { addProduct, openOrderFor } from './orderForm';
import { signIn } from './signIn';
import { test } from './test';

/** What stands after a name on the screen, as a number. */
async function figure(page: Page, name: string): Promise<number> {
  // Allows an optional "R$" between name and number. "Meta do Mês R$ 1.234,50" yields the text
  // "1.234,50", which becomes 1234.5 once the dots are dropped and the comma is a point.
  const pattern = new RegExp(`${name}\\s*(?:R\\$\\s*)?(\\d[\\d.]*(?:,\\d\\d)?)`);
  // Waits until the figure is there; the read that follows looks only once and relies on the
  // match.
  await expect(page.locator('main')).toHaveText(pattern);
  const [, text] = (await page.locator('main').innerText()).match(pattern)!;
  return Number(text!.replaceAll('.', '').replace(',', '.'));
}

/** For a moment a page shows what it read last. */
async function settled(page: Page, name: string): Promise<number> {
  await page.waitForLoadState('networkidle');
  return figure(page, name);
}

test('a salesperson, his reports and his leader read the same month, and a visit without a sale was made', async ({
  page,
  browser,
  baseURL,
}) => {
  test.setTimeout(240_000);
  /** On a device that has read nothing yet. */
  const openLeader = async () => {
    // `browser.newPage` opens a context of its own, with empty storage and no session. Whoever
    // calls this must close the page.
    const leader = await browser.newPage({ baseURL, viewport: { width: 1440, height: 900 } });
    await signIn(leader, 'lider@exemplo.com.br');
    await leader.goto('/lideranca/equipe');
    await leader.getByRole('link', { name: /João Pereira/ }).click();
    return leader;
  };
  const before = await openLeader();
  const visited = await figure(before, 'Realizadas');
  await before.close();

  await signIn(page, 'vendedor@exemplo.com.br');
  await openOrderFor(page, '2157');
  await addProduct(page, '1060', '48');
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(page.getByText('Pedido criado com sucesso!')).toBeVisible();

  await page.goto('/roteiro');
  // Only a visit that still offers "Justificar" can be given a reason, so others are passed over.
  const visit = page
    .getByRole('list', { name: 'Visitas' })
    .getByRole('article')
    .filter({ has: page.getByRole('button', { name: 'Justificar' }) })
    .first();
  await visit.getByRole('button', { name: 'Justificar' }).click();
  await page.getByText('Visitei mas não vendi').click();
  await page.getByRole('button', { name: /^Motivo/ }).click();
  await page.getByRole('option', { name: 'Preço não competitivo' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Salvar' }).click();
  await expect(page.getByText('Visita atualizada com sucesso!')).toBeVisible();

  await page.goto('/');
  const sold = await settled(page, 'Meta do Mês');
  await page.goto('/relatorios');
  // Asked repeatedly, because the page may first show an older total than the one that includes
  // the new order.
  await expect.poll(() => figure(page, 'Total Vendas'), { timeout: 20_000 }).toBe(sold);
  await page.goto('/');
  const customers = await settled(page, 'Clientes Ativos');
  await page.goto('/metas');
  const towardsGoal = await settled(page, 'Meta de Faturamento');

  const leader = await openLeader();
  expect(await figure(leader, 'Vendas do Mês')).toBe(towardsGoal);
  expect(await figure(leader, 'Clientes Ativos')).toBe(customers);
  // Exactly one more than before: the visit without a sale counts as made, and nothing else done
  // here may raise the number.
  expect(await figure(leader, 'Realizadas')).toBe(visited + 1);
  await leader.close();
});
