/*
 * Sends SQL straight to the database under the logins of customers, salespeople, leaders and
 * administrators, and checks that its own rules refuse or allow it. The setup collects ids that a
 * forger might know, `known` splices them into statements, and `attempt` runs a statement, rolls
 * it back and reports a row count or an error code. The long tables of cases therefore don't
 * influence one another. What goes through `db.exec` and `db.query` directly does stay, so some
 * later tests depend on settings that they first put right. The last cases concern the declaration
 * of rights for new tables.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { fillSample } from '../sample';
import { type Database, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

const seller = 'vendedor@exemplo.com.br';
/**
 * A second salesperson for cases that need another login. The colleague whose rows end up in
 * `private.known` is whichever one the query finds, not necessarily this one.
 */
const colleague = 'fernanda@exemplo.com.br';
const customer = 'cliente@exemplo.com.br';
const admin = 'admin@exemplo.com.br';
const leader = 'lider@exemplo.com.br';

let db: Database;
/**
 * Login ids by full address; `attempt` puts them into the claims as `sub`.
 */
const logins: Record<string, string> = {};
beforeAll(async () => {
  db = await createTestDatabase({ fill: fillSample });
  const { rows } = await db.query<{ id: string; email: string }>('select id, email from auth.users');
  for (const { id, email } of rows) logins[email] = id;
  // What a forger may know: ids of rows that he does not see, or may not touch.
  await db.exec(`
    insert into crm_companies (tenant_id, name)
    select tenant_id, 'CRM' from vendedores where user_id = '${logins[seller]}';
    create table private.known as
    select v.id as seller, v.user_id as staff_login, (select id from crm_companies limit 1) as crm_company,
      c.id as colleagues_customer, o.id as colleagues_order, own.id as own_customer,
      (select b.id from boletos b limit 1) as bill,
      (select p.id from produtos p where p.tenant_id <> v.tenant_id limit 1) as foreign_product,
      (select m.user_id from tenant_members m where m.tenant_id <> v.tenant_id limit 1) as foreign_login
    from vendedores v
    join vendedores other on other.tenant_id = v.tenant_id and other.id <> v.id and other.cargo = 'vendedor'
    join clientes c on c.vendedor_id = other.id
    join pedidos o on o.vendedor_id = other.id and o.digitado_por_user_id is distinct from v.user_id
    join clientes own on own.vendedor_id = v.id
    where v.user_id = '${logins[seller]}'
    limit 1;
    grant select on private.known to authenticated;`);
  // As after an import: the record alone tells who serves the customer. And a request that waits for an answer.
  await db.exec(`
    insert into clientes (tenant_id, codigo, razao_social, vendedor_id)
    select v.tenant_id, 'IMPORTADO', 'Importado', v.id from vendedores v
    where v.tenant_id = (select tenant_id from vendedores where user_id = '${logins[seller]}')
      and v.cargo = 'vendedor' and v.ativo and v.user_id <> '${logins[seller]}' limit 1;
    insert into chamados_aprovacoes (chamado_id, tipo_aprovacao, solicitante_id, valor_referencia)
    select c.id, 'valor', '${logins[leader]}', 100 from chamados_operacionais c
    where c.tenant_id = (select tenant_id from vendedores where user_id = '${logins[seller]}') limit 1`);
  // This table is filled by a query of many joins that could come back empty or with gaps if the
  // sample data changed.
  const { rows: all } = await db.query<object>('select * from private.known');
  // An id that is null would match no row, and the forged request would then look refused without
  // having been tried. The `{ nobody: null }` makes a missing row fail in the same way.
  expect(Object.values(all[0] ?? { nobody: null })).not.toContain(null);
});
afterAll(() => db?.close());

/** How many rows the statement saw or changed, or the code of its refusal; nothing of it stays. */
const attempt = (email: string, sql: string) =>
  withClaims(db, { sub: logins[email] }, 'authenticated', async (tx) => {
    // A refusal rejects the query and leaves `withClaims` as an error; the handler at the end
    // turns it into its SQLSTATE, or into the error's text when there is no code.
    const result = await tx.query(sql);
    // Undone before the result is returned, so the same insert can be tried by several logins
    // without running into its own earlier row.
    await tx.rollback();
    // Changed rows are counted for writes and returned rows for reads. A `select` without columns
    // still returns one empty row for each match, so it can be counted too.
    return result.affectedRows || result.rows.length;
  }).catch((error: { code?: string }) => error.code ?? String(error));

