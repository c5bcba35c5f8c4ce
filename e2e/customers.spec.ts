/*
 * Follows customers through three situations: registered without a connection and sent later,
 * moved to another salesperson while that one's page is open, and searched for positions in a
 * batch that outlives its dialog. The tests share only `customerCards`, and each signs in for
 * itself. The first two compare what one side does with what reaches the other, the server in one
 * case and a second browser context in the other.
 */
import { expect, type Page } from '@playwright/test';
import { waitForCatalog } from './ready';
import { signIn } from './signIn';
import { test } from './test';

const customerCards = (page: Page) => page.getByRole('list', { name: 'Clientes' }).getByRole('article');

test('a customer met without signal is registered at the door, and is the office’s once signal returns', async ({
  page,
  context,
}) => {
  // The time makes the name unique, so that the search below can expect exactly one card even
  // after earlier runs.
  const name = `Mercearia da Estrada ${Date.now()}`;
  await signIn(page, 'vendedor@exemplo.com.br');
  await page.goto('/clientes');
  // This has to come before the connection is cut, since the search for "padaria" is then answered
  // offline.
  await waitForCatalog(page);

  await context.setOffline(true);
  await expect(page.getByText('Offline').first()).toBeAttached();
  await page.getByRole('searchbox', { name: 'Buscar clientes' }).fill('padaria');
  await expect(customerCards(page).first()).toContainText('Padaria');

  await page.getByRole('button', { name: 'Novo Cliente' }).click();
  // The form proposes a code by itself, even offline; the test fills in only the name.
  await expect(page.getByLabel('Código')).toHaveValue(/^CLI\d+$/);
  await page.getByLabel('Razão Social').fill(name);
  await page.getByRole('button', { name: 'Cadastrar' }).click();
  await expect(page.getByText('Cliente salvo localmente')).toBeVisible();
  await page.getByRole('searchbox', { name: 'Buscar clientes' }).fill(name);
  await expect(customerCards(page)).toHaveCount(1);

  // Listening starts before the connection returns, because the sending then begins without a
  // click. The request looked for is the one that links the customer to a salesperson.
  const sent = page.waitForResponse(
    (answer) => answer.url().includes('/rest/v1/clientes_vendedores') && answer.request().method() === 'POST',
    { timeout: 45_000 },
  );
  await context.setOffline(false);
  expect((await sent).ok()).toBe(true);
  await expect(customerCards(page)).toContainText([name]);
});

test('a customer moved by the office appears on the salesperson’s phone at once', async ({
  page,
  browser,
}) => {
  const phone = await (await browser.newContext()).newPage();
  await signIn(phone, 'vendedor@exemplo.com.br');
  // The wait is set up before the page opens, for the socket may connect while it loads. The phone
  // is not reloaded later, so the new total has to arrive by itself.
  const isListening = phone.waitForEvent('websocket');
  await phone.goto('/clientes');
  await isListening;
  const total = phone.getByText(/clientes na sua carteira/);
  // A total of 0 would be a wrong starting point, so the count is read only once it shows
  // something else.
  await expect(total).not.toHaveText(/^0 /);
  // `parseInt` stops at the first character that is no digit: "312 clientes na sua carteira" gives
  // 312. The dot between thousands has to go first, or "1.204" would give 1.
  const before = Number.parseInt((await total.innerText()).replace('.', ''), 10);

  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/clientes');
  await page.getByRole('button', { name: 'Realocação em massa' }).click();
  await page.getByRole('button', { name: /^Vendedor de Origem/ }).click();
  await page.getByRole('option', { name: /Rafael Souza/ }).click();
  await page.getByRole('button', { name: /^Vendedor de Destino/ }).click();
  // The first list may still be closing.
  const targets = page.getByRole('listbox', { name: 'Vendedor de Destino' });
  await targets.getByRole('option', { name: /João Pereira/ }).click();
  // "All" are those in sight, not the whole portfolio.
  const first = page.getByRole('list', { name: 'Clientes do vendedor' }).getByRole('listitem').first();
  // Takes the digits that stand before " •", so "2157 • São Paulo" gives "2157". Searching for
  // that code leaves one customer in sight, which is why the button below speaks of 1.
  const [code = ''] = (await first.innerText()).match(/\d+(?= •)/) ?? [];
  await page.getByPlaceholder('Buscar cliente...').fill(code);
  await page.getByRole('button', { name: 'Selecionar todos' }).click();
  await page.getByRole('button', { name: 'Realocar 1 cliente(s)' }).click();
  await expect(page.getByText('Realocação concluída')).toBeVisible();
  await expect(total).toHaveText(`${before + 1} clientes na sua carteira`);
  await phone.context().close();
});

test('a search for missing positions goes on while its dialog is closed, and can still be stopped', async ({
  page,
}) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/clientes');
  // No answer comes as long as the test looks.
  await page.route('**/functions/v1/geocode', () => {});
  const open = page.getByRole('button', { name: 'Geocodificar em Lote' });
  await open.click();
  await page.getByRole('button', { name: 'Iniciar' }).click();
  await expect(page.getByText('Processando...')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  // The reopened dialog has to offer "Cancelar", which shows that the search outlived the closing;
  // "Iniciar" comes back once it is stopped.
  await open.click();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancelar' }).click();
  await expect(page.getByRole('button', { name: 'Iniciar' })).toBeVisible();
});
