/*
 * Exercises the public shop as a visitor without a login. The first test fills a cart, registers
 * through registerShopper, applies a coupon and then tampers with the order request twice: once by
 * changing its total and once by losing its answer. The closing count of orders shows that neither
 * the refused attempt nor the double clicks left an extra one. The second test checks that
 * category, list view and search text survive both a visit to the cart and a reload.
 */
import { expect } from '@playwright/test';
import { registerShopper } from './shopOrder';
import { test } from './test';

test('a visitor buys from a campaign with a coupon and follows the order; a forged price is refused', async ({
  page,
}) => {
  await page.goto('/loja/emporio-da-praca');
  const promotions = page.locator('section', { has: page.getByRole('heading', { name: 'Promoções' }) });
  await promotions
    .getByRole('button', { name: /^Adicionar Sabão/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'Adicionar Café da Manhã em Família' }).click();
  await page.getByRole('link', { name: 'Carrinho' }).click();
  await expect(page.getByText('Descontos de campanha')).toBeVisible();
  await registerShopper(page, {
    name: 'Bia Moura',
    cpf: '52998224725',
    phone: '(19) 99700-1010',
    email: 'bia@exemplo.com.br',
  });

  await page.getByRole('button', { name: 'Meus dados' }).click();
  const data = page.locator('form', { has: page.getByRole('heading', { name: 'Editar dados' }) });
  await data.getByLabel('Endereço de entrega').fill('Rua Ipê Amarelo, 12');
  await data.getByRole('button', { name: 'Salvar alterações' }).click();
  await expect(data).toBeHidden();
  // Waiting for the edit form to go first leaves the order form's own address field to be matched,
  // which must have taken over the new value.
  await expect(page.getByLabel('Endereço de entrega')).toHaveValue('Rua Ipê Amarelo, 12');

  await page.getByLabel('Cupom de desconto').fill('bemvindo10');
  await page.getByRole('button', { name: 'Aplicar' }).click();
  await expect(page.getByText('10% OFF')).toBeVisible();

  const send = page.getByRole('button', { name: 'Enviar pedido' });
  // Only the total is overwritten, with 1; the rest of the body goes on as the page built it. The
  // server must therefore compare the total with its own reckoning to refuse the order.
  await page.route(/vitrine-orders/, async (route) => {
    const body = route.request().postDataJSON();
    await route.continue({ postData: { ...body, pedido: { ...body.pedido, total: 1 } } });
  });
  await send.click();
  await expect(page.getByText('Os valores mudaram')).toBeVisible();
  await page.unroute(/vitrine-orders/);

  // The order arrives, its answer does not, and the shopper adds something before he tries again.
  await page.route(/vitrine-orders/, async (route) => {
    // The fetch lets the server take the order in full, and the abort then shows the page a
    // network failure. Aborting alone would test an order that never arrived.
    await route.fetch();
    await route.abort();
  });
  await send.dblclick();
  await expect(page.getByText('Erro ao enviar pedido')).toBeVisible();
  await page.getByRole('link', { name: 'Loja' }).first().click();
  await page.getByRole('button', { name: /^Adicionar Bolo/ }).click();
  await page.unroute(/vitrine-orders/);
  await page.getByRole('link', { name: 'Carrinho' }).click();
  await expect(page.getByText('Seu último pedido já tinha chegado')).toBeVisible();
  // What was already ordered has left the cart, so just the cake added afterwards remains to be
  // bought.
  await expect(page.getByText('Subtotal (1 item)')).toBeVisible();

  await page.getByRole('link', { name: 'Finalizar pedido' }).click();
  await send.dblclick();
  await expect(page.getByRole('heading', { name: 'Pedido recebido!' })).toBeVisible();
  await page.getByRole('link', { name: 'Meus Pedidos' }).click();
  // Two orders are expected: the one whose answer was lost and the one for the cake. A third would
  // mean that the forged attempt was stored or that a double click sent an order twice.
  await expect(page.getByText('Pendente')).toHaveCount(2);
});

test('a shopper finds his category and search again after the cart and a reload', async ({ page }) => {
  await page.goto('/loja/emporio-da-praca');
  const category = page.getByRole('button', { name: 'Mercearia', exact: true });
  const search = page.getByPlaceholder('Buscar produtos por nome...');
  await category.click();
  await page.getByRole('button', { name: 'Lista', exact: true }).click();
  await search.fill('a');
  // Run after going back and again after a reload, since a state held in memory could pass the
  // first check and fail the second.
  const isAsLeft = async () => {
    await expect(category).toHaveAttribute('aria-pressed', 'true');
    await expect(page.getByRole('button', { name: 'Lista', exact: true })).toHaveAttribute(
      'aria-pressed',
      'true',
    );
    await expect(search).toHaveValue('a');
  };
  await page.getByRole('link', { name: 'Carrinho' }).click();
  await page.goBack();
  await isAsLeft();
  await page.reload();
  await isAsLeft();
});
