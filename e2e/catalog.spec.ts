/*
 * Walks the catalogue screens of an administrator: price tables, discount policies, combos and
 * stock. Most walks enter through openSection, which signs in and opens one admin section, and
 * openPrices builds on it to reach the rows of the first price table. Names made from the clock
 * keep new records apart from those of earlier runs. Several walks come back to a value after a
 * reload, a refused request or a change of view, to learn whether it was kept.
 */
import { readFileSync } from 'node:fs';
import { read, utils, write } from '@e965/xlsx';
import { expect, type Page } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

const openSection = async (page: Page, id: string) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto(`/admin?section=${id}`);
};

test('an administrator fills the price sheet of a new table and learns which line was wrong', async ({
  page,
}) => {
  const name = `Feira ${Date.now()}`;
  await openSection(page, 'tabelas');
  await page.getByRole('button', { name: 'Nova Tabela' }).click();
  await page.getByRole('textbox', { name: 'Código' }).fill(name);
  await page.getByRole('textbox', { name: 'Nome' }).fill(name);
  await page.getByRole('button', { name: 'Criar' }).click();
  await page.getByRole('button', { name: `Gerenciar preços de ${name}` }).click();
  await expect(page.getByText('Nenhum preço específico definido')).toBeVisible();

  // The wait begins before the click, since a download that starts at once would otherwise be
  // missed.
  const downloading = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Template' }).click();
  const template = await downloading;
  // A string pattern replaces the first space alone, which is enough for a name with one: "Feira
  // 17" gives template_precos_Feira_17.xlsx.
  expect(template.suggestedFilename()).toBe(`template_precos_${name.replace(' ', '_')}.xlsx`);

  const sheet = read(readFileSync(await template.path())).Sheets.Preços!;
  // The walk needs at least two products in the template, one for the good line and one for the
  // bad.
  const [first, second] = utils.sheet_to_json<{ codigo: string; nome: string }>(sheet);
  const book = utils.book_new();
  // Spreading the template's rows keeps their other columns, so just the price differs. 1.234,50
  // is a number in Brazilian notation, while "a combinar" is none; the import must store the first
  // and name the second by its code.
  utils.book_append_sheet(
    book,
    utils.json_to_sheet([
      { ...first, preco_tabela: '1.234,50' },
      { ...second, preco_tabela: 'a combinar' },
    ]),
  );
  await page.locator('input[type=file]').setInputFiles({
    name: 'precos.xlsx',
    mimeType: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    buffer: write(book, { type: 'buffer' }),
  });
  await expect(page.getByText('1 preço(s) importado(s) com sucesso!')).toBeVisible();
  await expect(page.getByRole('list', { name: 'Linhas não importadas' })).toContainText(
    `Código ${second!.codigo}: preço inválido`,
  );
  await expect(page.getByRole('listitem').filter({ hasText: first!.nome })).toContainText('1.234,50');
});

/**
 * Returns a locator, which is looked up anew at each use. The same rows can therefore still be
 * asked for after a reload, once the table has been opened again.
 */
async function openPrices(page: Page) {
  await page.setViewportSize({ width: 1440, height: 900 });
  await openSection(page, 'tabelas');
  await page
    .getByRole('button', { name: /^Gerenciar preços de/ })
    .first()
    .click();
  return page.getByRole('table', { name: 'Preços por produto' }).locator('tbody tr');
}

