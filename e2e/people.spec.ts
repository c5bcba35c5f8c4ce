/*
 * Checks what one person's action changes for another: an approval ends a newcomer's wait, a
 * simulation shows an administrator somebody else's app, a move lowers a leader's figures, and a
 * notification reaches an open page. Where two people have to be signed in at once, `open` gives
 * the second one a browser context next to the `page` fixture. The named people, the company and
 * the team must exist in the data beforehand. The tests also write to that data, and the one about
 * the team puts it back as part of what it checks.
 */
import { type Browser, expect, type Page, type WebSocketRoute } from '@playwright/test';
import { PASSWORD, signIn } from './signIn';
import { test } from './test';

/** Another person on a device of their own. */
async function open(browser: Browser, email: string): Promise<Page> {
  // A context has its own cookies and storage, so signing in here leaves the session of the `page`
  // fixture alone. Whoever calls this also owns the context, and closes it through
  // `page.context()` where that matters before the test ends.
  const context = await browser.newContext();
  const page = await context.newPage();
  await signIn(page, email);
  return page;
}

test('a salesperson signs up, waits, is let in by the administrator, and is told so', async ({
  page,
  browser,
}) => {
  // The timestamp keeps the name unique across runs, so `Aprovar ${nome}` further down finds this
  // person and not one who was left waiting by an earlier run.
  const nome = `Vera ${Date.now()}`;
  await page.goto('/auth');
  await page.getByRole('button', { name: 'Vendedor' }).click();
  await page.getByLabel('Nome Completo').fill(nome);
  await page.getByLabel('Código da Empresa').fill('serra-azul');
  await page.getByLabel('Email').fill(`vera-${Date.now()}@exemplo.com.br`);
  // Labels match by part of their text, so without `exact` 'Senha' would find 'Confirmar Senha',
  // too, and Playwright refuses to fill when two fields match.
  await page.getByLabel('Senha', { exact: true }).fill(PASSWORD);
  await page.getByLabel('Confirmar Senha', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Criar Conta Vendedor' }).click();
  await expect(page.getByRole('heading', { name: 'Aguardando Aprovação' })).toBeVisible();

  const admin = await open(browser, 'admin@exemplo.com.br');
  await admin.goto('/admin?section=vendedores');
  await admin.getByRole('link', { name: /aguardando aprovação/ }).click();
  await admin.getByRole('button', { name: `Aprovar ${nome}` }).click();
  await expect(admin.getByText('foi notificado por email')).toBeVisible();
  await expect(admin.getByRole('button', { name: `Aprovar ${nome}` })).toBeHidden();

  // Nothing here reloads or steers the waiting page: it has to notice the approval by itself, and
  // the longer timeout leaves it room for that.
  await expect(page).toHaveURL('/', { timeout: 15_000 });
  await expect(page.getByRole('heading', { name: `Olá, ${nome}!` })).toBeVisible();
});

test('an administrator sees the app as a salesperson does, and finds the way back', async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.getByRole('button', { name: 'Simular usuário' }).click();
  await page.getByPlaceholder('Buscar usuário...').fill('fernanda');
  await page.getByRole('option', { name: /Fernanda Lima/ }).click();
  await expect(page.getByRole('heading', { name: 'Olá, Fernanda Lima!' })).toBeVisible();

  // After a reload nothing is left in the page's memory, so the banner proves that the simulation
  // is kept somewhere that outlasts it.
  await page.reload();
  await expect(page.getByText('Simulando: Fernanda Lima')).toBeVisible();
  await page.getByRole('button', { name: /^Menu de/ }).click();
  await expect(page.getByRole('link', { name: 'Configurações' })).toBeVisible();
  await expect(page.getByRole('link', { name: 'Administração' })).toBeHidden();
  await page.keyboard.press('Escape');

  // Searching inside the banner picks the 'Sair' that ends the simulation, rather than another
  // control of that name. The greeting then has to show the administrator's own name again.
  const banner = page.getByRole('status').filter({ hasText: 'Simulando' });
  await banner.getByRole('button', { name: 'Sair' }).click();
  await expect(page.getByRole('heading', { name: 'Olá, Marina Duarte!' })).toBeVisible();
});

