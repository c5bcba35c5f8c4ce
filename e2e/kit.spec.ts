/*
 * Tests the form controls and notices by themselves, on a gallery page, without signing in to the
 * app. A Vite development server is started once before the tests and closed after them; its
 * address is kept in a shared variable that each test opens with the tab it needs. The tests use
 * keyboard, pointer and a controlled clock to look at the awkward moments: half-finished input,
 * fast typing, failed reads, repeated choices, and notices that meet a dialog.
 */
import { expect, test } from '@playwright/test';
import { createServer, type ViteDevServer } from 'vite';

// One server for all of them.
test.describe.configure({ mode: 'default' });

/** The controls on their own page, which only a development server has. */
let server: ViteDevServer;
/**
 * Set in beforeAll once the server listens. Each test appends only the query that selects the tab.
 */
let gallery: string;

test.beforeAll(async () => {
  // Port 0 takes a free port, and a cache folder of its own keeps this server apart from another
  // one on the same machine. Without hot reload and file watching, a file saved during the run
  // does not reload a page under test.
  server = await createServer({
    cacheDir: 'node_modules/.vite-kit',
    logLevel: 'error',
    server: { port: 0, strictPort: false, hmr: false, watch: null },
  });
  await server.listen();
  // The addresses are known only after listen(). The local one ends with a slash, so the path is
  // added without one.
  gallery = `${server.resolvedUrls?.local[0]}src/kit/gallery/index.html`;
});

// The server is missing if its creation failed, and the cleanup still runs then.
test.afterAll(() => server?.close());

test('a form keeps typed work until its owner lets it go, and says why saving failed', async ({ page }) => {
  await page.goto(`${gallery}?aba=campos`);
  await page.getByRole('button', { name: 'Abrir formulário' }).click();
  const dialog = page.getByRole('dialog', { name: 'Novo cliente' });
  const name = dialog.getByLabel('Nome');
  const question = page.getByRole('dialog', { name: 'Descartar alterações?' });

  await name.press('Enter');
  await expect(dialog.getByRole('alert')).toHaveText('Informe o nome do cliente');

  await name.fill('Mercado São João');
  // The first Escape asks, because something was typed. The second one goes to the question and
  // closes that alone, leaving the form and its text.
  await name.press('Escape');
  await expect(question).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(question).toBeHidden();
  await expect(name).toHaveValue('Mercado São João');

  await name.press('Escape');
  await question.getByRole('button', { name: 'Descartar' }).click();
  await expect(dialog).toBeHidden();
});

test('one of ten thousand products is found and picked without touching the screen', async ({ page }) => {
  await page.goto(`${gallery}?aba=campos`);
  const field = page.getByRole('button', { name: /^Produto / });
  await field.press('Enter');
  await expect(page.getByRole('combobox', { name: 'Buscar em Produto' })).toBeFocused();
  // Typed so fast that the list still shows what was there before.
  await page.keyboard.insertText('acucar 994');
  await page.keyboard.press('Enter');
  await expect(field).toHaveText('Açúcar cristal 994');
  await expect(field).toBeFocused();
});

test('a list that could not be read is no empty list, and can be asked for again', async ({ page }) => {
  await page.goto(`${gallery}?aba=campos`);
  const field = page.getByRole('button', { name: /^Rota / });
  // The failure must be named before the retry, so that it cannot pass for a list without entries.
  await expect(page.getByText('Rotas indisponíveis.')).toBeVisible();
  await page.getByRole('button', { name: 'Tentar novamente' }).click();
  await expect(page.getByText('Rotas indisponíveis.')).toBeHidden();
  await field.click();
  await page.getByRole('option', { name: 'Rota Centro' }).click();
  await expect(field).toHaveText('Rota Centro');
});

test('a number outside its limits is refused beside its field, and never changed in silence', async ({
  page,
}) => {
  await page.goto(`${gallery}?aba=campos`);
  const discount = page.getByLabel('Desconto');
  await discount.fill('150');
  await discount.blur();
  // The value stays at 150 and is not cut to 100; the reason is tied to the field as its
  // accessible description.
  await expect(discount).toHaveValue('150');
  await expect(discount).toHaveAccessibleDescription('Use um valor de 0 a 100');
  await discount.fill('15');
  await discount.blur();
  await expect(discount).not.toHaveAttribute('aria-invalid');
});

