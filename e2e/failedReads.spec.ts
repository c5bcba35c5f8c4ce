/*
 * Checks that a page admits it when one of its reads fails. Each entry of `places` becomes a test
 * of its own: sign in, refuse one read, open the page and look for the message. The last test also
 * lets the read through again and retries.
 */
import { expect, type Page } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

/**
 * Reads on which a warning, a name or a form rests: without them the screen must not look whole. What other screens do
 * is told by `scripts/silentReads.ts`.
 */
const places = [
  ['lider', '/aprovacao-pedidos', 'rpc/get_subordinados_todos', 'Não foi possível carregar'],
  ['vendedor', '/flex/transferencias', 'flex_settings', 'Não foi possível carregar'],
  ['admin', '/crm/contacts', 'crm_accounts', 'Os nomes das empresas não puderam ser carregados.'],
  [
    'admin',
    '/crm/pipeline',
    'crm_activities',
    'Os avisos de atividades pendentes não puderam ser carregados.',
  ],
] as const;

/**
 * The `\b` ends the name, so a table whose name merely begins with `read` is still answered.
 */
const refuse = (page: Page, read: string) =>
  page.route(new RegExp(`/rest/v1/${read}\\b`), (route) =>
    route.fulfill({ status: 400, json: { message: 'falha de teste' } }),
  );

for (const [who, address, read, said] of places) {
  test(`${address} says that ${read} could not be read`, async ({ page }) => {
    await signIn(page, `${who}@exemplo.com.br`);
    // The refusal has to stand before the page opens, or the first read would get through.
    await refuse(page, read);
    await page.goto(address);
    await expect(page.getByText(said).first()).toBeVisible({ timeout: 30_000 });
  });
}

test('what no part of a page tells stands above it, until it has been read', async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await refuse(page, 'pricing_settings');
  await page.goto('/pricing?aba=simulador');
  const note = page.getByRole('status').filter({ hasText: 'Nem tudo aqui pôde ser carregado' });
  await expect(note).toBeVisible({ timeout: 30_000 });
  // Without this the retry would be refused again and the note would stay.
  await page.unrouteAll();
  await note.getByRole('button', { name: 'Tentar novamente' }).click();
  await expect(note).toBeHidden();
});
