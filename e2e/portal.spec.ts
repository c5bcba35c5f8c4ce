/*
 * Plays a shopkeeper who orders in the portal under `/b2b`. The first test fills a cart from an
 * earlier order, adds the product that completes a combo last, and then follows the amount through
 * the order list, the salesperson's view and a repeated purchase. The second lets an order reach
 * the server while the page is told that it failed, and checks that trying again doesn't order
 * twice. `placeOrder` hands on the total as the text shown in the cart, so later comparisons are
 * of text, not of numbers.
 */
import { expect, type Page } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

const CUSTOMER = 'cliente@exemplo.com.br';

const total = (page: Page) => page.getByRole('toolbar', { name: 'Ações da página' }).locator('b');

/**
 * Expects the cart to be open. The total is read before the press, because the page leaves for the
 * order list afterwards. The double click stands for an impatient customer; the test that calls
 * this then counts exactly one order more.
 */
async function placeOrder(page: Page) {
  const value = (await total(page).textContent())!;
  await page.getByRole('button', { name: 'Finalizar Pedido' }).dblclick();
  await expect(page).toHaveURL('/b2b/pedidos');
  return value;
}

test('a shopkeeper completes a combo and orders, his salesperson sees it, and he buys the same again', async ({
  page,
  browser,
  baseURL,
}) => {
  test.setTimeout(120_000);
  await signIn(page, CUSTOMER);
  await expect(page).toHaveURL('/b2b');
  const search = page.getByRole('searchbox');
  // Needs the shop to be open. Waiting for 'Exibindo 1 produto' makes sure that the search has
  // taken effect before the quantity is typed, so that it doesn't go into a card of the unfiltered
  // list.
  const add = async (name: string, units: string) => {
    await search.fill(name);
    const product = page.getByRole('article').filter({ hasText: name });
    await expect(page.getByText('Exibindo 1 produto', { exact: true })).toBeVisible();
    await product.getByRole('textbox').fill(units);
    await product.getByRole('button', { name: /^Adicionar / }).click();
    await expect(product.getByText(`${units} no carrinho`)).toBeVisible();
  };
  // What last week's order tells him to buy.
  await page.getByRole('link', { name: 'Meus Pedidos' }).click();
  const orders = page.getByRole('article').filter({ hasText: 'Pedido #' });
  await expect(orders.first()).toBeVisible();
  // `count()` answers at once without waiting, so it may only run after the first order is in
  // sight.
  const before = await orders.count();
  const lastWeek = page.getByRole('article').filter({ hasText: 'Aprovado' }).first();
  await lastWeek.getByRole('button', { name: 'Ver Detalhes' }).click();
  const items = page.getByRole('list', { name: 'Itens do pedido' }).getByRole('listitem');
  await expect(items).toHaveCount(4);
  const names = await items.locator('div > b').allTextContents();
  await page.keyboard.press('Escape');
  await page.getByRole('link', { name: 'Loja' }).click();
  // Everything from the old order except the soft drinks belongs to the kit. All but its first
  // product are added now, so the combo must not show yet; `kit[0]` completes it later.
  const kit = names.filter((name) => !name.startsWith('Refrigerante'));
  for (const name of kit.slice(1)) await add(name, '2');
  await page.getByRole('link', { name: 'Carrinho' }).click();
  await expect(page.getByText('Resumo do Pedido')).toBeVisible();
  // An element that hasn't been drawn yet counts as hidden, so this check means something only
  // after the summary above has appeared.
  await expect(page.getByText('Kit Café da Manhã')).toBeHidden();
  await page.getByRole('link', { name: 'Loja' }).click();
  await add(kit[0]!, '2');
  await page.getByRole('link', { name: 'Carrinho' }).click();
  await expect(page.getByText('Kit Café da Manhã')).toBeVisible();
  const value = await placeOrder(page);
  await expect(orders).toHaveCount(before + 1);
  const placed = orders.first();
  await expect(placed).toContainText('Pendente');
  await expect(placed).toContainText(value);
  // 'Pedido #123' becomes '123', which is what the salesperson's list is searched for.
  const number = (await placed.getByRole('heading').textContent())!.replace('Pedido #', '');

  const other = await browser.newContext({ baseURL });
  const seller = await other.newPage();
  await signIn(seller, 'vendedor@exemplo.com.br');
  await seller.goto('/pedidos');
  await expect(seller.getByRole('article').filter({ hasText: number })).toContainText(value);
  await other.close();

  await placed.getByRole('button', { name: 'Recomprar' }).click();
  await expect(page.getByText('3 produtos foram adicionados.')).toBeVisible();
  await page.getByRole('link', { name: 'Carrinho' }).click();
  // The cart filled by 'Recomprar' must cost the same as the order did, so `value` is compared
  // once more with the text in the toolbar.
  await expect(total(page)).toHaveText(value);
});

test('an order whose answer is lost is one order, also where its cart has changed since', async ({
  page,
}) => {
  await signIn(page, CUSTOMER);
  await page
    .getByRole('button', { name: /^Adicionar / })
    .first()
    .click();
  await page.getByRole('link', { name: 'Carrinho' }).click();
  const order = page.getByRole('button', { name: 'Finalizar Pedido' });
  const placed: string[] = [];
  // With this request cut as well, the page can't look up there whether its order arrived.
  await page.route('**/rest/v1/portal_pedidos?*', (route) => route.abort());
  await page.route(
    '**/rpc/enviar_pedido_b2b',
    async (route) => {
      // `route.fetch()` really sends the order, so the server answers with a number, which is kept
      // for the comparison below. The abort then makes the page believe that the connection
      // failed. With `times: 1` the second attempt goes through untouched.
      placed.push((await (await route.fetch()).json()).numero);
      await route.abort();
    },
    { times: 1 },
  );
  await order.click();
  await expect(page.getByText('Erro ao criar pedido')).toBeVisible();
  // The raised quantity makes the second attempt differ from the first, so the order can't be
  // recognised by an unchanged cart alone.
  await page.getByRole('button', { name: /^Aumentar/ }).click();
  await order.click();
  await expect(page.getByText(`Seu pedido ${placed[0]} já tinha chegado. Confira`)).toBeVisible();

  // From here on the orders can be read again. The cart held 1, was raised to 2, and 1 of these
  // was in the order that had arrived, so 1 remains after the reload and can be ordered on its
  // own.
  await page.unroute('**/rest/v1/portal_pedidos?*');
  await page.reload();
  // What was added later stays; a page that was told in time says so before it is left.
  await expect(page.getByRole('textbox', { name: /^Quantidade de / })).toHaveValue('1');
  await order.click();
  await expect(page).toHaveURL('/b2b/pedidos');
});