/**
 * The name becomes part of the SQL text, so it must be a literal column name of `private.known`.
 * The subselect runs with the rights of whoever sends the statement, which is why the setup grants
 * reading that table.
 */
const known = (name: string) => `(select ${name} from private.known)`;

// Each case gives a description, the login and the statement. Accepted outcomes are 0 rows, 42501
// (insufficient privilege), 23503 (foreign key violation) and P0002 (no data found). Any other
// code fails, so a mistyped column (42703) doesn't pass for a refusal. Since 0 counts as refused,
// a new case has to aim at rows that exist; ids from `private.known` are checked for that in the
// setup. Many updates have no condition on purpose: a single changed row is enough to fail the
// test.
test.each([
  ['a customer raises his credit limit', customer, 'update clientes set limite_credito = 1000000'],
  [
    'a customer chooses his price table',
    customer,
    'update clientes set tabela_preco_id = (select tabela_preco_id from clientes limit 1)',
  ],
  ['a customer sets sales goals', customer, 'update metas_vendas set valor_meta = 1'],
  ['a customer sets FLEX balances', customer, 'update flex_account set current_balance = 1000000'],
  ['a customer calls his order invoiced', customer, `update pedidos set status = 'invoiced'`],
  [
    'a customer makes himself administrator of the CRM',
    customer,
    `insert into crm_company_members (company_id, user_id, role) select crm_company, auth.uid(), 'admin' from private.known`,
  ],
  ['a customer reads costs', customer, 'select custo from produtos'],
  ['a customer reads margins', customer, 'select margem from precos_produto'],
  ['a customer reads commissions', customer, 'select comissao_percentual from vendedores'],
  [
    "a salesperson reads his colleagues' commissions",
    seller,
    'select comissao_percentual from vendedores where comissao_percentual is not null',
  ],
  [
    'a customer reads why his orders wait, and with what words they were approved',
    customer,
    `select from pedidos where num_nonnulls(motivos_espera, motivo_aprovacao) > 0
     union all select from historico_aprovacoes`,
  ],
  ['a customer reads ceilings', customer, 'select percentual_desconto from desconto_maximo_vendedor'],
  [
    'a customer reads how the company sells',
    customer,
    'select limite_flexibilidade_preco from empresa_configuracoes',
  ],
  [
    'a customer reads other customers',
    customer,
    'select from clientes where id <> all (my_customer_ids()) union all select from profiles where id <> auth.uid()',
  ],
  [
    'a customer changes products through what he reads',
    customer,
    'update portal_produtos set preco_base = 0.01',
  ],
  [
    'a customer tells staff something of his own',
    customer,
    `insert into notificacoes (usuario_id, titulo) select staff_login, 'Clique aqui' from private.known`,
  ],
  [
    "a salesperson takes a colleague's customer",
    seller,
    `update clientes set vendedor_id = ${known('seller')} where id = ${known('colleagues_customer')}`,
  ],
  [
    'a salesperson hands a customer on without approval',
    seller,
    `update clientes set vendedor_id = (select id from vendedores where id <> ${known('seller')} limit 1)
     where id = ${known('own_customer')}`,
  ],
  [
    "a salesperson links a colleague's customer to himself",
    seller,
    `insert into clientes_vendedores (cliente_id, vendedor_id) select colleagues_customer, seller from private.known`,
  ],
  [
    "a salesperson takes a colleague's order",
    seller,
    `update pedidos set vendedor_id = ${known('seller')} where id = ${known('colleagues_order')}`,
  ],
  [
    "a salesperson deletes a colleague's order",
    seller,
    `delete from pedidos where id = ${known('colleagues_order')}`,
  ],
  [
    "a salesperson rewrites a colleague's order",
    seller,
    `select update_pedido_com_itens(colleagues_order, '{}', '[{}]') from private.known`,
  ],
  [
    'a salesperson unblocks a customer',
    seller,
    `update clientes set status = 'bloqueado' where id = ${known('own_customer')}`,
  ],
  [
    'a salesperson clears what a customer owes',
    seller,
    `update clientes set saldo_devedor = -1 where id = ${known('own_customer')}`,
  ],
  [
    "a salesperson takes a colleague's code, and with it his campaigns",
    seller,
    `update vendedores set codigo = 'X' where user_id = auth.uid()`,
  ],
  [
    "a salesperson opens a ticket in a colleague's name",
    seller,
    `insert into chamados_operacionais (titulo, setor_destino, usuario_solicitante_id)
     select 'x', 'financeiro', user_id from vendedores where user_id <> auth.uid() limit 1`,
  ],
  [
    'a salesperson changes a prospect that was approved',
    seller,
    `update clientes_prospeccao set cnpj = '1' where status = 'aprovado'`,
  ],
  ['a salesperson changes what a contact accepted', seller, 'update crm_proposals set total_value = 1'],
  [
    'a shop changes what its customer agreed to pay',
    customer,
    'update vitrine_pedidos set total = total + 1',
  ],
  [
    "a salesperson is linked to another company's login",
    admin,
    `insert into vendedores (codigo, nome, user_id) select 'X', 'X', foreign_login from private.known`,
  ],
  ['a salesperson deletes a bill', seller, `delete from boletos where id = ${known('bill')}`],
  [
    'a salesperson raises the limit of a customer who is not his',
    seller,
    `update clientes set limite_credito = 1000000 where id = ${known('colleagues_customer')}`,
  ],
  [
    'a leader fills his own FLEX balance',
    leader,
    `select process_flex_transaction(tenant_id, id, null, null, 'ADJUSTMENT', 0, 0, 0, 1, 1000) from clientes limit 1`,
  ],
  [
    "a salesperson rewrites a promoter's visit",
    colleague,
    `update visitas set observacoes = 'Nada encontrado'`,
  ],
  [
    "a salesperson records a visit in a promoter's name",
    colleague,
    'insert into visitas (cliente_id, promotor_id) select cliente_id, promotor_id from visitas limit 1',
  ],
  [
    'a salesperson takes a customer whose record alone names a colleague',
    seller,
    `insert into clientes_vendedores (cliente_id, vendedor_id)
     select id, ${known('seller')} from clientes where codigo = 'IMPORTADO'`,
  ],
  [
    'a leader approves what he asked for',
    leader,
    `insert into chamados_aprovacoes (chamado_id, tipo_aprovacao, aprovador_id)
     select id, 'valor', auth.uid() from chamados_operacionais limit 1`,
  ],
  [
    'a leader answers a request of his own that names nobody',
    leader,
    `update chamados_aprovacoes set status = 'aprovada' where solicitante_id = auth.uid()`,
  ],
  [
    'an approver raises the amount that he approves',
    admin,
    `update chamados_aprovacoes set status = 'aprovada', valor_referencia = 99999 where solicitante_id <> auth.uid()`,
  ],
  ['a salesperson deletes what was said in a ticket', seller, 'delete from chamados_mensagens'],
  [
    'a leader rewrites what he has said in a ticket',
    leader,
    `update chamados_mensagens set mensagem = 'Nunca disse isso' where usuario_id = auth.uid()`,
  ],
  [
    'a salesperson lowers the prices of a proposal that was sent',
    seller,
    `update crm_proposals set content = jsonb_set(content, '{items,0,unit_price}', '0.01')
     where status <> 'draft' and content #> '{items,0}' is not null`,
  ],
  ['a salesperson writes products', seller, 'update produtos set preco_base = 1'],
  ['a salesperson writes stock', seller, 'update produtos set estoque_disponivel = 1'],
  ['a salesperson writes prices', seller, 'update precos_produto set preco = 1'],
  ['a salesperson writes the price of a box', seller, 'update produtos_unidades set preco = 0.5'],
  ['a salesperson fills a box with less', seller, 'update produtos_unidades set fator_conversao = 0.1'],
  [
    'a salesperson replaces prices by the procedure for lists',
    seller,
    `select trocar_linhas('precos_produto', 'produto_id', produto_id, '[]') from precos_produto limit 1`,
  ],
  [
    'a customer replaces the lines of his order by the procedure for lists',
    customer,
    `select trocar_linhas('itens_pedido', 'pedido_id', pedido_id, '[]') from itens_pedido limit 1`,
  ],
  ['a salesperson reads how orders go to the ERP', seller, 'select 1 from private.begin_erp_exports($${}$$)'],
  [
    'a customer reads what an order costs the FLEX budget',
    customer,
    'select flex_custos_pedido(id) from pedidos limit 1',
  ],
  [
    'a salesperson lets himself sell to debtors',
    seller,
    'update configuracoes set bloquear_cliente_inadimplente = false',
  ],
  [
    'a salesperson gives a delivered order another day',
    seller,
    `update pedidos set data_pedido = now() where status = 'delivered' and vendedor_id = ${known('seller')}`,
  ],
  [
    'a salesperson gives a delivered order another customer',
    seller,
    `update pedidos set cliente_id = (select id from clientes where id <> pedidos.cliente_id limit 1)
     where status = 'delivered' and vendedor_id = ${known('seller')}`,
  ],
  [
    'a salesperson deletes his ticket, with the answers that he got',
    seller,
    'delete from chamados_operacionais',
  ],
  [
    'a salesperson adds a remark past whoever has to read it',
    seller,
    `update pedidos set observacoes = 'Entregar o dobro' where vendedor_id = ${known('seller')}`,
  ],
  [
    "a salesperson deletes a colleague's plan",
    seller,
    `delete from roteiros where vendedor_id <> ${known('seller')} and criado_por is distinct from auth.uid()`,
  ],
  [
    'a customer takes back what an order cost his salesperson',
    customer,
    'select reverse_pedido_flex(id) from pedidos limit 1',
  ],
  [
    'typed SQL calls a step of saving an order',
    seller,
    `select private.write_order_lines(null::pedidos, '[]')`,
  ],
  [
    "a price names another company's product",
    admin,
    `insert into precos_produto (tabela_preco_id, produto_id, preco)
     select (select id from tabelas_preco limit 1), foreign_product, 1 from private.known`,
  ],
  [
    "a customer's access is given to another company's login",
    admin,
    `insert into clientes_usuarios (cliente_id, user_id) select own_customer, foreign_login from private.known`,
  ],
  [
    "a combo of this company holds another's product",
    admin,
    `insert into combos_itens (combo_id, produto_id)
     select (select id from combos limit 1), foreign_product from private.known`,
  ],
])('%s: refused', async (_what, who, sql) => {
  // Nothing found, no right, or no such row for him.
  expect([0, '42501', '23503', 'P0002']).toContain(await attempt(who, sql));
});

