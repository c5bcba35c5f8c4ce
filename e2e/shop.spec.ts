/*
 * Takes one shop from its creation to its first delivered order, as a single chain in which each
 * stage needs the one before it. The owner sets the shop up, puts a product on sale, reprices it
 * by a rule and creates a coupon. Then placeShopOrder buys as a customer in a separate browser
 * context, while the owner's page stays signed in and finally marks that order as delivered.
 */
import { expect } from '@playwright/test';
import { placeShopOrder } from './shopOrder';
import { fillSignIn } from './signIn';
import { test } from './test';

test('a customer opens his shop, prices its goods, and delivers the first order', async ({ page }) => {
  await page.goto('/auth');
  await fillSignIn(page, 'loja@exemplo.com.br');
  await page.getByRole('link', { name: 'Minha Vitrine' }).click();

  await page.getByLabel('Nome da Loja').fill('Açaí & Cia');
  await expect(page.getByLabel('URL Personalizada')).toHaveValue('acai-cia');
  await page.getByRole('button', { name: 'Próximo' }).click();
  await page.getByLabel('Margem de Lucro Padrão').fill('25');
  // A margin of 25 is added on top of the base price: 10.00 × 1.25 = 12.50.
  await expect(page.getByText('Preço de venda: R$ 12.50')).toBeVisible();
  await page.getByRole('button', { name: 'Próximo' }).click();
  // The double click checks that a second press during creation does not keep the shop from
  // opening.
  await page.getByRole('button', { name: 'Criar Vitrine' }).dblclick();
  await expect(page.getByText('Online')).toBeVisible();

  const tabs = page.getByRole('navigation', { name: 'Vitrine' });
  await tabs.getByRole('link', { name: 'Produtos' }).click();
  // Kept as a function because the search is typed again after the visit to the markup tab.
  const find = () => page.getByRole('searchbox').fill('guarana frutalle 2l');
  await find();
  await page.getByRole('button', { name: /^Adicionar Refrigerante Guaraná/ }).click();
  await expect(page.getByText('1 ativos')).toBeVisible();
  const price = page.getByLabel('Preço');
  // The default margin at work: 7.50 × 1.25 = 9.375, rounded to 9,38.
  await expect(price).toHaveValue('9,38');

  await tabs.getByRole('link', { name: 'Markup' }).click();
  await page.getByRole('button', { name: 'Criar primeira regra' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Nome da regra').fill('Tudo em dobro');
  await dialog.getByLabel('Markup (%)').fill('100');
  await dialog.getByRole('button', { name: 'Criar regra' }).click();
  await expect(dialog).toBeHidden();
  const apply = page.getByRole('button', { name: 'Aplicar agora' });
  await apply.click();
  await expect(page.getByText('1 produto(s) atualizado(s)')).toBeVisible();
  // Applying the same rule again must count 0 products, because the price is worked out from the
  // base and not from the last result, which would double it each time.
  await apply.click();
  await expect(page.getByText('0 produto(s) atualizado(s)')).toBeVisible();
  await tabs.getByRole('link', { name: 'Produtos' }).click();
  await find();
  // The 100% rule replaces the 25% margin and does not stack on it: 7.50 × 2 = 15,00, not 18,76.
  await expect(price).toHaveValue('15,00');

  await tabs.getByRole('link', { name: 'Promoções' }).click();
  await page.getByRole('button', { name: 'Criar cupom' }).click();
  await dialog.getByLabel('Código do cupom').fill('abre10');
  await dialog.getByLabel('Valor do desconto').fill('10');
  await dialog.getByRole('button', { name: 'Criar' }).click();
  await expect(page.getByText('ABRE10', { exact: true })).toBeVisible();
  // It began at a moment, of which the form shows the day alone: that is no colleague's change.
  await page.getByRole('button', { name: 'Editar ABRE10' }).click();
  await dialog.getByLabel('Data início').fill('05/01/2020');
  await page.keyboard.press('Tab');
  await dialog.getByRole('button', { name: 'Salvar' }).click();
  await expect(page.getByText('Cupom atualizado!')).toBeVisible();

  await tabs.getByRole('link', { name: 'Pedidos B2C' }).click();
  await expect(page.getByText('Nenhum pedido recebido ainda')).toBeVisible();
  await tabs.getByRole('link', { name: 'Produtos' }).click();
  await placeShopOrder(page, '/loja/acai-cia', {
    name: 'Dona Lourdes',
    cpf: '11144477735',
    phone: '(19) 99620-1178',
    email: 'lourdes@exemplo.com.br',
  });
  await tabs.getByRole('link', { name: 'Pedidos B2C' }).click();
  await page.getByRole('button', { name: /^Dona Lourdes/ }).click();
  await page.getByLabel('Status').click();
  await page.getByRole('option', { name: 'Entregue' }).click();
  await expect(page.getByRole('button', { name: /^Dona Lourdes.*Entregue/ })).toBeVisible();
});
