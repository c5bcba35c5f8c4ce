/*
 * Walks one path through the BI screens as an administrator and ends it as a second user. A
 * question in plain words yields SQL, the saved query feeds a table widget on a new dashboard, and
 * the widget is then moved and widened. The name in team is given to the query and to the
 * dashboard, so later steps find what earlier ones made. The second user has a browser context of
 * his own, looks for the same dashboard and changes the period of another one.
 */
import { expect } from '@playwright/test';
import { signIn } from './signIn';
import { test } from './test';

// A single click or fill gives up after 15 seconds. test.slow() below triples the limit of the
// whole test and leaves this one as it is.
test.use({ actionTimeout: 15_000 });

test('a question becomes a query, a widget and a dashboard, whose period a viewer turns', async ({
  page,
  browser,
}) => {
  test.slow();
  // A repeated walk finds what the first one left.
  const team = `Equipe ${Date.now()}`;
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/bi');
  const menu = page.getByRole('navigation', { name: 'BI Analytics' });
  await menu.getByRole('button', { name: 'Editor SQL' }).click();
  await page.getByRole('button', { name: 'Gerar com IA' }).click();
  await page.getByLabel('O que você quer consultar?').fill('Vendas por vendedor nos últimos 30 dias');
  await page.getByRole('button', { name: 'Gerar Query' }).click();
  await expect(page.getByRole('textbox', { name: 'Consulta SQL' })).toContainText('current_date - 30');
  await page.getByRole('button', { name: /^Executar/ }).click();
  await expect(page.getByRole('cell', { name: 'João Pereira' })).toBeVisible();
  await page.getByRole('button', { name: 'Salvar' }).click();
  await page.getByLabel('Nome').fill(team);
  // The button that opened the dialog has the same name, so the search is kept to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Salvar' }).click();
  await expect(page.getByText('Query salva com sucesso')).toBeVisible();

  await menu.getByRole('button', { name: 'Dashboards' }).click();
  await page.getByRole('button', { name: 'Novo Dashboard' }).click();
  await page.getByLabel('Nome').fill(team);
  await page.getByRole('switch').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Criar Dashboard' }).click();
  await page.getByRole('button', { name: new RegExp(`^${team}`) }).click();
  await page.getByRole('button', { name: 'Adicionar Widget' }).click();
  const wizard = page.getByRole('dialog');
  await wizard.getByRole('button', { name: /^Tabela/ }).click();
  await wizard.getByRole('button', { name: 'Próximo' }).click();
  await wizard.getByLabel('Nome do Widget').fill('Vendas de cada um');
  await wizard.getByText('Salvas', { exact: true }).click();
  await wizard.getByLabel('Selecionar Query').click();
  await page.getByRole('option', { name: team }).click();
  await wizard.getByRole('button', { name: 'Testar Query' }).click();
  await wizard.getByRole('button', { name: 'Próximo' }).click();
  await wizard.getByRole('button', { name: 'Adicionar Widget' }).click();
  const widget = page.getByRole('region', { name: 'Vendas de cada um' });
  await expect(widget.getByRole('cell', { name: 'João Pereira' })).toBeVisible();

  // What was moved stays where it was put, also for whoever comes later.
  await widget.hover();
  await page.getByRole('button', { name: 'Mover para a direita' }).click();
  await page.getByRole('button', { name: 'Mover para a direita' }).click();
  await page.getByRole('button', { name: 'Aumentar largura' }).click();
  await page.getByRole('button', { name: 'Ações de Vendas de cada um' }).click();
  await page.getByRole('menuitem', { name: 'Editar' }).click();
  // Two moves end at column 2 and one widening at width 7, so the form has to read the layout that
  // the buttons changed.
  await expect(page.getByLabel('Coluna (X)')).toHaveValue('2');
  await expect(page.getByLabel('Largura (W)')).toHaveValue('7');

  const context = await browser.newContext({ baseURL: new URL(page.url()).origin });
  const viewer = await context.newPage();
  await signIn(viewer, 'vendedor@exemplo.com.br');
  await viewer.goto('/bi');
  await expect(viewer.getByRole('button', { name: new RegExp(`^${team}`) })).toBeVisible();
  await viewer.getByRole('button', { name: /^Vendas da distribuidora/ }).click();
  const sales = viewer.getByRole('region', { name: 'Vendas', exact: true });
  await expect(sales).toContainText('R$');
  const before = await sales.locator('strong').textContent();
  // Checked once the figure is there, as a page still loading would lack the button too.
  await expect(viewer.getByRole('button', { name: 'Parâmetro' })).toHaveCount(0);
  await viewer.getByLabel(/^Período/).click();
  await viewer.getByRole('button', { name: 'Mês passado' }).click();
  // This asks just for a different text, so the sample must sell different sums in the two
  // periods.
  await expect(sales.locator('strong')).not.toHaveText(before!);
  await expect(sales).toContainText('R$');
  await context.close();
});
