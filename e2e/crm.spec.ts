/*
 * Walks the sales pipeline of the CRM. The first walk takes a contact through a deal, a customer
 * and a visit until the deal is won; the second moves a card between columns by keyboard, once
 * refused by the server and once stored. dialog and column narrow the search to one part of the
 * page, and pick chooses from a searchable list. The second walk holds back the server's answer to
 * see the board before and after a refusal.
 */
import { expect, type Page } from '@playwright/test';
import { formatDate, todayKey } from '../src/shared/dates';
import { signIn } from './signIn';
import { test } from './test';

const dialog = (page: Page, name: string) => page.getByRole('dialog', { name });
const column = (page: Page, name: string) => page.getByRole('region', { name, exact: true });

/**
 * Waits for the first option before typing, as keys pressed earlier could go astray while the list
 * is still opening. The typed name narrows the list, and the first match is taken.
 */
async function pick(page: Page, field: RegExp, name: string) {
  await page.getByRole('button', { name: field }).click();
  await page.getByRole('option').first().waitFor();
  await page.keyboard.type(name);
  await page.getByRole('option', { name }).first().click();
}

test('a lead becomes a contact, a deal with a visit on the route, and a won deal', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'vendedor@exemplo.com.br');

  await page.goto('/crm/contacts');
  await page.getByRole('button', { name: 'Novo Contato' }).click();
  const person = dialog(page, 'Novo Contato');
  await person.getByLabel('Nome').fill('Rosa Interessada');
  await person.getByLabel('Telefone').fill('(19) 98888-7766');
  await person.getByRole('button', { name: 'Criar' }).click();
  await expect(page.getByText('Contato criado com sucesso!')).toBeVisible();

  await page.getByRole('link', { name: 'Pipeline' }).click();
  await page.getByRole('button', { name: 'Nova Oportunidade' }).click();
  await page.getByLabel('Título').fill('Vitrine de inverno');
  await pick(page, /^Contato CRM /, 'Rosa Interessada');
  await page.getByRole('button', { name: 'Criar', exact: true }).click();
  // The name must match in full, or another button that merely contains the title could be found
  // as well.
  const card = column(page, 'Novo contato').getByRole('button', { name: 'Vitrine de inverno', exact: true });
  await card.click();

  const sheet = dialog(page, 'Vitrine de inverno');
  await sheet.getByRole('button', { name: 'Editar' }).click();
  // The deal began with a contact of the CRM alone. The customer linked here is the one whose name
  // the route must show at the end.
  await page.getByText('Cliente Força de Vendas').click();
  await pick(page, /^Cliente Pesquisar/, 'Padaria Lopes');
  await page.getByRole('button', { name: 'Salvar', exact: true }).click();
  await expect(page.getByText('Oportunidade atualizada!')).toBeVisible();

  await sheet.getByRole('button', { name: 'Visita' }).click();
  const visit = dialog(page, 'Agendar Visita na Rota');
  await expect(visit.getByText('Cliente mais próximo na rota')).toBeVisible();
  // Today's date, because the route is opened below without choosing a day.
  await visit.getByLabel('Data da visita').fill(formatDate(todayKey()));
  await visit.getByRole('button', { name: 'Agendar Visita' }).click();
  await expect(page.getByText('Visita agendada com sucesso!')).toBeVisible();

  await sheet.getByRole('button', { name: 'Ganho' }).click();
  await expect(page.getByText('Status atualizado!')).toBeVisible();
  // The locator is bound to the first column, so this says that the won deal has left it.
  await expect(card).toHaveCount(0);
  await page.goto('/roteiro');
  await expect(page.getByText('Padaria Lopes').first()).toBeVisible();
});

test('a deal moves by keyboard, and goes back when the move is refused', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'lider@exemplo.com.br');
  await page.goto('/crm/pipeline');
  const from = column(page, 'Negociação');
  const to = column(page, 'Fechamento');
  const grip = from.getByRole('button', { name: /^Mover/ }).first();
  // The name is kept because grip is looked up anew at each use and would mean another card once
  // this one has moved.
  const name = (await grip.getAttribute('aria-label'))!;
  // A long column draws only the cards in sight; its head counts them all.
  const head = to.getByRole('heading');
  // Removing what isn't a digit turns "Fechamento12" into 12.
  const before = Number((await head.textContent())!.replace(/\D/g, ''));
  // Space lifts the card, the arrow carries it one column on, and Space drops it. It starts from
  // the first column each time, so it can be called again after a refused move has brought the
  // card back.
  const move = async () => {
    await from.getByRole('button', { name, exact: true }).first().focus();
    for (const [key, told] of [
      ['Space', 'Negociação'],
      ['ArrowRight', 'Fechamento'],
      ['Space', 'Oportunidade em Fechamento.'],
    ] as const) {
      await page.keyboard.press(key);
      // As whoever hears the board: the next key once it has said where the card is.
      await expect(page.getByRole('status').filter({ hasText: told })).toHaveText(told);
    }
  };

  // Compares the path alone, so the query of a request doesn't matter. The same function is handed
  // to unroute later, which finds the handler by it.
  const deals = (url: URL) => url.pathname.endsWith('/crm_opportunities');
  let refuse = () => {};
  // Holds the refusal back until refuse is called. An instant 403 could undo the move before the
  // raised count was seen.
  const isSeen = new Promise<void>((seen) => {
    refuse = seen;
  });
  await page.route(deals, async (route) => {
    if (route.request().method() !== 'PATCH') return route.fallback();
    await isSeen;
    await route.fulfill({ status: 403, json: { message: 'permission denied' } });
  });
  await move();
  await expect(head).toHaveText(`Fechamento${before + 1}`);
  refuse();
  await expect(page.getByText(/^Erro ao mover oportunidade/)).toBeVisible();
  await expect(head).toHaveText(`Fechamento${before}`);

  await page.unroute(deals);
  // Set up before the move, or a quick answer would be missed. It is awaited before the reload,
  // which could otherwise cut the request off.
  const saved = page.waitForResponse((answer) => answer.request().method() === 'PATCH');
  await move();
  await expect(head).toHaveText(`Fechamento${before + 1}`);
  await saved;
  await page.reload();
  await expect(head).toHaveText(`Fechamento${before + 1}`);
});