test('money and telephones can be typed and corrected the Brazilian way', async ({ page }) => {
  await page.goto(`${gallery}?aba=campos`);
  const price = page.getByLabel('Preço', { exact: true });
  await price.click();
  // Point and comma are accepted as typed, and leaving the field fills up the cents: 2.500,5
  // becomes 2.500,50.
  await page.keyboard.type('2.500,5');
  await price.blur();
  await expect(price).toHaveValue('2.500,50');

  const phone = page.getByLabel('Telefone');
  await phone.pressSequentially('11987654321');
  // From the end of (11) 98765-4321 six steps left lead past 4321, the hyphen and the 5. Backspace
  // then removes the 6 and 0 takes its place, provided that the caret holds its position while the
  // number is formatted anew.
  for (let step = 0; step < 6; step++) await phone.press('ArrowLeft');
  await phone.press('Backspace');
  await phone.press('0');
  await expect(phone).toHaveValue('(11) 98705-4321');
});

test('a period half picked and a day picked twice leave what stood there, and Tab ends a placeholder', async ({
  page,
}) => {
  await page.goto(`${gallery}?aba=campos`);
  const period = page.getByRole('button', { name: 'Período' });
  // The text is remembered from the page, so the test does not depend on which period is preset.
  const stood = await period.innerText();
  const tenth = page.getByRole('button', { name: /^10 / });
  await period.click();
  await tenth.click();
  await page.keyboard.press('Escape');
  await expect(period).toHaveText(stood);
  // A calendar that is still closing has a tenth, too.
  await expect(tenth).toBeHidden();

  const delivery = page.getByLabel('Entrega');
  // The second round picks the day that is already chosen, which must keep it and not clear it.
  // Waiting for the calendar to go keeps the next click from meeting the old one.
  for (const _tap of [1, 2]) {
    await delivery.click();
    await tenth.click();
    await expect(delivery).toHaveValue(/^10/);
    await expect(tenth).toBeHidden();
  }

  const message = page.getByLabel('Mensagem');
  await message.fill('');
  await message.pressSequentially('{{tel');
  // Going backwards leaves the field and completes nothing. After one more letter a plain Tab
  // completes the placeholder and keeps the focus in the field.
  await message.press('Shift+Tab');
  await expect(message).not.toBeFocused();
  await expect(message).toHaveValue('{{tel');
  await message.pressSequentially('e');
  await message.press('Tab');
  await expect(message).toHaveValue('{{contato.telefone}}');
  await expect(message).toBeFocused();
});

test('a notice raised again under its id replaces itself, and waits for its answer', async ({ page }) => {
  // The clock has to be installed before the page loads, so that the page's timers run on it.
  await page.clock.install();
  await page.goto(`${gallery}?aba=estados`);
  await page.getByRole('button', { name: 'Espera' }).click();
  await expect(page.getByText('Enviando pedidos…')).toBeVisible();
  await page.getByRole('button', { name: 'Com ação' }).click();
  await expect(page.getByText('Enviando pedidos…')).toBeHidden();
  // An hour passes at once: a notice with an action must not disappear by a timer, only by its
  // answer.
  await page.clock.fastForward('01:00:00');
  await expect(page.getByText('Nova versão pronta')).toBeVisible();
  await page.getByRole('button', { name: 'Depois' }).click();
  await expect(page.getByText('Nova versão pronta')).toBeHidden();
});

test('on a phone a notice leaves the buttons of a dialog free', async ({ page }) => {
  const notice = page.getByRole('alert').filter({ hasText: 'Sem permissão' });
  // Gives the texts of the dialog buttons that share some height with the notice area; left and
  // right are not compared. With the area from 600 to 680, a button from 640 to 690 counts, and
  // one that begins at 680 does not.
  const buttonsUnder = () =>
    page.evaluate(() => {
      const covers = document.querySelector('section[aria-label="Notificações"]')!.getBoundingClientRect();
      return [...document.querySelectorAll('[role="dialog"] button')]
        .filter((button) => {
          const { top, bottom } = button.getBoundingClientRect();
          return bottom > covers.top && top < covers.bottom;
        })
        .map((button) => button.textContent);
    });
  // Both kinds of dialog are tried, the form and the confirmation, each on a freshly loaded page.
  for (const opener of ['Abrir formulário', 'Excluir']) {
    await page.goto(`${gallery}?aba=campos`);
    await page.getByRole('button', { name: opener, exact: true }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Cancelar' }).waitFor();
    await page.evaluate(async () => {
      // The path is held in a variable so that TypeScript does not try to resolve it; the browser
      // asks the development server for it.
      const address = '/src/shared/notices.ts';
      const { notice } = await import(address);
      // Without an end to its duration the notice cannot vanish while the positions are being
      // measured.
      notice.error('Sem permissão', { duration: Number.POSITIVE_INFINITY });
    });
    await expect(notice).toBeInViewport({ ratio: 1 });
    // Polled, because notice and dialog may still be moving when the first measurement is taken.
    await expect.poll(buttonsUnder).toEqual([]);
  }
});
