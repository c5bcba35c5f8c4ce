/*
 * Takes product 1001 from its cost to a published price table, and checks separately that a choice
 * made in a late list stays. The steps of the first test build on each other: the saved cost of
 * 12.00 feeds the simulator and the margin in the generated table, and that table is submitted and
 * approved before it is published. `choose` fills the pick lists in both the simulator and the
 * dialog, while `deed` runs an entry from the table's own menu.
 */
import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

test('a cost becomes a simulated price, a generated table, an approved one, and is published', async ({
  page,
}) => {
  test.setTimeout(120_000);
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/admin?section=ctu-custos&busca=1001');
  await page.getByRole('button', { name: /^Configurar CTU de/ }).click();
  await page.getByLabel(/^CMU/).fill('10');
  await page.getByLabel(/^CLU/).fill('2');
  // Setting the other parts to 0 makes the sum independent of what was saved before: 10 + 2 + 0 +
  // 0 + 0 + 0 = 12,00.
  for (const part of [/^CSU/, 'Custo Perda (R$)', 'Custo Estoque (R$)', 'Custo Prazo (R$)'])
    await page.getByLabel(part).fill('0');
  await expect(page.getByText('CTU Calculado:R$ 12,00')).toBeVisible();
  await page.getByRole('button', { name: 'Salvar CTU' }).click();
  await expect(page.getByText('CTU salvo com sucesso')).toBeVisible();

  await page.goto('/pricing?aba=simulador');
  // Waits for the first option before typing, since the keys go to whatever has the focus and the
  // list has to be there to take them. The `^` allows for a button whose name goes on after the
  // field's own. `field` becomes part of a pattern, so it must not contain characters that are
  // special there.
  const choose = async (field: string, text: string) => {
    await page.getByRole('button', { name: new RegExp(`^${field}`) }).click();
    const options = page.getByRole('listbox', { name: field });
    await options.getByRole('option').first().waitFor();
    await page.keyboard.type(text);
    await options.getByRole('option', { name: text }).first().click();
  };
  await choose('Produto', '1001');
  await choose('Política Comercial', 'Varejo');
  // At 13 only 1.00 is left above the cost of 12.00, and the price is blocked; at 30 there are
  // 18.00, and it is let through.
  await page.getByLabel('Preço de Venda (R$)').fill('13');
  await expect(page.getByText('BLOQUEADO')).toBeVisible();
  await page.getByLabel('Preço de Venda (R$)').fill('30');
  await expect(page.getByText('LIBERADO')).toBeVisible();

  await page.getByRole('tab', { name: 'Tabelas' }).click();
  await page.getByRole('button', { name: 'Gerar Tabela' }).click();
  await page.getByLabel('Nome da Tabela').fill('Varejo de verão');
  await choose('Política Comercial', 'Varejo');
  await choose('Regra Fiscal', 'MG');
  // The button that opened the dialog has the same name, so the search is limited to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Gerar Tabela' }).click();
  await expect(page.getByText(/^Tabela "Varejo de verão" criada com \d+ produtos$/)).toBeVisible();

  // Works only while the tab 'Tabelas' is showing, which is why the test goes back to it after the
  // approval and before 'Publicar'.
  const deed = async (name: string) => {
    await page.getByRole('button', { name: 'Ações de Varejo de verão' }).click();
    await page.getByRole('menuitem', { name }).click();
  };
  await deed('Editar Itens');
  const editor = page.getByRole('dialog');
  await editor.getByRole('searchbox').fill('1001');
  await editor.getByRole('button', { name: /^P. Alvo de/ }).click();
  // At a price of 24 the cost of 12.00 takes 50 %, so 100 − 50 − 26.05 leaves 23.95, shown with
  // one decimal as 24.0%.
  await editor.getByLabel('P. Alvo', { exact: true }).fill('24');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Item atualizado')).toBeVisible();
  // 12.00 of cost and 26.05 % of selling costs and taxes leave 23.95 %.
  await expect(editor.getByText('24.0%')).toBeVisible();
  await editor.getByRole('button', { name: 'Fechar', exact: true }).last().click();

  await deed('Enviar para Aprovação');
  await expect(page.getByText('Status atualizado com sucesso')).toBeVisible();
  await page.getByRole('tab', { name: 'Aprovações' }).click();
  await page.getByRole('button', { name: 'Aprovar Varejo de verão' }).click();
  await expect(page.getByText('Solicitação aprovada com sucesso')).toBeVisible();
  await page.getByRole('tab', { name: 'Tabelas' }).click();
  await deed('Publicar');
  await expect(
    page.getByRole('listitem').filter({ hasText: 'Varejo de verão' }).getByText('Publicado'),
  ).toBeVisible();
});

test('a policy chosen from a list that came late is not replaced by the first one', async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  // The function given to a Promise runs at once, so `send` is already the one that settles
  // `asked` when the route is set up. The empty function only gives the variable a value until
  // then.
  let send = () => {};
  const asked = new Promise<void>((answer) => {
    send = answer;
  });
  // Holds back the list of policies until `send()` is called, so the field is opened while its
  // options are still on their way.
  await page.route('**/rest/v1/pricing_politica_comercial*', async (route) => {
    await asked;
    await route.continue();
  });
  await page.goto('/pricing?aba=simulador');
  const field = page.getByRole('button', { name: /^Política Comercial/ });
  await field.click();
  send();
  await page.getByRole('option', { name: /^Varejo/ }).click();
  await expect(field).toContainText('Varejo');
});
