/*
 * Follows search text through navigation in one browser page. An admin searches the customers with
 * unaccented words in the other order than the name has them, then does the same with products and
 * leaves the list immediately. Two steps back through the history must restore first the product
 * search with its list view, then the customer search, so the order of the visits matters. The
 * last search runs without a network.
 */
import { expect } from '@playwright/test';
import { waitForCatalog } from './ready';
import { signIn } from './signIn';
import { test } from './test';

test('a search finds without accents and in any order, and the back button brings it back', async ({
  page,
  context,
}) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/clientes');
  const customers = page.getByRole('list', { name: 'Clientes' });
  const search = page.getByRole('searchbox', { name: 'Buscar clientes' });
  await search.fill('moreira emporio');
  await expect(customers.getByRole('listitem').first()).toContainText('Empório');
  await expect(customers.getByRole('listitem').first()).toContainText('Moreira');

  await page.goto('/estoque');
  const products = page.getByRole('list', { name: 'Produtos' });
  await page.getByRole('img', { name: 'Lista' }).click();
  await page.getByRole('searchbox', { name: 'Buscar' }).fill('5kg acucar');
  // At once, before the list has answered.
  await page.getByRole('link', { name: 'Pedidos' }).first().click();
  await expect(page.getByRole('searchbox', { name: 'Buscar pedido' })).toHaveValue('');
  await page.goBack();
  await expect(page.getByRole('searchbox', { name: 'Buscar' })).toHaveValue('5kg acucar');
  await expect(page.getByRole('radio', { name: 'Lista' })).toBeChecked();
  await expect(products.getByRole('listitem').first()).toContainText('Açúcar');

  await page.goBack();
  await expect(search).toHaveValue('moreira emporio');
  await waitForCatalog(page);
  // With the network cut, the same two words swapped must still find the customer from what the
  // device already holds.
  await context.setOffline(true);
  await search.fill('emporio moreira');
  await expect(customers.getByRole('listitem').first()).toContainText('Moreira');
});