// The counterpart of the table above: rules that refused everything would pass there and fail
// here. Several cases touch the same tables as forbidden ones, such as the credit limit of one's
// own customer or the default unit of a product, and so mark where the line runs.
test.each([
  [
    'a salesperson keeps his own customers',
    seller,
    `update clientes set limite_credito = 5000 where id = ${known('own_customer')}`,
  ],
  [
    'a salesperson says which unit is offered first',
    seller,
    'update produtos_unidades set unidade_padrao = true',
  ],
  [
    'an administrator answers the request of a leader',
    admin,
    `update chamados_aprovacoes set status = 'aprovada' where status = 'pendente' and solicitante_id <> auth.uid()`,
  ],
  ['an administrator counts stock', admin, 'update produtos set estoque_disponivel = 1'],
  ['a customer reads his prices', customer, 'select preco from portal_precos'],
  [
    'a customer reads his orders',
    customer,
    'select o.status, i.valor_total from portal_pedidos o join portal_itens_pedido i on i.pedido_id = o.id',
  ],
  [
    'a customer learns who serves him',
    customer,
    'select 1 where get_vendedor_responsavel((my_customer_ids())[1], auth.uid()) is not null',
  ],
  [
    'a customer learns whose shop it is',
    customer,
    'select 1 from get_empresa_config_public() where nome_fantasia <> $$$$',
  ],
])('%s', async (_what, who, sql) => {
  // A refusal arrives as a string such as '42501', which this matcher doesn't accept as a number,
  // so it fails just as 0 rows do.
  expect(await attempt(who, sql)).toBeGreaterThan(0);
});

