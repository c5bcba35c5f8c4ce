/*
 * Follows people through sign-in, refusal, registration, approval, a lost session and rights that
 * fail to load. The tests use the sign-in form itself or the signIn helper, with accounts that
 * must already exist. Where an answer has to be made up, page.route is set before the step that
 * sends the request. The registration test also speaks to the backend directly, with the key and
 * address overheard from the page's own traffic, because the approval has to come from somebody
 * other than the person at the page.
 */
import { expect } from '@playwright/test';
import { ENTRY, fillSignIn, PASSWORD, signIn } from './signIn';
import { test } from './test';

test('a wrong password is told, the right one leads to the page that was asked for', async ({ page }) => {
  await page.goto('/configuracoes');
  // The wrong password is the third argument; the second attempt leaves it to the helper's
  // default. Failing first also shows that the address asked for outlives a refusal.
  await fillSignIn(page, 'vendedor@exemplo.com.br', 'errada123');
  await expect(page.getByText('Email ou senha incorretos')).toBeVisible();
  await fillSignIn(page, 'vendedor@exemplo.com.br');
  await expect(page).toHaveURL('/configuracoes');

  await page.goto('/admin');
  await expect(page.getByRole('heading', { name: 'Acesso Negado' })).toBeVisible();
  // His home page does not send him there.
  await page.route(/rupture_alerts.*critico/, (route) => route.fulfill({ json: [{ id: 'alerta' }] }));
  await page.goto('/');
  await expect(page.getByText('Alertas de Ruptura Crítica')).toBeVisible();
  // A count of zero is also true of a page that has drawn nothing yet, so the alert has to be
  // visible before the links are counted.
  await expect(page.locator('a[href^="/admin"]')).toHaveCount(0);
});

test("Android is offered the package only where the site has one, and else the browser's shortcut", async ({
  browser,
  baseURL,
}) => {
  // With service workers blocked, the request for the package can't be answered by one, and
  // page.route sees it. The context is opened by hand and therefore closed by hand at the end.
  const context = await browser.newContext({ baseURL, serviceWorkers: 'block' });
  const page = await context.newPage();
  await signIn(page, 'vendedor@exemplo.com.br');
  // The second answer has status 200, the default of fulfill, but is a web page, as sites give
  // that answer unknown addresses with their start page. Success alone must not count as a
  // package: the content type decides.
  for (const [answer, button, step] of [
    [{ status: 404 }, 'Instalar aplicativo', 'Adicionar à tela inicial'],
    [{ contentType: 'text/html' }, 'Instalar aplicativo', 'Adicionar à tela inicial'],
    [{ contentType: 'application/octet-stream' }, 'Instalar app (Android)', 'apps desta fonte'],
  ] as const) {
    // The route added last is asked first, so each round's answer covers those of the rounds
    // before without removing them.
    await page.route('**/downloads/korvalo-latest.apk', (route) => route.fulfill(answer));
    await page.goto('/');
    // The wait starts before the click, or a quick answer would be missed. The button is looked
    // for after the answer, which decides its label.
    const asked = page.waitForResponse('**/downloads/korvalo-latest.apk');
    await page.getByRole('button', { name: 'Abrir menu' }).click();
    await asked;
    await page.getByRole('button', { name: button }).click();
    await expect(page.getByText(step)).toBeVisible();
  }
  await context.close();
});

