/*
 * Scans screens with axe and walks one order through by keyboard. The tests differ in how they
 * reach a screen, but hand it to check, which waits for the content, scans it in the light theme,
 * repeats the contrast rule in the dark one and records the grave findings. The keyboard test
 * moves by reach and press, so that focus gets to a control by the Tab key or by the app's own
 * doing.
 */
import { AxeBuilder } from '@axe-core/playwright';
import { expect, type Locator, type Page } from '@playwright/test';
import { openConsole } from './openConsole';
import { goToStop, visits } from './screens';
import { PASSWORD, signIn } from './signIn';
import { test } from './test';

// Axe reads colours as they are at that moment; less motion means fewer elements caught halfway
// through a fade.
test.use({ actionTimeout: 15_000, contextOptions: { reducedMotion: 'reduce' } });

// One test is made per visit, and its stops share a page and a session in the order given. A visit
// without an email stays signed out.
for (const { who, email, isAtDesk, isOperator, stops } of visits) {
  test(`every screen of ${who} can be read and used with assistive technology`, async ({ page }) => {
    test.setTimeout(180_000);
    if (isAtDesk) await page.setViewportSize({ width: 1440, height: 900 });
    if (email) await signIn(page, email);
    if (isOperator) await openConsole(page);
    for (const stop of stops) await check(page, await goToStop(page, stop));
  });
}

// The sections are dealt out by position, so each half has a time limit of its own: the first test
// takes places 0, 2, 4, the second 1, 3, 5.
for (const half of [0, 1]) {
  test(`the sections of the administration can be read and used with assistive technology (${half + 1}/2)`, async ({
    page,
  }) => {
    test.setTimeout(180_000);
    await page.setViewportSize({ width: 1440, height: 900 });
    await signIn(page, 'admin@exemplo.com.br');
    await page.goto('/admin');
    const sections = page.getByRole('navigation', { name: 'Administração' }).locator('a');
    // all() doesn't wait but returns the links present at that moment, so the menu has to be there
    // first.
    await expect(sections.first()).toBeVisible();
    for (const section of (await sections.all()).filter((_, place) => place % 2 === half)) {
      // Most groups of the menu are closed.
      await section.dispatchEvent('click');
      // Like the dispatched event, textContent works on a link inside a closed group, where an
      // ordinary click would wait for it to become visible.
      await check(page, (await section.textContent())!);
    }
  });
}

async function check(page: Page, place: string) {
  await page.locator('main').waitFor({ state: 'attached' });
  // No placeholders are found on an empty page either, which is why the main element is awaited
  // first.
  await expect(page.locator('.mantine-Skeleton-root, main .mantine-Loader-root')).toHaveCount(0);
  // The page must not be magnified by a double tap on a button, so its zoom is fixed on purpose.
  const everything = await new AxeBuilder({ page }).setLegacyMode().disableRules('meta-viewport').analyze();
  // Switching the attribute recolours the page in place, without a reload that would close
  // dialogs. It is set back to light afterwards, as the next full scan expects.
  await setTheme(page, 'dark');
  const colours = await new AxeBuilder({ page }).setLegacyMode().withRules('color-contrast').analyze();
  await setTheme(page, 'light');
  // Gives one line per element, not per rule: a rule broken by two elements and another broken by
  // one make three lines.
  const grave = [...everything.violations, ...colours.violations]
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ help, nodes }) => nodes.map(({ html }) => `${help}: ${html}`));
  // A soft expectation marks the test as failed but lets it go on, so one run reports the
  // remaining screens too.
  expect.soft(grave, place).toEqual([]);
}

const setTheme = (page: Page, theme: 'light' | 'dark') =>
  page.evaluate((value) => document.documentElement.setAttribute('data-mantine-color-scheme', value), theme);

test('a discounted order is taken and approved without a mouse', async ({ page }) => {
  // Two people, one after the other, and every step by the Tab key.
  test.setTimeout(120_000);
  await page.setViewportSize({ width: 1440, height: 900 });
  await signInByKeyboard(page, 'rafael@exemplo.com.br');
  await press(page, page.getByRole('link', { name: 'Clientes' }));
  await reach(page, page.getByPlaceholder(/^Buscar por código/));
  await page.keyboard.type('2155');
  // Pressing goes to the first match, so the list must have narrowed to the one customer before
  // the Tab key sets out.
  await expect(page.getByRole('button', { name: 'Pedido', exact: true })).toHaveCount(1);
  await press(page, page.getByRole('button', { name: 'Pedido', exact: true }));
  await press(page, page.getByRole('button', { name: /^Pesquisar produto/ }));
  await expect(page.getByRole('textbox', { name: 'Pesquisar produto' })).toBeFocused();
  await page.keyboard.type('1060');
  await check(page, 'Pesquisar produto');
  await page.keyboard.press('Enter');
  // Keys go to whatever has the focus; without this wait the quantity could be typed into another
  // control.
  await expect(page.getByLabel('Qtd')).toBeFocused();
  await page.keyboard.type('190');
  await check(page, 'Itens');
  await reach(page, page.getByLabel('Desc %'));
  await page.keyboard.type('1100');
  await press(page, page.getByRole('button', { name: 'Enviar para Aprovação' }));
  // The question that follows has its usual answer in focus.
  const question = page.getByRole('dialog', { name: 'O que deseja fazer com este pedido?' });
  await expect(question.getByRole('button', { name: 'Enviar para Aprovação' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByText('Pedido criado com sucesso!')).toBeVisible();

  // The second person needs the sign-in form, so everything that remembers the first is removed.
  await page.context().clearCookies();
  await page.evaluate(() => localStorage.clear());
  await signInByKeyboard(page, 'lider@exemplo.com.br');
  await page.goto('/aprovacao-pedidos');
  await press(page, page.getByRole('button', { name: /Conveniência Bela Vista/ }));
  await press(page, page.getByRole('button', { name: 'Aprovar', exact: true }));
  await press(page, page.getByRole('button', { name: 'Confirmar Aprovação' }));
  await expect(page.getByText('Pedido aprovado com sucesso!')).toBeVisible();
});

async function signInByKeyboard(page: Page, email: string) {
  await page.goto('/auth');
  await reach(page, page.getByLabel('Email'));
  await page.keyboard.type(email);
  // A single Tab has to lead from the email to the password. Anything focusable between them would
  // receive the password instead, and the sign-in would fail.
  await page.keyboard.press('Tab');
  await page.keyboard.type(PASSWORD);
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL('/');
}

/** Walks there as somebody without a mouse does; a control that the Tab key never reaches fails. */
async function reach(page: Page, control: Locator) {
  const target = control.first();
  // Each attempt presses Tab once and then looks very briefly, with no pause between attempts, for
  // up to 20 seconds. As the key comes before the look, a control that already has the focus is
  // left and found again on the next round.
  await expect(async () => {
    await page.keyboard.press('Tab');
    await expect(target).toBeFocused({ timeout: 1 });
  }).toPass({ intervals: [0], timeout: 20_000 });
}

async function press(page: Page, control: Locator) {
  await reach(page, control);
  await page.keyboard.press('Enter');
}
