/*
 * Plays both ends of a WhatsApp talk in the app's inbox. The seller works in the signed-in page,
 * while the customer writes from a telephone page served by the gateway whose address stands in
 * the app's settings. Messages are followed in both directions, and the line is cut once to see
 * that a failed message is neither lost nor doubled. A second test opens a lead from a talk and
 * expects the unsent draft to survive.
 */
import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('a customer writes, and the seller answers with a quick reply and closes', async ({ page, browser }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/crm/settings?aba=whatsapp');
  // The address is read before leaving the settings, because the customer's page is opened under
  // it.
  const gateway = await page.getByLabel('URL da API').inputValue();
  await page.getByRole('link', { name: 'Inbox' }).click();

  // A page made by the browser gets a context of its own, so the customer shares neither cookies
  // nor storage with the seller.
  const customer = await browser.newPage();
  await customer.goto(`${gateway}/telefone/serra-azul?numero=551998877-6655&nome=Rute%20da%20Quitanda`);
  const write = async (text: string) => {
    await customer.getByLabel('Mensagem', { exact: true }).fill(text);
    await customer.getByRole('button', { name: 'Enviar' }).click();
  };
  await write('Bom dia, vocês entregam hoje?');

  await page.getByRole('button', { name: /^Rute da Quitanda/ }).click();
  const talk = page.getByRole('region', { name: 'Mensagens' });
  await expect(talk.getByText('vocês entregam hoje?')).toBeVisible();
  // This one arrives while the talk is already open, so it must appear there without a reload.
  await write('É para a loja nova');
  await expect(talk.getByText('É para a loja nova')).toBeVisible();

  await page.getByRole('button', { name: 'Respostas rápidas' }).click();
  await page.getByRole('button', { name: /^Prazo de entrega/ }).click();
  const message = page.getByRole('textbox', { name: 'Mensagem' });
  await expect(message).toHaveValue(/dois dias úteis/);
  await message.press('Enter');
  // Exactly one on either side: the seller's own view must not show the reply a second time when
  // it comes back from the gateway.
  await expect(customer.getByText(/dois dias úteis/)).toHaveCount(1);
  await expect(message).toHaveValue('');
  await expect(talk.getByText(/dois dias úteis/)).toHaveCount(1);

  // With the line down the words stay where they were typed.
  await customer.getByLabel('Linha da empresa').selectOption('desconectado');
  // The line must be seen to be down before the seller writes, or the message might still get
  // through.
  await expect(customer.getByLabel('Linha da empresa')).toHaveValue('desconectado');
  await message.fill('Até logo!');
  await message.press('Enter');
  await expect(page.getByText('WhatsApp desconectado!')).toBeVisible();
  await expect(message).toHaveValue('Até logo!');
  await customer.getByLabel('Linha da empresa').selectOption('conectado');
  // The text is still in the field, so Enter alone sends it again. The count of one below shows
  // that the failed attempt did not reach the customer as well.
  await message.press('Enter');
  await expect(customer.getByText('Até logo!')).toHaveCount(1);

  await page.getByRole('button', { name: 'Encerrar' }).click();
  await expect(page.getByText('Status atualizado!')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Encerrar' })).toHaveCount(0);
});

test('a customer’s lead opens over his talk, and leaves it as it was', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/crm/inbox');
  await page.getByRole('button', { name: /^Caio Fonseca/ }).click();
  const message = page.getByRole('textbox', { name: 'Mensagem' });
  // The draft is never sent; it is there to show whether opening and cancelling the lead clears
  // the field.
  await message.fill('Bom dia, Caio');
  await page.getByRole('button', { name: /^NOVO/ }).click();
  await expect(page.getByRole('heading', { name: /Score do Lead/ })).toBeVisible();
  await page.getByRole('button', { name: 'Cancelar' }).click();
  await expect(message).toHaveValue('Bom dia, Caio');
});
