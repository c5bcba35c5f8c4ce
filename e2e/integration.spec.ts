/*
 * Follows data across the border of the app, in both directions. Customers come in from a
 * connected database after their fields are mapped, and from a post to a webhook; products go out
 * through the API with a key made on the spot. Addresses, key and command are read from the
 * screens rather than written here, so the tests use what a user would copy. Each import is
 * confirmed by searching for a customer in the app's own list.
 */
import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

// An action that cannot be carried out gives up after 15 seconds. Within the retried block below
// that ends one round and lets the next begin.
test.use({ actionTimeout: 15_000 });

test('customers of the company’s own system are mapped, imported, and there', async ({ page }) => {
  // Triples the time limit, as the connection may take several rounds and an import follows.
  test.slow();
  await signIn(page, 'admin@outra.com.br');
  await page.goto('/external-db');
  // The sample's own database is made with the first connection: on a busy machine that takes longer than the ten seconds
  // after which the app gives a connection up, and who tries again finds it.
  await expect(async () => {
    await page.getByRole('button', { name: 'Testar Conexão' }).click();
    await expect(page.getByText('Conexão estabelecida!')).toBeVisible({ timeout: 15_000 });
  }).toPass();
  // One press deletes no connection.
  await page.getByRole('button', { name: 'Excluir ERP de exemplo' }).click();
  await page.getByRole('button', { name: 'Cancelar' }).click();

  await page.getByRole('button', { name: 'Mapear campos de Clientes', exact: true }).click();
  const dialog = page.getByRole('dialog', { name: /^Mapeamento de Campos/ });
  await dialog.getByRole('combobox', { name: /^Tabela de Origem/ }).fill('cad_clientes');
  await dialog.getByRole('button', { name: 'Auto-mapear' }).click();
  // The origin of this field is chosen by hand, after the automatic mapping, so that the choice is
  // not overwritten by it.
  await dialog.getByRole('button', { name: 'Origem de vendedor_codigo' }).click();
  await page.getByRole('option', { name: 'cod_vendedor' }).click();
  await dialog.getByRole('button', { name: 'Salvar Mapeamento' }).click();
  await expect(dialog).toBeHidden();
  // The mapping is saved twice: the dialog hands it to the page, and this button brings it to the
  // database, which the message confirms.
  await page.getByRole('button', { name: 'Salvar mapeamento de Clientes' }).click();
  await expect(page.getByText('Mapeamento salvo no banco de dados')).toBeVisible();

  await page.getByRole('button', { name: 'Sincronizar Dados' }).click();
  await expect(page.getByText('Sincronização concluída! 240 registros processados')).toBeVisible();
  await page.goto('/clientes?busca=7017');
  await expect(page.getByText(/São Bento 17/).first()).toBeVisible();
});

test('a partner reads products with the command that the documentation gives him', async ({
  page,
  request,
}) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/api-keys');
  await page.getByRole('button', { name: 'Gerar Nova Chave' }).click();
  await page.getByLabel('Nome da Chave').fill('Parceiro');
  await page.getByLabel('Produtos', { exact: true }).check();
  await page.getByRole('button', { name: 'Gerar Chave' }).click();
  // The key is taken while its dialog is open, as the request below needs it in its header.
  const key = await page.getByLabel('Chave', { exact: true }).inputValue();
  await page.keyboard.press('Escape');

  await page.getByRole('tab', { name: 'Documentação' }).click();
  const command = await page.getByRole('region', { name: 'Contar registros' }).locator('pre').innerText();
  // Takes the first quoted address out of the shown command. If there is none, the url is empty
  // and the request fails instead of the destructuring.
  const [, url = ''] = /"(http[^"]+)"/.exec(command) ?? [];
  // The documented command counts; changing its action to a query with a limit of one makes the
  // same address return a record.
  const answer = await request.get(url.replace('action=count', 'action=query&limit=1'), {
    headers: { 'X-API-Key': key },
  });
  // The comparison is with a whole array, so exactly one record must come, with a text as its
  // codigo.
  expect((await answer.json()).data).toEqual([expect.objectContaining({ codigo: expect.any(String) })]);
  await page.getByRole('tab', { name: 'Logs de Acesso' }).click();
  await expect(page.getByText('query produtos').first()).toBeVisible();
});

test('what an outside system posts to a webhook becomes customers', async ({ page, request }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/external-db?aba=webhooks');
  // One press takes no address away that outside systems use.
  await page.getByRole('button', { name: 'Excluir Cadastro do site' }).click();
  await page.getByRole('button', { name: 'Cancelar' }).click();
  await page.getByRole('button', { name: 'Editar Cadastro do site' }).click();
  await page.getByRole('tab', { name: 'Endpoint' }).click();
  const url = await page.getByLabel('URL do Webhook').inputValue();
  // The body is an array with one customer, which is why one written record and no errors are
  // expected.
  const answer = await request.post(url, { data: [{ codigo: 'SITE-77', nome: 'Quitanda da Ponte' }] });
  expect(await answer.json()).toMatchObject({ written: 1, errors: [] });
  await page.goto('/clientes?busca=SITE-77');
  await expect(page.getByText('Quitanda da Ponte').first()).toBeVisible();
});