// Both CRMs belong to the same company, so the company's boundary can't be what separates them;
// membership in each CRM has to.
test("a member of one CRM neither sees nor names what is another one's", async () => {
  // Takes one deal of an existing CRM with its account, stage, contact and tag, and makes the
  // colleague owner of a new CRM with a single deal. His former memberships are deleted first,
  // since they could give him a right to the foreign rows. These rows are committed, because the
  // attempts below need to find them.
  await db.exec(`
    delete from crm_company_members where user_id = '${logins[colleague]}';
    create table private.crms as
    select d.company_id as foreign_crm, d.id as deal, d.account_id as account, d.stage_id as stage, d.contact_id as contact,
      t.tag_id as tag, gen_random_uuid() as own_crm, gen_random_uuid() as own_deal
    from crm_opportunities d join crm_opportunity_tags t on t.opportunity_id = d.id join crm_companies c on c.id = d.company_id
    where c.tenant_id = (select tenant_id from vendedores where user_id = '${logins[colleague]}') and d.account_id is not null
      and not exists (select from crm_conversations v where v.contact_id = d.contact_id)
    limit 1;
    insert into crm_companies (id, tenant_id, name)
    select own_crm, (select tenant_id from crm_companies where id = foreign_crm), 'Outro CRM' from private.crms;
    insert into crm_company_members (company_id, user_id, role) select own_crm, '${logins[colleague]}', 'owner' from private.crms;
    insert into crm_opportunities (id, company_id, title) select own_deal, own_crm, 'Própria' from private.crms;
    grant select on private.crms to authenticated;`);
  // Each statement ends in a bare `select` list that is completed here with the one row of ids.
  // `Promise.all` keeps the outcomes in the order of the statements, whichever finishes first.
  const outcomes = (statements: string[]) =>
    Promise.all(statements.map((sql) => attempt(colleague, `${sql} from private.crms`)));
  // The beginning of an insert; each use supplies the last column and the values. That column
  // decides which foreign row is named.
  const deal = 'insert into crm_opportunities (company_id, title, value, status,';
  // Here the new rows are in his own CRM and only point to another's account, stage, contact or
  // tag. Those rows do exist, yet the answer is a foreign key violation, so the reference holds
  // only within one CRM.
  expect(
    await outcomes([
      `${deal} account_id) select own_crm, 'x', 9999, 'won', account`,
      `${deal} stage_id) select own_crm, 'x', 1, 'open', stage`,
      'insert into crm_conversations (company_id, contact_id) select own_crm, contact',
      'insert into crm_opportunity_tags (opportunity_id, tag_id) select own_deal, tag',
    ]),
  ).toEqual(['23503', '23503', '23503', '23503']);
  // Here the rows themselves would lie in the foreign CRM, and it is the right to write that is
  // missing.
  expect(
    await outcomes([
      `insert into crm_opportunity_comments (opportunity_id, content) select deal, 'x'`,
      `${deal} account_id) select foreign_crm, 'x', 1, 'open', null`,
    ]),
  ).toEqual(['42501', '42501']);
  // Exactly one row, his own deal: 0 would mean that he can't see what is his, and more that he
  // sees another CRM's.
  expect(await attempt(colleague, 'select from crm_opportunities')).toBe(1);
});

