/*
 * Leads one suggested action through its playbook, places an order from its card and checks that
 * the action then counts as converted. The card is followed by its title from start to finish.
 */
import { expect } from '@playwright/test';
import { addProduct, showTab } from './orderForm';
import { signIn } from './signIn';
import { test } from './test';

test('an action leads through its playbook to an order, which concludes it', async ({ page }) => {
  test.setTimeout(90_000);
  await signIn(page, 'vendedor@exemplo.com.br');
  await page.goto('/acoes');
  const action = page.getByRole('listitem').filter({ hasText: 'Abrir Venda Guiada' }).first();
  // The title is read before anything is clicked, because `action` is found by its button and
  // could mean another item once that button changes.
  const title = (await action.locator('strong').first().textContent())!;
  const card = page
    .getByRole('listitem')
    .filter({ has: page.getByText(title, { exact: true }) })
    .first();
  await card.getByRole('button', { name: 'Abrir Venda Guiada' }).click();
  // Twice, as impatient thumbs do: it is one run.
  await card.getByRole('button', { name: 'Iniciar Playbook' }).dblclick();
  await card.getByRole('button', { name: 'Avançar Etapa' }).click();
  await expect(card.locator('[aria-current="step"]')).toContainText(/\S/);
  await card.getByRole('button', { name: /^Objeções Esperadas/ }).click();
  await card.getByRole('checkbox').first().click();
  await expect(card.getByText('1 mencionada')).toBeVisible();

  // The order is opened from the card and no customer is chosen; the test goes straight to the
  // items.
  await card.getByRole('button', { name: 'Pedido' }).click();
  await showTab(page, 'Itens');
  await addProduct(page, '1060', '60');
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(page.getByText('Pedido criado com sucesso!')).toBeVisible();

  // `card` is looked up again on the reloaded list, which now shows converted actions, and must
  // name the order and its value.
  await page.goto('/acoes?situacao=convertidas');
  await expect(card.getByText(/^Pedido .* · R\$/)).toBeVisible();
});
