/*
 * Checks the help centre against the running app. One test takes the ways and quoted labels out of
 * the help texts, groups the labels by screen and tab, and then visits each place to look for
 * them. The menu addresses for those visits are read from the app itself, so a renamed or moved
 * entry shows up as a way that no menu leads along. The other test uses the help dialog as an
 * administrator would: by topic, by search, by tutorial, and by a question asked first without and
 * then with a connection.
 */
import { expect, type Page } from '@playwright/test';
import { helpTexts } from '../src/help/rules/helpSections';
import { waitForCatalog } from './ready';
import { signIn } from './signIn';
import { test } from './test';

const answers = helpTexts.flatMap(({ content }) => content.map(({ answer }) => answer as string));

test('the ways and labels that the help texts name are found in the app', async ({ page }) => {
  test.setTimeout(180_000);
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  const menus = await readMenus(page);
  // Of several entries that begin the way, the one read last wins, not the longest one. Nothing
  // found gives undefined, which the expectation below turns into a readable failure.
  const menuOf = (way: string) => [...menus.keys()].filter((each) => way.startsWith(each)).at(-1);
  const labelsAt = new Map<string, Set<string>>();
  for (const answer of answers) {
    // A label stands at the way that it follows, or at the first one.
    const [before = '', ...ways] = answer.split(/(?=(?:Administração|Sua conta) → )/);
    // An answer that names no way gives no rounds here, so its labels are not looked for.
    for (const [place, way] of ways.entries()) {
      const menu = menuOf(way);
      expect(menu, `no menu leads along "${way}"`).toBeDefined();
      // What follows the menu entry, up to a comma, full stop or opening quote, names the tab:
      // from " → Combos, depois" comes " → Combos". The group is optional, so the pattern matches
      // even when there is no tab, and then gives an empty text.
      const [tab] = /^( → [^,.“]+)?/.exec(way.slice(menu!.length))!;
      const labels = (place === 0 ? before + way : way).matchAll(/“(.+?)”/g);
      const known = labelsAt.get(menu! + tab) ?? [];
      // Several answers may name the same place, so their labels are merged and looked for in one
      // visit.
      labelsAt.set(menu! + tab, new Set([...known, ...[...labels].map(([, label]) => label!)]));
    }
  }
  // Without this, texts in which the patterns find nothing would leave the loop below empty and
  // the test green.
  expect(labelsAt.size).toBeGreaterThan(12);

  for (const [place, labels] of [...labelsAt].sort()) {
    const menu = menuOf(place)!;
    const address = menus.get(menu)!;
    // Within the administration its menu leads on, which is quicker than to start the app again.
    const link = page.getByRole('navigation', { name: 'Administração' }).locator(`a[href="${address}"]`);
    // A dispatched click does not need the link to be visible, so it also works inside a folded
    // group.
    if (await link.count()) await link.dispatchEvent('click');
    else await page.goto(address);
    const wanted = place.slice(menu.length).replace(' → ', '');
    if (wanted) {
      await page.getByRole('tab').first().waitFor();
      // The wanted text may run on past the tab's name, as it ends only at punctuation, so the tab
      // is found by its beginning. Reading the tabs does not wait for them, hence the wait before.
      const tab = (await page.getByRole('tab').allTextContents()).find((each) => wanted.startsWith(each));
      expect(tab, `no tab leads along "${place}"`).toBeDefined();
      await page.getByRole('tab', { name: tab, exact: true }).click();
    }
    for (const label of labels) {
      // A soft expectation notes the missing label with its place and goes on, so one run reports
      // them all.
      await expect.soft(page.getByText(label).first(), place).toBeVisible();
    }
  }
});

/** Each entry of the two menus under its way there, with its address. */
async function readMenus(page: Page) {
  const menus = new Map<string, string>();
  await page.goto('/admin');
  const sections = page.getByRole('navigation', { name: 'Administração' }).locator('a');
  // The company's modules are read first.
  await sections.filter({ hasText: 'Alertas de Ruptura' }).waitFor({ state: 'attached' });
  for (const link of await sections.all()) {
    const group = await link.locator('xpath=../preceding-sibling::button').textContent();
    menus.set(`Administração → ${group} → ${await link.textContent()}`, (await link.getAttribute('href'))!);
  }
  await page.getByRole('button', { name: /^Menu de/ }).click();
  for (const link of await page.getByRole('dialog', { name: 'Sua conta' }).getByRole('link').all()) {
    // Digits at the end are cut off, so that "Aprovação de Pedidos3" is stored as "Aprovação de
    // Pedidos" and still begins the way in a help text.
    menus.set(
      `Sua conta → ${(await link.textContent())!.replace(/\d+$/, '')}`,
      (await link.getAttribute('href'))!,
    );
  }
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  return menus;
}

test('an administrator finds an answer by search, by tutorial and by asking', async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/admin?section=alertas-ruptura');
  await page.getByRole('button', { name: 'Ajuda', exact: true }).click();
  const help = page.getByRole('dialog', { name: /^Central de Ajuda/ });
  await help.getByRole('button', { name: 'O que significam os níveis de risco?' }).click();
  await expect(help.getByText('Crítico', { exact: true })).toBeInViewport();

  // Case, word order and ending differ from the question that has to be found.
  await help.getByPlaceholder('Buscar na documentação...').fill('VENCIDO bloquear');
  await help.getByRole('button', { name: /^Regras de Venda/ }).click();
  await help.getByRole('button', { name: 'Como bloquear clientes com boletos vencidos?' }).click();
  await expect(help.getByText(/Bloquear clientes inadimplentes/)).toBeInViewport();
  await help.getByRole('button', { name: /^Passo 2/ }).click();
  await expect(help.getByText('Pedido bloqueado até regularização')).toBeVisible();
  await help.getByText('Fechar', { exact: true }).click();

  await page.goto('/admin');
  await page.getByRole('button', { name: /^Central de Ajuda/ }).click();
  await help.getByRole('button', { name: /^Assistente IA/ }).click();
  const field = help.getByRole('textbox', { name: 'Sua pergunta' });
  await waitForCatalog(page);
  // The same question is asked twice: offline it must fail with a message and give the focus back,
  // online it must be answered and the message must go.
  await page.context().setOffline(true);
  await field.fill('quem aprova os pedidos?');
  await field.press('Enter');
  await expect(help.getByText(/Sem conexão com o servidor/)).toBeVisible();
  await page.context().setOffline(false);
  await expect(field).toBeFocused();
  await field.fill('Quem aprova os pedidos?');
  await field.press('Enter');
  await expect(help.getByText(/Sua conta → Aprovação de Pedidos/)).toBeVisible();
  await expect(help.getByText(/Sem conexão com o servidor/)).toBeHidden();
});