// PostgreSQL accepts the first three as values of its numeric types, so a column's type alone need
// not keep them out. The last is finite, but far beyond any real quantity.
test.each(['NaN', 'Infinity', '-Infinity', '1e300'])(
  'no number is %s, and no day without end',
  async (number) => {
    // Sent as administrator, who may write both columns. The refusal therefore comes from the
    // value and not from a missing right.
    const write = (column: string, value: string) =>
      attempt(admin, `update produtos set ${column} = '${value}'`);
    // 23514 is the code of a violated check constraint.
    expect(await write('estoque_disponivel', number)).toBe('23514');
    // PostgreSQL dates and timestamps know 'infinity' as well, so a promotion could otherwise be
    // given an end that never comes.
    expect(await write('data_fim_promocao', 'infinity')).toBe('23514');
  },
);

test("a link that names nobody opens no colleague's portfolio to whoever types his address", async () => {
  // Creates a login, an unlinked staff record with the same address and the role 'diretor', and an
  // invitation that names `invited` or nobody. The result is how many staff records belong to the
  // login after it has accepted.
  const join = async (email: string, invited: string | null) => {
    // One statement does it all: PostgreSQL runs the insert in `record` although nothing reads
    // from it. The seller's id in `$3` only serves to find the company.
    const { rows } = await db.query<{ id: string; token: string }>(
      `with login as (insert into auth.users (id, email) values (gen_random_uuid(), $1) returning id),
         record as (
           insert into vendedores (tenant_id, codigo, nome, email, cargo)
           select tenant_id, $1, 'Ausente', $1, 'diretor' from vendedores where user_id = $3)
       insert into tenant_invitations (tenant_id, email) select tenant_id, $2 from vendedores where user_id = $3
       returning token, (select id from login) as id`,
      [email, invited, logins[seller]],
    );
    const { id, token } = rows[0]!;
    // Accepted under the new login and without the rollback of `attempt`, because the next query
    // has to see whether the link was made.
    await withClaims(db, { sub: id }, 'authenticated', (tx) =>
      tx.query('select accept_tenant_invitation($1)', [token]),
    );
    return (await db.query(`select from vendedores where user_id = $1`, [id])).rows.length;
  };
  // The typed address equals that of the staff record, but the invitation doesn't vouch for it, so
  // nothing is linked.
  expect(await join('diretora@exemplo.com.br', null)).toBe(0);
  // The same steps with the address in the invitation do link the record, which shows that the 0
  // above isn't due to a broken setup.
  expect(await join('diretor@exemplo.com.br', 'diretor@exemplo.com.br')).toBe(1);
});

