/*
 * Walks the console from which companies are made, set up and entered. The longest walk follows a
 * new company from its invitation to its first order, with the owner in a browser context apart
 * from the console. importFile loads one table at a time for him, and the order form then uses
 * those records. The other walks cover removing a member, an emptied setting, and entering a
 * company and leaving it again.
 */
import { expect, type Page } from '@playwright/test';
import { inviteCompany, openConsole, pick } from './openConsole';
import { addProduct, choose, showTab, total } from './orderForm';
import { ENTRY, PASSWORD, signIn } from './signIn';
import { test } from './test';

test.beforeEach(({ page }) => page.setViewportSize({ width: 1440, height: 900 }));

/**
 * Takes one CSV file through the import dialog and waits for its result before closing. The first
 * line is the header, so two lines must be reported as 1 record. The text has to be awaited, as
 * the next import starts right after.
 */
async function importFile(page: Page, table: string, lines: string[]) {
  await page.getByRole('button', { name: 'Importar Arquivo CSV' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.locator('input[type=file]').setInputFiles({
    name: `${table}.csv`,
    mimeType: 'text/csv',
    buffer: Buffer.from(lines.join('\n')),
  });
  await pick(page, 'Tabela de destino', table);
  // The second button carries the number of records in its name, hence the pattern.
  for (const step of ['Visualizar', /^Importar \d+ Registros/]) {
    await dialog.getByRole('button', { name: step }).click();
  }
  await expect(dialog.getByText(`${lines.length - 1} registros processados`)).toBeVisible();
  await dialog.getByText('Fechar', { exact: true }).click();
}

test('a company made in the console takes an order of what its invited owner loads from files', async ({
  page,
  browser,
}) => {
  // Replaces the usual limit with five minutes, for sign-up, seven imports and an order in one
  // walk.
  test.setTimeout(300_000);
  const name = `Distribuidora do Vale ${Date.now()}`;
  await openConsole(page);
  const invitation = await inviteCompany(page, name, 'CRM WhatsApp');
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Workspace' }).click();
  await expect(page.getByText('Selecione um tenant para gerenciar')).toBeVisible();

  // The invitation is opened in a fresh context, where the console's session doesn't exist.
  const owner = await (await browser.newContext()).newPage();
  await owner.goto(invitation);
  await owner.getByRole('button', { name: 'Vendedor' }).click();
  await owner.getByLabel('Nome Completo').fill('Dora Dona');
  await owner.getByLabel('Email').fill(`dora-${Date.now()}@vale.com.br`);
  await owner.getByLabel('Senha', { exact: true }).fill(PASSWORD);
  await owner.getByLabel('Confirmar Senha', { exact: true }).fill(PASSWORD);
  await owner.getByRole('button', { name: 'Criar Conta Vendedor' }).click();
  await expect(owner).toHaveURL(/:\d+\/$/, ENTRY);

  await owner.goto('/external-db?aba=files');
  await importFile(owner, 'Formas de Pagamento', ['codigo;descricao', '1;Boleto']);
  await importFile(owner, 'Condições de Pagamento', ['codigo;descricao;parcelas', '1;28 dias;1']);
  await importFile(owner, 'Tabelas de Preço', ['codigo;nome', '1;Varejo']);
  await importFile(owner, 'Produtos', ['codigo;nome;preco_base', '5001;Café Torrado 500g;8,50']);
  // The line points to product 5001 and price table 1 by their codes, so both files are loaded
  // before this one.
  await importFile(owner, 'Preços por Tabela', ['produto_id;tabela_preco_id;preco', '5001;1;8,50']);
  await importFile(owner, 'Vendedores', ['codigo;nome', '1;Dora Dona']);
  await importFile(owner, 'Clientes', ['codigo;razao_social;uf', '7001;Mercado Primeiro;SP']);

  await owner.goto('/pedidos');
  await owner.getByRole('button', { name: 'Novo Pedido' }).first().click();
  await choose(owner, 'Cliente', '7001');
  await choose(owner, 'Vendedor responsável', 'Dora');
  await showTab(owner, 'Itens');
  await addProduct(owner, '5001', '12');
  // 12 pieces at 8,50 make 102,00, which shows that the imported price was read with its decimal
  // comma.
  await expect(total(owner)).toContainText('102,00');
  await owner.getByRole('button', { name: 'Salvar', exact: true }).click();
  await owner.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(owner.getByText('Pedido criado com sucesso!')).toBeVisible();
});

test('nobody is removed from a company without a question', async ({ page }) => {
  await openConsole(page);
  await page.getByText('Outra Distribuidora').click();
  const remove = page.getByRole('button', { name: /^Remover / });
  await remove.first().click();
  const question = page.getByRole('dialog', { name: 'Remover membro?' });
  await expect(question).toContainText('perderá o acesso a Outra Distribuidora.');
  await question.getByRole('button', { name: 'Cancelar' }).click();
  await expect(question).toBeHidden();
  // Cancelling must leave the member in the list, not merely close the question.
  await expect(remove.first()).toBeVisible();
});

test('an emptied delay before orders go to the ERP is none', async ({ page }) => {
  await openConsole(page);
  await page.getByRole('button', { name: 'Workspace' }).click();
  await pick(page, 'Tenant', 'Outra Distribuidora');
  await page.getByRole('tab', { name: 'Configurações' }).click();
  await page.getByLabel('Atraso mínimo').clear();
  await page.getByRole('button', { name: 'Salvar Configurações' }).click();
  // The emptied field comes back as 0, so an empty text counts as no delay and not as a missing
  // value.
  await expect(page.getByLabel('Atraso mínimo')).toHaveValue('0');
});

test('whoever enters a company from the console works on its data alone, and finds his own again', async ({
  page,
}) => {
  // Each company begins with the whole app loaded anew.
  test.setTimeout(120_000);
  // The user signs in to his own company first, so that there is a session to find again at the
  // end.
  await signIn(page, 'admin@exemplo.com.br');
  await openConsole(page);
  await page.getByRole('button', { name: 'Workspace' }).click();
  await pick(page, 'Tenant', 'Outra Distribuidora');
  await page.getByRole('button', { name: 'Entrar como Admin' }).click();
  await expect(page.getByText('Gerenciando: Outra Distribuidora')).toBeVisible();
  await page.goto('/estoque');
  await expect(page.getByText('Ração para Cães 15kg')).toBeVisible();
  // The number matters as much as the name above: products of his own company mixed in would raise
  // it.
  await expect(page.getByText('3 produtos')).toBeVisible();

  await page.getByRole('button', { name: 'Sair do Modo Admin' }).click();
  await expect(page.getByRole('heading', { name: 'Tenants (Multi-Empresa)' })).toBeVisible();
  await page.getByRole('button', { name: 'Encerrar Sessão' }).click();
  await page.goto('/estoque');
  // His own company has a three-digit number of products. The anchor and the digits keep "3
  // produtos" of the other company from matching.
  await expect(page.getByText(/^\d{3} produtos/)).toBeVisible();
  await page.goto('/super-admin');
  // Ending the session must close the console too, so it asks for the password again.
  await expect(page.getByLabel('Senha Master')).toBeVisible();
});
