/*
 * Takes two companies from empty to their first order, and checks that a rule saves itself while
 * it is typed. In the first test an existing company is filled from a JSON file, and a seller who
 * registers himself is linked and approved. In the second the company is made in the console and
 * its owner follows the hints of the empty screens as far as a delivered order and the leader's
 * page. Both share `backupFor` and `importBackup`. Office and seller work in separate browser
 * contexts, and each waits for what the other has saved.
 */
import { randomUUID } from 'node:crypto';
import { expect, type Page } from '@playwright/test';
import { inviteCompany, openConsole, pick } from './openConsole';
import { addProduct, choose, showTab } from './orderForm';
import { PASSWORD, signIn } from './signIn';
import { test } from './test';

/**
 * Pads the place to twelve digits, so 7 ends in 000000000007. The ids are the same in each run.
 */
const idOf = (place: number) => `b0000000-0000-4000-8000-${String(place).padStart(12, '0')}`;

/** What the office brings along from another system. */
const backupFor = (idOf: (place: number) => string) => ({
  vendedores: [{ id: idOf(1), codigo: '1', nome: 'Vera Vendas' }],
  tabelas_preco: {
    tabelas: [{ id: idOf(2), codigo: '1', nome: 'Varejo' }],
    precos: [{ id: idOf(3), produto_id: idOf(4), tabela_preco_id: idOf(2), preco: 8.5 }],
  },
  formas_pagamento: [{ id: idOf(5), codigo: '1', descricao: 'Boleto' }],
  condicoes_pagamento: [{ id: idOf(6), codigo: '1', descricao: '28 dias', parcelas: 1 }],
  produtos: [{ id: idOf(4), codigo: '5001', nome: 'Café Torrado 500g', preco_base: 8.5 }],
  clientes: [{ id: idOf(7), codigo: '7001', razao_social: 'Mercado Primeiro', uf: 'SP' }],
  clientes_vendedores: [{ id: idOf(8), cliente_id: idOf(7), vendedor_id: idOf(1) }],
});

/**
 * `records` is the number of entries in all lists together, with price tables and prices counted
 * separately. For `backupFor` as it stands that is eight: seller, table, price, form of payment,
 * condition, product, customer and link. The dialog is closed at the end so that it does not cover
 * the next step.
 */
async function importBackup(page: Page, backup: object, records: number) {
  await page.getByRole('button', { name: 'Importar JSON (Dump)' }).click();
  await page.locator('input[accept=".json"]').setInputFiles({
    name: 'dados.json',
    mimeType: 'application/json',
    buffer: Buffer.from(JSON.stringify(backup)),
  });
  await page.getByRole('button', { name: 'Iniciar Importação' }).click();
  await expect(page.getByText(`Importação concluída! ${records} registros importados.`)).toBeVisible();
  await page.getByRole('dialog').getByText('Fechar', { exact: true }).click();
}

test('an empty company takes its first order on the day on which it is set up', async ({ page, browser }) => {
  test.setTimeout(120_000);
  await page.setViewportSize({ width: 1440, height: 900 });
  await signIn(page, 'admin@nova.com.br');
  await page.goto('/admin');
  await page.getByLabel('Razão Social').fill('Nova Distribuidora Ltda');
  await page.getByRole('button', { name: 'Salvar Configurações' }).click();
  await expect(page.getByText('Dados salvos')).toBeVisible();

  await importBackup(page, backupFor(idOf), 8);

  // A context of its own keeps the seller's session apart from the administrator's, so both can
  // stay signed in.
  const seller = await (await browser.newContext()).newPage();
  const email = `vera-${Date.now()}@nova.com.br`;
  await seller.goto('/auth');
  await seller.getByRole('button', { name: 'Vendedor' }).click();
  await seller.getByLabel('Nome Completo').fill('Vera Vendas');
  // The company's code is read from the administrator's page, which must therefore still be
  // showing it at this point.
  await seller.getByLabel('Código da Empresa').fill(await page.locator('code').innerText());
  await seller.getByLabel('Email').fill(email);
  await seller.getByLabel('Senha', { exact: true }).fill(PASSWORD);
  await seller.getByLabel('Confirmar Senha', { exact: true }).fill(PASSWORD);
  await seller.getByRole('button', { name: 'Criar Conta Vendedor' }).click();
  await expect(seller.getByRole('heading', { name: 'Aguardando Aprovação' })).toBeVisible();

  await page.getByRole('button', { name: 'Equipe de Vendas' }).click();
  await page.getByRole('link', { name: 'Vendedores' }).click();
  await page.getByRole('button', { name: /Vera Vendas/ }).click();
  // Both wordings are accepted, here and in the dialog: with fixed ids, a repeated run may find
  // this seller linked already.
  await page.getByRole('button', { name: /^(Vincular|Gerenciar)/ }).click();
  await page.getByLabel(/email/i).last().fill(email);
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^(Vincular|Alterar Vínculo)$/ })
    .click();
  await expect(page.getByText('Vendedor vinculado', { exact: true })).toBeVisible();
  // Linking alone does not let the seller in; his login has to be approved as well.
  await page.goto('/admin?section=usuarios');
  await page
    .getByRole('row', { name: email })
    .getByRole('button', { name: /^Aprovar/ })
    .click();

  // Nobody touches the seller's page here: it has to leave the waiting screen by itself after the
  // approval.
  await expect(seller).toHaveURL('/', { timeout: 15_000 });
  await seller.getByRole('link', { name: 'Pedidos', exact: true }).click();
  await seller.getByRole('button', { name: 'Novo Pedido' }).first().click();
  // The customer and product codes are those of the imported file, so the order proves that the
  // import can be used.
  await choose(seller, 'Cliente', '7001');
  await showTab(seller, 'Itens');
  await addProduct(seller, '5001', '12');
  await seller.getByRole('button', { name: 'Salvar', exact: true }).click();
  await seller.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(seller.getByText('Pedido criado com sucesso!')).toBeVisible();
});