test('what was won with an account is a sum, not an entry', async () => {
  // Tries to write 1 into each total and compares what the row really holds afterwards, since
  // `returning` gives the stored values. With won deals of 100 and 250 it must be 350; with none,
  // `coalesce` makes the expected sum 0 instead of null.
  const { rows } = await db.query<{ wrong: number }>(`
    with forged as (update crm_accounts set valor_total_negocios = 1 returning id, valor_total_negocios as total)
    select count(*)::int as wrong from forged where total <>
      (select coalesce(sum(value), 0) from crm_opportunities where account_id = forged.id and status = 'won')`);
  expect(rows[0]?.wrong).toBe(0);
});

test('a salesperson edits a customer for as long as his link lasts', async () => {
  // The customer created below names no salesperson in its own record, so the right to edit it can
  // come only from the row in `clientes_vendedores`.
  const edit = () => attempt(seller, `update clientes set limite_credito = 5000 where codigo = 'REPASSADO'`);
  await db.exec(`
    insert into clientes (tenant_id, codigo, razao_social)
    select tenant_id, 'REPASSADO', 'Repassado' from vendedores where id = ${known('seller')};
    insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id)
    select tenant_id, id, ${known('seller')} from clientes where codigo = 'REPASSADO'`);
  expect(await edit()).toBe(1);
  // The link is switched off, not deleted: the row remains, and its flag alone has to decide.
  await db.exec(`update clientes_vendedores set ativo = false
    where cliente_id = (select id from clientes where codigo = 'REPASSADO')`);
  // The update finds no row that he may change, which shows as 0 and not as an error.
  expect(await edit()).toBe(0);
});

test('salespeople register customers for as long as the company lets them', async () => {
  // Rolled back each time, so the code 'NOVO' is free again for the next login.
  const register = (email: string) =>
    attempt(email, `insert into clientes (codigo, razao_social) values ('NOVO', 'Novo')`);
  expect(await register(seller)).toBe(1);
  // This stays in force after the test; the next one switches it on again before it registers
  // customers.
  await db.exec('update empresa_configuracoes set permitir_cadastro_cliente = false');
  // The setting binds salespeople only: at the same moment an administrator still gets a row in.
  expect([await register(seller), await register(admin)]).toEqual(['42501', 1]);
});