test('prices are typed down the column, and one that was refused waits in its row', async ({ page }) => {
  const rows = await openPrices(page);
  await rows
    .first()
    .getByRole('button', { name: /^Editar/ })
    .click();
  let changes = 0;
  // The method is compared first, so reading requests don't raise the count. The second PATCH is
  // answered with 403 without reaching the server, and the others go on as usual.
  await page.route('**/rest/v1/precos_produto*', (route) =>
    route.request().method() === 'PATCH' && ++changes === 2
      ? route.fulfill({ status: 403, json: { message: 'permission denied' } })
      : route.fallback(),
  );
  // The cents come from the clock, so a price seldom equals the one an earlier run stored: a time
  // ending in 07 gives 11,07, 22,07 and 33,07. Without padStart it would be 11,7.
  const cents = String(Date.now() % 100).padStart(2, '0');
  // No field is looked up here. Enter has to store the price and carry the focus to the next row,
  // or the next price would be typed in the wrong place.
  for (const price of [`11,${cents}`, `22,${cents}`, `33,${cents}`]) {
    await page.keyboard.type(price);
    await page.keyboard.press('Enter');
  }
  await expect(rows.nth(0)).toContainText(`R$ 11,${cents}`);
  await expect(rows.nth(1)).toContainText('Não salvo');
  await expect(rows.nth(2)).toContainText(`R$ 33,${cents}`);
  // Three times Enter led from the first row to the fourth, so two steps up reach the second,
  // whose price was refused. It must still hold what was typed.
  for (let step = 0; step < 2; step++) await page.keyboard.press('ArrowUp');
  await expect(rows.nth(1).getByLabel('Preço Tabela')).toHaveValue(`22,${cents}`);
  // The count is already past 2, so this attempt reaches the server.
  await page.keyboard.press('Enter');
  await expect(rows.nth(1)).not.toContainText('Não salvo');
  // After a reload the price can't come from the state of the page, so it must have been stored.
  await page.reload();
  await page
    .getByRole('button', { name: /^Gerenciar preços de/ })
    .first()
    .click();
  await expect(rows.nth(1)).toContainText(`R$ 22,${cents}`);
});

test('a price that is typed back is stored, also before the list has come anew', async ({ page }) => {
  const row = (await openPrices(page)).first();
  await row.getByRole('button', { name: /^Editar/ }).click();
  const field = row.getByLabel('Preço Tabela');
  const before = await field.inputValue();
  // A GET gets neither an answer nor a fallback and stays pending. The list thus keeps its old
  // prices, and the row has to know by itself what was stored last.
  await page.route('**/rest/v1/precos_produto*', (route) =>
    route.request().method() === 'GET' ? undefined : route.fallback(),
  );
  // Enters a price and answers with the body of the PATCH it caused. The wait is set up before
  // Enter, and ArrowUp then returns to the row that Enter left, ready for the next call.
  async function enter(price: string) {
    await field.fill(price);
    const written = page.waitForResponse((answer) => answer.request().method() === 'PATCH');
    await page.keyboard.press('Enter');
    await page.keyboard.press('ArrowUp');
    return (await written).json();
  }
  expect(await enter('99,90')).toMatchObject([{ preco: 99.9 }]);
  // The old price equals what the list still shows, yet it must be written, as the server holds
  // 99.9 by now. The comparison turns 12,50 into 12.5 and expects a price without a thousands
  // separator.
  expect(await enter(before)).toMatchObject([{ preco: Number(before.replace(',', '.')) }]);

  // The tick leaves the row to the list alone.
  await field.fill('88,80');
  await row.getByRole('button', { name: /^Salvar/ }).click();
  await expect(row).toContainText('R$ 88,80');
});

test('a volume discount is created, then given its tiers', async ({ page }) => {
  const name = `Volume ${Date.now()}`;
  await openSection(page, 'politicas');
  await page.getByRole('button', { name: 'Nova Política' }).click();
  await page.getByRole('textbox', { name: 'Nome' }).fill(name);
  await page.getByRole('radio', { name: 'Grupo' }).check();
  await page.getByRole('button', { name: /^Grupo/ }).click();
  await page.getByRole('option', { name: 'Refrigerantes' }).click();
  await page.getByRole('textbox', { name: 'Data Início' }).fill('01/01/2020');
  await page.keyboard.press('Tab');
  await page.getByRole('textbox', { name: 'Data Fim' }).fill('31/12/2099');
  await page.keyboard.press('Tab');
  await page.getByRole('button', { name: 'Salvar' }).click();

  // The policy isn't opened again after saving, so saving itself must lead on to the fields for
  // its tiers.
  await page.getByLabel('De (Qtd) da nova faixa').fill('10');
  await page.getByLabel('Desconto % da nova faixa').fill('5');
  await page.getByRole('button', { name: 'Adicionar faixa' }).click();
  await expect(page.getByRole('button', { name: 'Excluir faixa a partir de 10' })).toBeVisible();
  await page.getByRole('button', { name: 'Fechar' }).last().click();
  await expect(page.getByRole('listitem').filter({ hasText: name })).toContainText('1 faixa');
});

