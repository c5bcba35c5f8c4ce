/*
 * Checks that typed but unsaved work survives background reads, navigation and closed dialogs, and
 * that an untouched field is not mistaken for a conflict. The first tests type something, disturb
 * the page and then read the same field again. One goes the other way and expects a filter to
 * vanish when the leader changes. The last block builds one test per table from a list, changing a
 * row on the server just before the page reads it.
 */
import { expect, type Locator, type Route } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('a route plan that is being edited outlives what is read behind it, and is not left unasked', async ({
  page,
  context,
}) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/roteirizacao');
  await page.getByRole('row', { name: /Roteiro João Pereira/ }).click();
  const name = page.getByLabel('Nome do Roteiro');
  await name.fill('Semana nova');

  // This saves the starting point alone. The name typed above stays unsaved, so a form refilled
  // after the save would lose it.
  await page.getByRole('button', { name: 'Salvar Base' }).click();
  await expect(page.getByText('Ponto de partida salvo com sucesso!')).toBeVisible();
  await expect(name).toHaveValue('Semana nova');
  // The word boundary shuts out tables whose names merely begin alike: an underscore counts as a
  // word character, so roteiros_x would not match.
  const reread = page.waitForResponse(/\/rest\/v1\/roteiros\b/);
  await context.setOffline(true);
  // The page must have noticed the outage before the signal returns; switching off and on at once
  // could pass unseen and cause no new read.
  await expect(page.locator('html.offline')).toHaveCount(1);
  await context.setOffline(false);
  await reread;
  await expect(name).toHaveValue('Semana nova');

  await page.getByRole('button', { name: 'Abrir menu' }).click();
  await page.getByRole('link', { name: 'Clientes', exact: true }).click();
  await page.getByRole('button', { name: 'Continuar editando' }).click();
  await expect(name).toHaveValue('Semana nova');
});

test('settings that were typed are kept until they are thrown away on purpose', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/admin?section=flexibilidade');
  const field = page.getByRole('main').getByRole('textbox').first();
  await expect(field).toBeVisible();
  await field.fill('12');
  const question = page.getByRole('dialog', { name: 'Descartar alterações?' });
  const other = page.getByRole('link', { name: 'Regras de Venda' });

  await other.click();
  await question.getByRole('button', { name: 'Continuar editando' }).click();
  await expect(field).toHaveValue('12');
  await page.goBack();
  await expect(question).toBeVisible();
  // Going back a second time, with the question still open, must neither leave the page nor drop
  // the typed 12.
  await page.goBack();
  await expect(field).toHaveValue('12');
  await other.click();
  await question.getByRole('button', { name: 'Descartar' }).click();
  await expect(page).toHaveURL(/section=regras-venda/);
});

test('the pages of another leader begin without what was chosen for the last one', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/lideranca/visitas?vendedor=00000000-0000-4000-8000-000000000000');
  await page.getByRole('button', { name: 'Visualizar como' }).first().click();
  await page.getByRole('option', { name: /Carlos/ }).click();
  await expect(page.getByText(/^Visualizando/).first()).toBeVisible();
  // The pattern ends right after the path, so a vendedor parameter left in the address would fail
  // here.
  await expect(page).toHaveURL(/\/lideranca\/visitas$/);
});

test('a comment that was typed and not sent is there again when its ticket is', async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/crm/tickets');
  const ticket = page.getByText('Nota fiscal com endereço errado');
  const comment = page.getByLabel('Comentário', { exact: true });
  await ticket.click();
  await comment.fill('Pedir carta de correção');
  await page.keyboard.press('Escape');
  // The field has to be gone before the ticket is opened again; otherwise the next check could
  // read the old field instead of a restored one.
  await expect(comment).toHaveCount(0);
  await ticket.click();
  await expect(comment).toHaveValue('Pedir carta de correção');
  await page.getByRole('button', { name: 'Enviar' }).click();
  await expect(page.getByRole('list', { name: 'Comentários' })).toContainText('Pedir carta de correção');
  await expect(comment).toHaveValue('');
});

type Named = { nome: string };

// Each entry gives the value to store, how to name the row as its edit button does, the change to
// make in the dialog and the notice that tells of success.
for (const { table, address, stored, nameOf, edit, told } of [
  {
    table: 'clientes_prospeccao',
    address: '/clientes/prospeccao',
    stored: { estado: 'sp' },
    nameOf: (row: Named) => row.nome,
    edit: (dialog: Locator) => dialog.getByLabel('UF').fill('MG'),
    told: 'Prospecção atualizada',
  },
  {
    table: 'product_affinity',
    address: '/admin?section=pedido-inteligente-afinidades',
    stored: { score: 0 },
    nameOf: (row: Record<'produto_origem' | 'produto_destino', Named>) =>
      `${row.produto_origem.nome} → ${row.produto_destino.nome}`,
    edit: (dialog: Locator) => dialog.getByRole('slider').press('ArrowRight'),
    told: 'Afinidade atualizada',
  },
]) {
  test(`what a form shows otherwise than ${table} holds it is no colleague’s change`, async ({ page }) => {
    await page.setViewportSize({ width: 1440, height: 900 });
    await signIn(page, 'admin@exemplo.com.br');
    const rows = `**/rest/v1/${table}?*`;
    // Filled in by the route handler, and therefore known only once the page's first read has been
    // answered.
    let name = '';
    // Stored before this device first reads it: later it would go on showing its saved copy.
    const store = async (route: Route) => {
      // The handler reads the rows itself, alters one and only then lets the page's own request go
      // on, so the page receives the altered row. A row without a status counts as editable, as
      // undefined differs from 'aprovado'.
      const [url, headers] = [route.request().url(), route.request().headers()];
      // One that is approved can't be edited any more.
      const row = (await (await route.fetch()).json()).find(
        ({ status }: { status?: string }) => status !== 'aprovado',
      );
      // A relative address that is only a query replaces the old query and keeps the path:
      // /rest/v1/clientes_prospeccao?select=* becomes /rest/v1/clientes_prospeccao?id=eq.5 for id
      // 5. The page's own headers go along, so the change is made as the signed-in user.
      const rowAddress = new URL(`?id=eq.${row.id}`, url).href;
      await expect(await page.request.patch(rowAddress, { headers, data: stored })).toBeOK();
      name = nameOf(row);
      await route.continue();
    };
    // Once only: a later read that altered a row again would be a real change behind the open
    // form.
    await page.route(rows, store, { times: 1 });
    await Promise.all([page.waitForResponse(rows), page.goto(address)]);
    await page.getByRole('button', { name: `Editar ${name}` }).click();
    const dialog = page.getByRole('dialog');
    await edit(dialog);
    await dialog.getByRole('button', { name: /^Salvar/ }).click();
    await expect(page.getByText(told)).toBeVisible();
  });
}