// The values are pieces of SQL and bring their own quotes, which lets a number, a text and a
// subselect stand in the same table.
test.each([
  ['status', `'bloqueado'`],
  ['saldo_devedor', '-1'],
  ['calcula_st', `'N'`],
  ['frequencia_visita_dias', '365'],
  ['proxima_visita_data', `'2099-01-01'`],
  ['vendedor_codigo', `'999'`],
  ['canal', `'ATACADO'`],
  ['created_at', `'2099-01-01'`],
  ['vendedor_id', `(select vendedor_id from clientes where codigo = 'IMPORTADO')`],
])("a customer's %s, which no form offers, is for the office to write", async (column, value) => {
  // Without this the insert would be refused with the same 42501 because of the setting left by
  // the test before, and would prove nothing about the column.
  await db.exec('update empresa_configuracoes set permitir_cadastro_cliente = true');
  // Tries the column both ways, first on a new customer and then on an existing one, so a rule
  // that covers only updates or only inserts shows up.
  const write = async (email: string) => [
    await attempt(
      email,
      `insert into clientes (codigo, razao_social, ${column}) values ('NOVO', 'Novo', ${value})`,
    ),
    await attempt(email, `update clientes set ${column} = ${value} where id = ${known('own_customer')}`),
  ];
  expect(await write(seller)).toEqual(['42501', '42501']);
  // The administrator writes the same values, so the refusal above isn't about values that the
  // columns wouldn't take.
  expect(await write(admin)).toEqual([1, 1]);
  // Naming the column isn't what is forbidden, only changing it. Code that sends a whole record
  // back with this field untouched goes on working for a salesperson.
  const unchanged = `update clientes set ${column} = ${column} where id = ${known('own_customer')}`;
  expect(await attempt(seller, unchanged)).toBe(1);
});

test('the settings of the ERP are for administrators', async () => {
  const read = (email: string) =>
    attempt(email, `select from empresa_configuracoes where erp_config is not null`);
  // Filled in first; otherwise the 0 rows below could simply mean that nothing was stored.
  await db.exec(`update empresa_configuracoes set erp_config = '{"senha": "x"}'`);
  expect(await read(seller)).toBe(0);
  // Through the function the answer is an open refusal, while reading the table directly just
  // finds nothing.
  expect(await attempt(seller, 'select erp_config from get_empresa_credenciais()')).toBe('42501');
  // Compares the stored value and not only the number of rows, so an administrator gets the
  // settings themselves.
  expect(
    await attempt(admin, `select 1 from get_empresa_credenciais() where erp_config ->> 'senha' = 'x'`),
  ).toBe(1);
});

// Each case declares a table `novas` with one flaw: no rights declared, two possible parents, an
// unknown word, or a code that is unique across companies. The last column is part of the error
// message, which must name the flaw closely enough for whoever adds a table.
test.each([
  [
    'says nothing of its rights',
    'create table novas (id uuid primary key, tenant_id uuid not null references tenants)',
    'novas does not say who reads and who writes it',
  ],
  [
    'could follow two parents',
    `create table novas (id uuid primary key, pedido_id uuid not null references pedidos on delete cascade,
       cliente_id uuid not null references clientes on delete cascade);
     call private.allow('novas', reads => 'parent', writes => 'parent')`,
    'novas could follow each of cliente_id, pedido_id',
  ],
  [
    'names a word that there is not',
    `create table novas (id uuid primary key, tenant_id uuid not null references tenants);
     call private.allow('novas', reads => 'todos', writes => 'admins')`,
    'the rights know no word "todos"',
  ],
  [
    'shares a code between companies',
    `create table novas (id uuid primary key, tenant_id uuid not null references tenants, codigo text unique);
     call private.allow('novas', reads => 'staff', writes => 'admins'); call private.hold_company('novas')`,
    'would be shared by all companies',
  ],
])('a table that %s is refused', async (_what, sql, message) => {
  // `toThrow` with a string looks for it anywhere in the message, so the cases need not quote the
  // whole text.
  await expect(
    db.transaction(async (tx) => {
      // The rejection rolls the transaction back and takes the table with it, so each case can
      // create `novas` afresh.
      await tx.exec(sql);
      // The check goes over the tables as they stand now, so it has to come after the
      // declarations. An error raised by the declarations themselves ends the transaction just the
      // same.
      await tx.exec('call private.secure_tables()');
    }),
  ).rejects.toThrow(message);
});