test('a company made in the console reaches its first delivered order, a goal and a leader’s page', async ({
  page,
  browser,
}) => {
  test.setTimeout(150_000);
  // This limit holds for actions such as clicks and fills. The `expect` checks keep their own.
  page.setDefaultTimeout(12_000);
  await page.setViewportSize({ width: 1440, height: 900 });
  // Goes into the company's name and both email addresses, so that a repeated run does not collide
  // with an earlier one.
  const mark = Date.now();
  const name = `Distribuidora do Vale ${mark}`;
  await openConsole(page);
  const invitation = await inviteCompany(page, name, 'Liderança');

  const size = { viewport: { width: 1440, height: 900 } };
  const owner = await (await browser.newContext(size)).newPage();
  owner.setDefaultTimeout(12_000);
  const ownerEmail = `dora-${mark}@vale.com.br`;
  // The invitation is an address that already belongs to the new company, so no company code is
  // filled in, unlike in the first test.
  await owner.goto(invitation);
  await expect(owner.getByRole('heading', { name })).toBeVisible();
  await owner.getByRole('button', { name: 'Vendedor' }).click();
  await owner.getByLabel('Nome Completo').fill('Dora Dona');
  await owner.getByLabel('Email').fill(ownerEmail);
  await owner.getByLabel('Senha', { exact: true }).fill(PASSWORD);
  await owner.getByLabel('Confirmar Senha', { exact: true }).fill(PASSWORD);
  await owner.getByRole('button', { name: 'Criar Conta Vendedor' }).click();
  // The port followed by a lone slash is the start page: the owner gets there without waiting for
  // approval.
  await expect(owner).toHaveURL(/:\d+\/$/);
  // Finds the hint by the text of its link inside an alert. It is looked up anew at each call, so
  // it serves for one missing thing after another.
  const nextStep = (deed: string) => owner.getByRole('alert').getByRole('link', { name: deed });

  // Each empty screen leads to what is missing next.
  await expect(nextStep('Cadastrar vendedores')).toBeVisible();
  const sellerEmail = `vera-${mark}@vale.com.br`;
  // The company is new in each run, so its records get new ids, too. Places 1 to 8 go to the
  // backup and 9 to the owner's own seller record, hence ten.
  const ids = Array.from({ length: 10 }, () => randomUUID());
  const backup = backupFor((place) => ids[place]!);
  await owner.goto('/admin');
  // Still eight records: a second seller comes in and the link between customer and seller goes
  // out. Without that link the start page has to ask who serves the customer. The email addresses
  // tie the sellers to logins, the owner's present one and the one that Vera gets later. The state
  // is written out as "São Paulo" here, where the first test has "SP".
  await importBackup(
    owner,
    {
      ...backup,
      vendedores: [
        { ...backup.vendedores[0], email: sellerEmail },
        { id: ids[9], codigo: '2', nome: 'Dora Dona', email: ownerEmail },
      ],
      clientes: [{ ...backup.clientes[0], codigo: 'CLI001', uf: 'São Paulo', status: 'Ativo' }],
      clientes_vendedores: [],
    },
    8,
  );

  await owner.goto('/');
  await nextStep('Dizer quem atende cada cliente').click();
  await owner.getByRole('button', { name: 'Vincular a Vendedor' }).click();
  await pick(owner, 'Vendedor', 'Vera');
  await owner.getByRole('dialog').getByRole('button', { name: 'Vincular', exact: true }).click();
  await expect(owner.getByRole('dialog')).toHaveCount(0);

  // Dora becomes a manager first and is then chosen as Vera's superior. This puts Vera's sales on
  // the leader's page that is read at the end.
  await owner.goto('/admin?section=estrutura-comercial');
  await owner.getByRole('button', { name: 'Cargo de Dora Dona' }).click();
  await owner.getByRole('menuitem', { name: 'Gerente' }).click();
  await owner.getByRole('button', { name: 'Ações de Vera Vendas' }).click();
  await owner.getByRole('menuitem', { name: 'Vincular a superior' }).click();
  await owner.getByRole('button', { name: /^Superior/ }).click();
  await owner.getByRole('option', { name: /Dora/ }).click();
  await owner.getByRole('button', { name: 'Vincular', exact: true }).click();
  await expect(owner.getByText('Vínculo criado')).toBeVisible();

  // The goal comes before the login, and follows Vera when she gets one.
  await owner.goto('/');
  await nextStep('Definir as metas do mês').click();
  await owner.getByRole('button', { name: 'Nova Meta' }).click();
  await owner
    .getByRole('dialog')
    .getByLabel(/^Vendedor/)
    .click();
  await owner.getByRole('option', { name: /Vera Vendas · ainda sem login/ }).click();
  // Twice the order that follows: 12 × 8,50 = 102, so the goal will be half reached.
  await owner.getByLabel('Valor da Meta (R$)').fill('204');
  await owner.getByRole('button', { name: 'Salvar', exact: true }).click();
  await expect(owner.getByText('Meta criada com sucesso')).toBeVisible();
  await owner.goto('/admin?section=usuarios');
  await owner.getByRole('button', { name: 'Novo', exact: true }).click();
  const login = owner.getByRole('dialog');
  await login.getByLabel('Nome').fill('Vera Vendas');
  // Has to be the address given in the import, since the goal set before belongs to that seller.
  await login.getByLabel('Email').fill(sellerEmail);
  await login.getByLabel('Senha', { exact: true }).fill(PASSWORD);
  await login.getByLabel('Confirmar Senha').fill(PASSWORD);
  await login.getByRole('button', { name: 'Criar Usuário' }).click();
  await expect(owner.getByText('Usuário criado com sucesso')).toBeVisible();

  const seller = await (await browser.newContext()).newPage();
  await signIn(seller, sellerEmail);
  // Nothing is sold yet, so the whole goal is missing. That it shows at all proves that it found
  // its way to the new login.
  await expect(seller.getByText('Faltam R$ 204,00')).toBeVisible();
  await seller.goto('/pedidos');
  await seller.getByRole('button', { name: 'Novo Pedido' }).first().click();
  await choose(seller, 'Cliente', 'CLI001');
  await showTab(seller, 'Itens');
  await addProduct(seller, '5001', '12');
  await seller.getByRole('button', { name: 'Salvar', exact: true }).click();
  await seller.getByRole('button', { name: 'Salvar e Enviar' }).click();
  await expect(seller.getByText('Pedido criado com sucesso!')).toBeVisible();

  await owner.goto('/pedidos');
  await owner
    .getByRole('button', { name: /Mercado Primeiro/ })
    .first()
    .click();
  const order = owner.getByRole('dialog').first();
  // The button of a state disappears once the order has reached it, and waiting for that keeps the
  // next click from coming too early. "Entregue" is the one state here that asks for no
  // confirmation.
  for (const state of ['Aprovado', 'Em trânsito', 'Entregue']) {
    await order.getByRole('button', { name: state, exact: true }).click();
    if (state !== 'Entregue') await owner.getByRole('button', { name: 'Confirmar' }).click();
    await expect(order.getByRole('button', { name: state, exact: true })).toHaveCount(0);
  }

  // What the night's run does, asked for by day.
  await owner.goto('/relatorios');
  await expect(owner.getByText('Ainda não calculado').first()).toBeVisible();
  await owner.getByRole('button', { name: 'Atualizar agora' }).click();
  // The reports' figures have to be calculated before the leader's page is read below.
  await expect(owner.getByText('Ainda não calculado')).toHaveCount(0, { timeout: 20_000 });

  await owner.goto('/lideranca');
  const team = owner.getByRole('main');
  // The order of 12 × 8,50 is 102, and 102 of 204 is 50 %.
  await expect(team).toContainText('R$ 102');
  await expect(team).toContainText('50%');
});

test('a rule is saved while it is typed, and its field keeps the focus', async ({ page }) => {
  await signIn(page, 'admin@exemplo.com.br');
  await page.goto('/admin?section=regras-venda');
  const visit = page.getByLabel('Tempo médio de visita por cliente (minutos)');
  await visit.fill('');
  // The pause between the keys leaves time for a save after the "4". If that save took the focus
  // away or reset the field, the "5" would be lost.
  await visit.pressSequentially('45', { delay: 300 });
  await expect(page.getByText('Salvo', { exact: true })).toBeVisible();
  await expect(visit).toBeFocused();
  await page.getByLabel('Exigir geolocalização no pedido').click({ force: true });
  // One "Salvo" for each of the two rules, so the first must still be in sight.
  await expect(page.getByText('Salvo', { exact: true })).toHaveCount(2);
  // After a reload the value can only come from what was stored, not from what was typed.
  await page.reload();
  await expect(visit).toHaveValue('45');

  // A second click puts the switch back as it was, so that later orders meet the same rule as
  // before.
  await page.getByLabel('Exigir geolocalização no pedido').click({ force: true });
  await expect(page.getByText('Salvo', { exact: true })).toBeVisible();
});
