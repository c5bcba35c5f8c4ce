import { expect } from '@playwright/test';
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
  await page.getByRole('link', { name: 'Finalizar pedido' }).click();

  await page.getByRole('button', { name: 'Cadastre-se' }).click();
  await page.getByLabel('Nome completo').fill('Ana Lima');
  await page.getByLabel('CPF').fill('52998224725');
  await page.getByLabel('Telefone / WhatsApp').fill('(19) 99811-2040');
  await page.getByLabel('E-mail').fill('ana@exemplo.com.br');
  await page.getByLabel('Senha *', { exact: true }).fill('segredo');
  await page.getByLabel('Confirmar senha').fill('segredo');
  await page.getByRole('button', { name: 'Cadastrar' }).click();

  await page.getByLabel('Cupom de desconto').fill('bemvindo10');
  await page.getByRole('button', { name: 'Aplicar' }).click();
  await expect(page.getByText('10% OFF')).toBeVisible();

  const send = page.getByRole('button', { name: 'Enviar pedido' });
  await page.route(/vitrine-orders/, async (route) => {
    const body = route.request().postDataJSON();
    await route.continue({ postData: { ...body, pedido: { ...body.pedido, total: 1 } } });
  });
  await send.click();
  await expect(page.getByText('Os valores mudaram')).toBeVisible();
  await page.unroute(/vitrine-orders/);

  await send.dblclick();
  await expect(page.getByRole('heading', { name: 'Pedido recebido!' })).toBeVisible();
  await page.getByRole('link', { name: 'Meus Pedidos' }).click();
  await expect(page.getByText('Pendente')).toHaveCount(1);
});