test('who is moved out of a team from the keyboard no longer counts in the figures of its leader', async ({
  page,
  browser,
}) => {
  // Signs the leader in anew for each reading, so the figure is loaded afresh and doesn't come
  // from a page that was open before the move. A tile that reads 'Clientes Ativos 42' gives 42.
  const customersOfTheTeam = async () => {
    const leader = await open(browser, 'lider@exemplo.com.br');
    const tile = leader.getByText(/Clientes Ativos\s*\d+/).first();
    await expect(tile).toBeVisible();
    const figure = Number((await tile.innerText()).match(/\d+/)?.[0]);
    await leader.context().close();
    return figure;
  };
  const before = await customersOfTheTeam();

  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/admin?section=estrutura-comercial');
  const grip = page.getByRole('button', { name: 'Mover Luciana Prado' });
  const zone = page.getByText('Soltar aqui para mover ao primeiro nível');
  // Space picks the entry up. The zone has to be in sight before the arrow keys are sent, as this
  // shows that the drag has begun.
  await grip.press('Space');
  await expect(zone).toBeVisible();
  // How many steps lie between the entry and the zone depends on the list, so each round presses
  // the arrow once and gives the zone 300 ms to mark itself. `toPass` repeats this until it does,
  // and only then is the entry dropped with Space.
  await expect(async () => {
    await page.keyboard.press('ArrowUp');
    await expect(zone).toHaveAttribute('data-over', { timeout: 300 });
  }).toPass();
  await page.keyboard.press('Space');
  await expect(page.getByText('O vendedor foi movido para o primeiro nível.')).toBeVisible();
  expect(await customersOfTheTeam()).toBeLessThan(before);

  // Back by the menu, as somebody would who doesn't drag.
  await page.getByRole('button', { name: 'Ações de Luciana Prado' }).click();
  await page.getByRole('menuitem', { name: 'Vincular a superior' }).click();
  await page.getByRole('button', { name: /^Superior/ }).click();
  await page.getByRole('option', { name: /Carlos Menezes/ }).click();
  await page.getByRole('button', { name: 'Vincular', exact: true }).click();
  await expect(page.getByText('Vínculo criado')).toBeVisible();
  // Equality with the first reading proves that the link counts again, and that the team is left
  // as it was found.
  expect(await customersOfTheTeam()).toBe(before);
});

test('a notification arrives while the app is open, and can be marked as read', async ({ page, browser }) => {
  const seller = await open(browser, 'rafael@exemplo.com.br');
  let live: WebSocketRoute | undefined;
  let isAsleep = false;
  // Only sockets opened after this call are routed, hence the reload that follows. The handler
  // runs for each new connection, so `live` holds the latest one, and `isAsleep` decides whether
  // it is passed on to the server or closed at once.
  await seller.routeWebSocket(/realtime/, (socket) => {
    live = socket;
    if (isAsleep) void socket.close();
    else socket.connectToServer();
  });
  await seller.reload();
  // The name is bare when nothing is unread and goes on after a colon otherwise, so one locator
  // holds in both states.
  const bell = seller.getByRole('button', { name: /^Notificações(:|$)/ });
  await expect(bell).toBeVisible();
  const userId = await seller.evaluate(() => localStorage.getItem('app:lastUserId'));

  // The wait starts before signing in, because a request that had already gone out would be
  // missed. Its headers carry the administrator's key and token, with which `notify` writes to the
  // same server directly.
  const call = page.waitForRequest((request) => /\/rest\/v1\/.*tenant/.test(request.url()));
  await signIn(page, 'admin@exemplo.com.br');
  const { apikey, authorization } = (await call).headers();
  const address = `${new URL((await call).url()).origin}/rest/v1/notificacoes`;
  const notify = async (titulo: string) => {
    const written = await page.request.post(address, {
      headers: { apikey: apikey!, authorization: authorization! },
      data: { usuario_id: userId, titulo, mensagem: 'Veja o roteiro de amanhã', tipo: 'info' },
    });
    expect(written.ok()).toBe(true);
  };
  const titulo = `Rota alterada ${Date.now()}`;
  await notify(titulo);

  await expect(bell).toHaveAccessibleName(/não lida/);
  await bell.click();
  await expect(seller.getByRole('button', { name: titulo })).toContainText('não lida');
  await seller.getByRole('button', { name: 'Marcar todas como lidas' }).click();
  await expect(bell).toHaveAccessibleName('Notificações');

  // A phone that slept for a moment: nobody tells it what it missed.
  isAsleep = true;
  // The flag is set before the socket closes; otherwise the app could reconnect at once and hear
  // of the second notification live. The flag falls only after that one is written, so the app has
  // to fetch what it missed once a later attempt to connect succeeds, and 20 seconds leave time
  // for that.
  await live?.close();
  await notify(`${titulo} outra vez`);
  isAsleep = false;
  await expect(bell).toHaveAccessibleName(/não lida/, { timeout: 20_000 });
});