test('a new salesperson joins by company code, waits, and gets in once approved', async ({ page }) => {
  // The time makes the address new in each run; a fixed one would already be registered the second
  // time.
  const email = `novo-${Date.now()}@exemplo.com.br`;
  // Listening starts before the page opens, so the first call with a key can't slip by. Its header
  // and origin spare the test any settings of its own.
  const firstCall = page.waitForRequest((request) => request.headers().apikey !== undefined);
  await page.goto('/auth');
  const apikey = (await firstCall).headers().apikey!;
  const backend = new URL((await firstCall).url()).origin;

  await page.getByRole('button', { name: 'Vendedor' }).click();
  await page.getByLabel('Nome Completo').fill('Nova Vendedora');
  await page.getByLabel('Código da Empresa').fill('serra-azul');
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Senha', { exact: true }).fill(PASSWORD);
  await page.getByLabel('Confirmar Senha', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Criar Conta Vendedor' }).click();
  await expect(page.getByRole('heading', { name: 'Aguardando Aprovação' })).toBeVisible(ENTRY);

  // The administrator signs in by a bare request and the token stays in a variable, so the page
  // goes on as the new salesperson.
  const session = await page.request.post(`${backend}/auth/v1/token?grant_type=password`, {
    headers: { apikey },
    data: { email: 'admin@exemplo.com.br', password: PASSWORD },
  });
  const { access_token } = await session.json();
  const changeProfile = async (data: { aprovado?: boolean; ativo?: boolean }) => {
    const answer = await page.request.patch(`${backend}/rest/v1/profiles?email=eq.${email}`, {
      headers: { apikey, Authorization: `Bearer ${access_token}` },
      data,
    });
    expect(answer.ok()).toBe(true);
  };
  await changeProfile({ aprovado: true });

  // Once in, nothing may send the person back to waiting.
  const addresses: string[] = [];
  page.on('framenavigated', (frame) => addresses.push(new URL(frame.url()).pathname));
  await expect(page).toHaveURL('/', { timeout: 15_000 });
  await expect(page.getByText('Nova Vendedora').first()).toBeVisible();
  // What came before the first arrival at the home page is cut off, and nothing may follow it.
  // Waiting page then "/" leaves ["/"] and passes; "/", waiting page, "/" leaves three entries and
  // fails.
  expect(addresses.slice(addresses.indexOf('/'))).toEqual(['/']);

  // Switched off later, the person waits again, whatever the page remembers of the first approval.
  await changeProfile({ ativo: false });
  const fresh = page.waitForResponse(/profiles\?select=aprovado/);
  // Moves within the running app, because a reload would empty the memory that this step is about.
  // pushState fires no popstate by itself, so the event is sent by hand to let the router notice.
  await page.evaluate(() => {
    history.pushState(null, '', '/aguardando-aprovacao');
    dispatchEvent(new PopStateEvent('popstate'));
  });
  // A response is reported once its headers are there; finished() waits for the body too.
  await (await fresh).finished();
  await expect(page.getByRole('heading', { name: 'Aguardando Aprovação' })).toBeVisible();
});

test('a session that the server ended keeps the work in reach, and anybody can sign in again', async ({
  page,
}) => {
  await page.goto('/');
  await fillSignIn(page, 'vendedor@exemplo.com.br');
  await expect(page.getByRole('link', { name: 'Clientes' }).first()).toBeVisible();
  // The copy in local storage is written some time after the sign-in. The session may go only once
  // that copy holds an approved profile and a tenant, as the page has to live on it after the
  // reload.
  await expect
    .poll(() =>
      page.evaluate(() =>
        Object.entries(localStorage).some(
          ([key, value]) =>
            key.startsWith('offline:context:') &&
            /"aprovado":true/.test(value) &&
            !/"tenantId":null/.test(value),
        ),
      ),
    )
    .toBe(true);

  // Takes away the session alone and leaves the remembered context. Object.keys returns a finished
  // list, so removing entries during the loop skips none.
  await page.evaluate(() => {
    for (const key of Object.keys(localStorage))
      if (key.endsWith('-auth-token')) localStorage.removeItem(key);
  });
  await page.reload();
  await expect(page.getByRole('link', { name: 'Clientes' }).first()).toBeVisible();
  await page.getByRole('button', { name: 'Entrar' }).click();
  await fillSignIn(page, 'lider@exemplo.com.br');
  await expect(page).toHaveURL('/');
  await expect(page.getByText('Sua sessão terminou')).toBeHidden();
});

test('a customer who opens the portal by its address stays there', async ({ page }) => {
  await page.goto('/auth');
  await fillSignIn(page, 'cliente@exemplo.com.br');
  await expect(page).toHaveURL('/b2b');
  await page.reload();
  // The address matches right after the reload, before the app has decided anything. A heading
  // shows that it has drawn, so the next check would notice a redirect.
  await expect(page.getByRole('heading').first()).toBeVisible();
  await expect(page).toHaveURL('/b2b');
});

test('rights that could not be read are no refusal', async ({ page }) => {
  // What was read once is shown again: these rights never are.
  await page.route('**/rest/v1/user_roles**', (route) => route.fulfill({ status: 500, json: {} }));
  await page.route('**/rest/v1/tenant_members**', (route) => route.fulfill({ status: 500, json: {} }));
  await signIn(page, 'lider@exemplo.com.br');
  await page.goto('/trade');
  await expect(page.getByRole('heading', { name: 'Não foi possível carregar' })).toBeVisible();
  // Only the membership can be read again; the roles still fail. The trade page must open with
  // that, while the leadership page below keeps its error until the roles are freed too.
  await page.unroute('**/rest/v1/tenant_members**');
  await page.getByRole('button', { name: 'Tentar novamente' }).click();
  await expect(page.getByRole('heading', { name: 'Não foi possível carregar' })).toBeHidden();
  await expect(page.getByRole('heading', { name: /Trade/ }).first()).toBeVisible();

  await page.goto('/lideranca');
  await expect(page.getByRole('heading', { name: 'Não foi possível carregar' })).toBeVisible({
    timeout: 30_000,
  });
  await page.unroute('**/rest/v1/user_roles**');
  await page.getByRole('button', { name: 'Tentar novamente' }).click();
  await expect(page.getByText('Olá, Carlos!')).toBeVisible();
});