test('a combo that was switched off in the list is still off in its editor', async ({ page }) => {
  const name = `Kit ${Date.now()}`;
  await openSection(page, 'combos');
  await page.getByRole('button', { name: 'Novo Combo' }).click();
  await page.getByRole('textbox', { name: 'Código' }).fill(name);
  await page.getByRole('textbox', { name: 'Nome' }).fill(name);
  await page.getByRole('button', { name: /^Adicionar Produto/ }).click();
  await page.getByRole('combobox', { name: 'Buscar em Adicionar Produto' }).fill('1006');
  await page.getByRole('option', { name: /^1006 / }).click();
  await page.getByRole('button', { name: 'Criar Combo' }).click();

  const edit = page.getByRole('button', { name: `Editar ${name}` });
  const active = page.getByRole('switch', { name: 'Combo ativo' });
  // The editor is opened once while the combo is on. If it kept what it read then, the second
  // opening would show the old state.
  await edit.click();
  await expect(active).toBeChecked();
  await page.getByRole('button', { name: 'Cancelar' }).click();
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.getByRole('switch', { name }).press('Space');
  // The message is awaited so that the editor opens after the change has gone through.
  await expect(page.getByText('Status do combo atualizado!')).toBeVisible();
  await edit.click();
  await expect(active).not.toBeChecked();
});

test('counted stock stays while a search finds nothing and another view is shown', async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/estoque');
  // Clicks the label that holds the control of a view, not the control itself.
  const show = (view: string) =>
    page
      .locator('label')
      .filter({ has: page.getByLabel(view) })
      .click();
  await show('Digitação');
  const fields = page.getByRole('textbox', { name: /^Estoque disponível/ });
  await fields.first().fill('7');
  await page.keyboard.press('Enter');
  await expect(fields.nth(1)).toBeFocused();
  const search = page.getByPlaceholder('Buscar por nome, código ou categoria...');
  // Neither an empty result nor the change of view may drop the count, though the field that held
  // it leaves the screen.
  await search.fill('não existe');
  await expect(page.getByText('Nenhum produto encontrado')).toBeVisible();
  await search.fill('');
  await show('Lista');
  await show('Digitação');
  await expect(fields.first()).toHaveValue('7');
  await expect(page.getByText('1 produto(s) modificado(s)')).toBeVisible();
});

test('two administrators who change one product at the same time keep each other’s work', async ({
  browser,
}) => {
  // Each call makes a context of its own, so the two sign-ins don't share a session.
  const open = async () => {
    const page = await (await browser.newContext()).newPage();
    await signIn(page, 'admin@exemplo.com.br');
    await page.goto('/estoque?busca=1148');
    return page;
  };
  const edit = async (page: Page) => {
    await page.getByRole('button', { name: 'Editar' }).first().click();
    await expect(page.getByRole('dialog', { name: 'Editar Produto' })).toBeVisible();
  };
  const save = async (page: Page) => {
    await page.getByRole('button', { name: 'Salvar' }).click();
    await expect(page.getByRole('dialog')).toBeHidden();
  };
  // Both editors are open before either saves, so the second still holds the old price. Were its
  // save to write the whole form, it would put that price back over 77,70.
  const [first, second] = await Promise.all([open(), open()]);
  await edit(first);
  await edit(second);
  await first.getByLabel('Preço Base (R$)').fill('77,70');
  await second.getByLabel('Descrição', { exact: true }).fill('Lata nova');
  await save(first);
  await save(second);
  await second.reload();
  await edit(second);
  await expect(second.getByLabel('Preço Base (R$)')).toHaveValue('77,70');
  await expect(second.getByLabel('Descrição', { exact: true })).toHaveValue('Lata nova');
});
