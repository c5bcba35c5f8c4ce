/*
 * Plays the customer's side of a purchase for the tests. placeShopOrder opens a separate browser
 * context, adds a product and hands the page to registerShopper, which goes from the cart through
 * registration to the order form; it then sends the order. A test that fills its own cart can call
 * registerShopper alone, provided the cart link is on the page.
 */
import { expect, type Page } from '@playwright/test';

export type Shopper = { name: string; cpf: string; phone: string; email: string };

/** From the cart to the order form, as somebody who has never bought here. */
export async function registerShopper(page: Page, { name, cpf, phone, email }: Shopper) {
  await page.getByRole('link', { name: 'Carrinho' }).click();
  await page.getByRole('link', { name: 'Finalizar pedido' }).click();
  await page.getByRole('button', { name: 'Cadastre-se' }).click();
  await page.getByLabel('Nome completo').fill(name);
  await page.getByLabel('CPF').fill(cpf);
  await page.getByLabel('Telefone / WhatsApp').fill(phone);
  await page.getByLabel('E-mail').fill(email);
  await page.getByLabel('Senha *', { exact: true }).fill('segredo');
  await page.getByLabel('Confirmar senha').fill('segredo');
  await page.getByRole('button', { name: 'Cadastrar' }).click();
  await expect(page.getByRole('heading', { name: 'Finalizar Pedido' })).toBeVisible();
}

/** On a device of his own: the first thing that the shop has on sale. */
export async function placeShopOrder(owner: Page, shop: string, shopper: Shopper) {
  // A new context shares no cookies or storage with the owner's, so the shopper starts signed out.
  const context = await owner.context().browser()!.newContext();
  const page = await context.newPage();
  // The path takes its origin from the owner's current address, so the owner must already have a
  // page of the app open.
  await page.goto(new URL(shop, owner.url()).href);
  await page
    .getByRole('button', { name: /^Adicionar / })
    .first()
    .click();
  await registerShopper(page, shopper);
  await page.getByRole('button', { name: 'Enviar pedido' }).click();
  await expect(page.getByRole('heading', { name: 'Pedido recebido!' })).toBeVisible();
  await context.close();
}
