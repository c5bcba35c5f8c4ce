import { expect } from '@playwright/test';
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

for (const [who, address, read, said] of places) {
  test(`${address} says that ${read} could not be read`, async ({ page }) => {
    await signIn(page, `${who}@exemplo.com.br`);
    await page.route(new RegExp(`/rest/v1/${read}\\b`), (route) =>
      route.fulfill({ status: 400, json: { message: 'falha de teste' } }),
    );
    await page.goto(address);
    await expect(page.getByText(said).first()).toBeVisible({ timeout: 30_000 });
  });
}
