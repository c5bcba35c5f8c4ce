/*
 * Takes a salesperson through a day's visits on a phone-sized screen, mostly without a network,
 * and checks the automatic route. The helpers find visit cards by what they show, so a card is
 * looked up anew at each use and follows its changing state. In the long test one visit is
 * justified online; a sale, a missed visit and a postponed one follow offline. A reload without
 * signal and then the reconnection have to show the same results.
 */
import { expect, type Locator, type Page } from '@playwright/test';
import { addProduct, choose, showTab } from './orderForm';
import { waitUntilReadyForTheRoad } from './ready';
import { signIn } from './signIn';
import { test } from './test';

test.use({
  permissions: ['geolocation'],
  geolocation: { latitude: -22.9056, longitude: -47.0608 },
  viewport: { width: 390, height: 844 },
});

const visits = (page: Page) => page.getByRole('list', { name: 'Visitas' }).getByRole('article');

/** The names of customers who are still to be visited. */
async function planned(page: Page): Promise<string[]> {
  const open = visits(page).filter({ has: page.getByRole('button', { name: 'Justificar' }) });
  // evaluateAll does not wait and would return an empty list from a page still loading, so the
  // first open card is awaited.
  await expect(open.first()).toBeVisible();
  return open.evaluateAll((cards) => cards.map((card) => card.getAttribute('aria-label') ?? ''));
}

async function justify(page: Page, visit: Locator, kind: string, reason: string) {
  await visit.getByRole('button', { name: 'Justificar' }).click();
  // Only a device that moves tells a fresh position.
  await page.context().setGeolocation({ latitude: -22.9056, longitude: -47.06 + Math.random() / 1000 });
  await expect(page.getByText('Localização capturada')).toBeVisible();
  await page.getByText(kind).click();
  await page.getByRole('button', { name: /^Motivo/ }).click();
  await page.getByRole('option', { name: reason }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Salvar' }).click();
  // The reason is looked for after a click on the card's heading, which opens its details.
  await visit.getByRole('heading').getByRole('button').click();
  await expect(visit).toContainText(`Motivo: ${reason}`);
}

async function sell(page: Page) {
  // Whoever has overdue bills may only pay at once, and every day brings other customers.
  await choose(page, 'Condição de Pagamento', 'vista');
  await showTab(page, 'Itens');
  await addProduct(page, '1263', '48');
  // Names match by substring unless exact, so 'Salvar' alone would also find 'Salvar e Enviar' and
  // fail as ambiguous.
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await page.getByRole('button', { name: 'Salvar e Enviar' }).click();
}

test('a day goes on without a network from its second visit on, and arrives whole', async ({
  page,
  context,
}) => {
  test.setTimeout(150_000);
  await signIn(page, 'luciana@exemplo.com.br');
  await waitUntilReadyForTheRoad(page);
  await page.goto('/roteiro');
  // Needs at least four open visits in the day's plan, one for each fate below.
  const [first, sold, missed, moved] = await planned(page);
  const visit = (name: string | undefined) => visits(page).filter({ hasText: name! }).first();
  await justify(page, visit(first), 'Visitei mas não vendi', 'Estoque do cliente cheio');
  await expect(page.getByText('Visita atualizada com sucesso!')).toBeVisible();

  await context.setOffline(true);
  await visit(sold).getByRole('button', { name: 'Pedido' }).click();
  await showTab(page, 'Capa');
  await sell(page);
  await expect(visit(sold)).toContainText('Realizada');
  // Another customer calls meanwhile: this one is still to be visited.
  await visit(missed).getByRole('button', { name: 'Pedido' }).click();
  await showTab(page, 'Capa');
  // The order starts from the missed visit's card but goes to the first customer. Had it counted
  // for the card it came from, the button 'Justificar' needed below would be gone.
  await choose(page, 'Cliente', first!);
  await sell(page);
  await justify(page, visit(missed), 'Não visitei o cliente', 'Cliente fechado');

  await page.getByRole('button', { name: `Ações da visita a ${moved}` }).click();
  await page.getByRole('menuitem', { name: 'Editar' }).click();
  const tomorrow = new Date(Date.now() + 24 * 60 * 60_000).toLocaleDateString('pt-BR');
  const dialog = page.getByRole('dialog', { name: 'Editar Visita' });
  await dialog.getByLabel('Data').fill(tomorrow);
  await dialog.getByLabel('Horário').fill('10:15');
  await dialog.getByRole('button', { name: 'Salvar' }).click();
  await expect(dialog).toBeHidden();
  await expect(visit(moved)).toHaveCount(0);

  // Still offline, so the states checked next must come from what the device has stored.
  await page.reload();
  await expect(visit(sold)).toContainText('Aguardando envio');
  await expect(visit(missed)).toContainText('Não Realizada');
  await expect(visit(moved)).toHaveCount(0);

  await context.setOffline(false);
  // Nothing may be left waiting before the results are read, or they could still be the device's
  // own pending copies.
  await expect(page.getByText('Aguardando envio')).toHaveCount(0, { timeout: 60_000 });
  await expect(visit(sold)).toContainText('Realizada');
  await visit(missed).getByRole('heading').getByRole('button').click();
  await expect(visit(missed)).toContainText('Cliente fechado');
  await page.getByLabel('Dia', { exact: true }).fill(tomorrow);
  await page.keyboard.press('Enter');
  await expect(visit(moved)).toContainText('10:15');
});

test('the app fills today, and shows the way on a map', async ({ page }) => {
  await signIn(page, 'fernanda@exemplo.com.br');
  await page.goto('/roteiro');
  await planned(page);
  const before = await visits(page).count();
  await page.getByRole('button', { name: 'Auto' }).click();
  const outcome = page.getByText(/rota otimizada a partir da sua localização/);
  // A notice that begins '3 visita(s) criada' yields '3'; one that tells only of a reordered route
  // does not match and counts as 0. With 5 visits before, 8 or 5 are then expected.
  const created = /^(\d+) visita\(s\) (criada|programada)/.exec(await outcome.innerText())?.[1] ?? 0;
  // The notice may come before the new visits do.
  await expect(visits(page)).toHaveCount(before + Number(created));
  await page.getByRole('button', { name: 'Auto' }).press('Enter');
  await expect(page.getByText(/^\d+ visita\(s\) reordenada\(s\)/)).toBeVisible();
  // A second run may change the order but must not add visits.
  await expect(visits(page)).toHaveCount(before + Number(created));

  await page.getByRole('button', { name: 'Ver rota no mapa' }).press('Enter');
  await expect(page.getByText(/de viagem$/)).toBeVisible();
  await expect(page.getByRole('application', { name: 'Mapa da Rota' }).locator('canvas')).toBeVisible();
});
