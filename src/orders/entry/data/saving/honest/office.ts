/*
 * Opens a test backend with one small company and offers what a test needs to act in it: reset the
 * rules, change them, sign in as somebody, and read back what an order has booked. `openOffice`
 * writes the people, customers and products once; `begin` then has to run before a story, because
 * prices, FLEX balances and settings get their starting values there. `enter` decides on whose
 * behalf the app's own code talks to the backend. `readRules` reads the rules as stored, and
 * `marketFor` turns them into the market that the order form works with, so that form and backend
 * judge by the same rows.
 */
import type { Session } from '@supabase/supabase-js';
import { QueryClient } from '@tanstack/react-query';
import { vi } from 'vitest';
import { supabase } from '@/backend/client';
import { changeRows } from '@/backend/rowWrites';
import { openTestBackend } from '@/backend/testBackend';
import type { StoredCampaign } from '@/catalog/campaigns/rules/campaign';
import { normalizeComboMixBonus } from '@/catalog/combos/rules/combo';
import { type ComboScope, isComboVisivel, type VisibilityRule } from '@/catalog/combos/rules/visibility';
import { resolveDescontoMaximoOffline, type SellerCeiling } from '@/catalog/discounts/rules/ceilings';
import { saveOfflineContext } from '@/offline/store/offlineContext';
import { MemoryStorage } from '@/offline/testing/freshDevice';
import { asVendedorId, newId } from '@/shared/ids';
import { isAtivoNaData, type Validity } from '@/shared/validity';
import type { OrderDraft } from '../../../rules/draft';
import { customerOf, responsibleSellerOf } from '../../../rules/header/customer';
import { type Market, type ProductUnit, unreadMarket } from '../../../rules/market';
import { loadStoredOrder } from '../../loadStoredOrder';
import { BONUS_TABLE, ids } from './rules';

/** Who takes orders. Bia serves the first customer beside Ana, and leads her; Rui is an administrator. */
export const PEOPLE = ['ana', 'bia', 'rui'] as const;
/**
 * The position in `PEOPLE` counts as well: it picks the seller's id and code, so ana is seller 0
 * with code '1'. `marketFor` relies on the same order.
 */
export type Person = (typeof PEOPLE)[number];
/** The first customer, who orders in the portal. */
export const BUYER = 'bar';

/** The rules that a story writes; people, customers and products are put back beside them. */
const WRITTEN =
  `itens_pedido pedidos movimentacoes_estoque flex_user_transaction flex_transaction flex_account
  faixas_desconto politicas_desconto desconto_maximo_vendedor desconto_maximo_uf_valor campanhas_comerciais
  combos_itens combos combos_grupo_produtos combos_grupo combos_mix_bonus_faixa_itens combos_mix_bonus_faixas
  combos_mix_bonus_elegiveis combos_mix_bonus combo_visibilidade condicao_pag_tabela precos_produto impostos_produto
  private.creditos_flex_pendentes private.precos_passados private.termos_itens private.ofertas_pedido
  private.edicoes_pedido private.descontos_portal historico_aprovacoes`.split(/\s+/);

/**
 * Run by `begin` after the tables in `WRITTEN` are emptied; on filled ones the inserts would add
 * to what a former story left. The updates put back columns of rows that stay. The product with
 * code 3 gets a base price of 13, table T1 an adjustment of 8 and the others 0. A seller's 100 of
 * FLEX is written both as account balance and as a transaction of the current month.
 */
const START = `
  update produtos set ativo = true, margem = null, estoque_disponivel = 1e6, preco_base = 10 + codigo::integer;
  update tabelas_preco set ativo = true, percentual_ajuste = case codigo when 'T1' then 8 else 0 end;
  update clientes set restringir_tabela_preco = null, tabela_preco_id = '${ids.table(0)}';
  update empresa_configuracoes set restringir_tabela_preco_cliente = false, condicao_pag_vinculada_tabela = false,
    valor_minimo_pedido = 0, limite_flexibilidade_preco = 10, permitir_envio_aprovacao = true,
    controle_bonificacao_ativo = false, valor_maximo_bonificacao_sem_aprovacao = 0, aprovacao_pedido_com_observacao = false;
  update flex_settings set flex_enabled = true, flex_margin_percent = 2, flex_allow_negative_balance = false,
    flex_exclude_items_with_commercial_policy = true, flex_policy_types_excluded = '{COMBO,MIX,ESCALONADO}';
  insert into precos_produto (tenant_id, produto_id, tabela_preco_id, preco)
    select tenant_id, id, '${ids.table(BONUS_TABLE)}', 40 from produtos;
  insert into flex_account (tenant_id, vendedor_id, current_balance) select tenant_id, id, 100 from vendedores;
  insert into flex_transaction (tenant_id, vendedor_id, reference_month, transaction_type, amount)
    select tenant_id, id, to_char(now(), 'YYYY-MM'), 'ADJUSTMENT', 100 from vendedores;`;

/**
 * Gives one name and value for `jsonb_build_object`. `from` is a table or a subquery in brackets,
 * and needs an `id` to sort by. Without rows the value is an empty list, since `jsonb_agg` alone
 * would give null.
 */
const rows = (name: string, from: string, where = 'true') =>
  `'${name}', coalesce((select jsonb_agg(to_jsonb(row) order by row.id) from ${from} row where ${where}), '[]')`;

/**
 * One statement, so the parts belong to the same state of the database. `tables` has the active
 * ones for the form's list, while `allTables` also keeps those taken off it, for orders that still
 * name one. The empty list of `rows` covers the outer level only: a policy without bands has null
 * in `faixas_desconto`.
 */
const RULES = `select jsonb_build_object(
  ${rows('customers', 'clientes')}, ${rows('products', 'produtos', 'ativo')}, ${rows('tables', 'tabelas_preco', 'ativo')},
  ${rows('allTables', 'tabelas_preco')},
  ${rows('conditions', 'condicoes_pagamento')}, ${rows('terms', 'condicao_pag_tabela')}, ${rows('prices', 'precos_produto')},
  ${rows('policies', `(select p.*, (select jsonb_agg(f) from faixas_desconto f where f.politica_id = p.id) faixas_desconto from politicas_desconto p)`)},
  ${rows('campaigns', 'campanhas_comerciais')}, ${rows('ceilings', 'desconto_maximo_vendedor')},
  ${rows('bands', 'desconto_maximo_uf_valor')}, ${rows('taxes', 'impostos_produto')}, ${rows('visibility', 'combo_visibilidade')},
  ${rows('combos', `(select c.*, (select jsonb_agg(i order by i.id) from combos_itens i where i.combo_id = c.id) itens from combos c)`)},
  ${rows(
    'groups',
    `(select g.*, (select jsonb_agg(to_jsonb(i) || jsonb_build_object('produtos', to_jsonb(p)) order by i.id)
    from combos_grupo_produtos i join produtos p on p.id = i.produto_id where i.combo_grupo_id = g.id) combos_grupo_produtos from combos_grupo g)`,
  )},
  ${rows(
    'mixes',
    `(select m.*, (select jsonb_agg(e) from combos_mix_bonus_elegiveis e where e.combo_id = m.id) combos_mix_bonus_elegiveis,
    (select jsonb_agg(to_jsonb(f) || jsonb_build_object('combos_mix_bonus_faixa_itens',
      (select jsonb_agg(i) from combos_mix_bonus_faixa_itens i where i.faixa_id = f.id)))
     from combos_mix_bonus_faixas f where f.combo_id = m.id) combos_mix_bonus_faixas from combos_mix_bonus m)`,
  )},
  'company', (select to_jsonb(e) from empresa_configuracoes e), 'flex', (select to_jsonb(f) from flex_settings f),
  'balances', (select jsonb_object_agg(v.id, flex_saldo_mes(v.id)) from vendedores v)) as rules`;

// biome-ignore lint/suspicious/noExplicitAny: rows come as the database has them
type Rules = Record<string, any>;

/**
 * The order of the steps matters: logins come first, because the rows of sellers and of the portal
 * user carry their ids. The ids of the other rows come from `ids` by position, so a story can name
 * them without asking the database.
 */
export async function openOffice() {
  // Put in place before anything else; `enter` later writes the login into it.
  vi.stubGlobal('localStorage', new MemoryStorage());
  const company = await openTestBackend();
  const { db, tenantId } = company;
  // `%T` becomes the company's id with its quotes, so SQL has to write it bare. `begin` and
  // `change` pass their statements through here, which lets a story use it too.
  const at = (sql: string) => sql.replaceAll('%T', `'${tenantId}'`);

  // Sessions are kept, so `enter` can change the person without a new sign-in.
  const logins = new Map<string, { id: string; session: Session }>();
  for (const name of [...PEOPLE, BUYER]) {
    const email = `${name}@exemplo.com.br`;
    // Rui alone is made an administrator, which `approve` and `isAdmin` in `marketFor` count on.
    const id = await company.addMember(email, { isAdmin: name === 'rui' });
    const { data } = await supabase.auth.signInWithPassword({ email, password: company.password });
    logins.set(name, { id, session: data.session! });
  }
  // Four products, spread over two families by `place % 2`: 0 and 2 in the first, 1 and 3 in the
  // second.
  const places = [0, 1, 2, 3];
  // Rows come before those that point to them. The units differ on purpose of coverage: a box of
  // product 0 holds 12 and has no price, a box of product 1 holds 6 and costs 55, and products 2
  // and 3 have no units. Both customers have seller 0 in `vendedor_id`; the first is linked to
  // seller 1 as well, by a link nine days younger.
  await db.exec(
    at(`
    insert into vendedores (id, tenant_id, codigo, nome, user_id, cargo) values
      ${PEOPLE.map((name, place) => `('${ids.seller(place)}', %T, '${place + 1}', '${name}', '${logins.get(name)!.id}', '${name === 'bia' ? 'gerente' : 'vendedor'}')`).join(', ')};
    insert into hierarquia_comercial (tenant_id, vendedor_id, superior_id) values (%T, '${ids.seller(0)}', '${ids.seller(1)}');
    insert into grupos_produtos (id, tenant_id, codigo, nome) values
      ('${ids.family(0)}', %T, '1', 'Um'), ('${ids.family(1)}', %T, '2', 'Outro');
    insert into produtos (id, tenant_id, codigo, nome, grupo_id) values
      ${places.map((place) => `('${ids.product(place)}', %T, '${place + 1}', 'Produto ${place}', '${ids.family(place % 2)}')`).join(', ')};
    insert into unidades_medida (id, tenant_id, codigo) values ('${ids.unit(0)}', %T, 'UN'), ('${ids.unit(1)}', %T, 'CX');
    insert into produtos_unidades (produto_id, unidade_id, fator_conversao, preco, unidade_padrao) values
      ('${ids.product(0)}', '${ids.unit(0)}', 1, null, true), ('${ids.product(0)}', '${ids.unit(1)}', 12, null, false),
      ('${ids.product(1)}', '${ids.unit(0)}', 1, null, true), ('${ids.product(1)}', '${ids.unit(1)}', 6, 55, false);
    insert into tabelas_preco (id, tenant_id, codigo, nome) values
      ${[0, 1, 2].map((place) => `('${ids.table(place)}', %T, 'T${place}', 'Tabela ${place}')`).join(', ')};
    insert into condicoes_pagamento (id, tenant_id, codigo, descricao, parcelas) values
      ('${ids.condition(0)}', %T, 'C0', 'À vista', 1), ('${ids.condition(1)}', %T, 'C1', '30/60', 2);
    insert into formas_pagamento (id, tenant_id, codigo, descricao) values ('${ids.method}', %T, '1', 'Boleto');
    insert into filiais (id, tenant_id, codigo, nome) values ('${ids.branch}', %T, 'F', 'Matriz');
    insert into operacoes (id, tenant_id, codigo, descricao) values ('${ids.operation}', %T, 'V', 'VENDA');
    insert into clientes (id, tenant_id, codigo, razao_social, uf, vendedor_id, condicao_pagamento_id, forma_pagamento_id) values
      ('${ids.customer(0)}', %T, '1', 'Bar', 'SP', '${ids.seller(0)}', '${ids.condition(0)}', '${ids.method}'),
      ('${ids.customer(1)}', %T, '2', 'Mercado', 'SP', '${ids.seller(0)}', '${ids.condition(0)}', '${ids.method}');
    insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id, data_vinculo) values
      (%T, '${ids.customer(0)}', '${ids.seller(0)}', now() - interval '9 days'),
      (%T, '${ids.customer(0)}', '${ids.seller(1)}', now()), (%T, '${ids.customer(1)}', '${ids.seller(0)}', now());
    insert into user_roles (user_id, role) values ('${logins.get(BUYER)!.id}', 'cliente');
    insert into clientes_usuarios (tenant_id, user_id, cliente_id) values (%T, '${logins.get(BUYER)!.id}', '${ids.customer(0)}');
    insert into empresa_configuracoes (tenant_id, tabela_preco_bonificacao_id) values (%T, '${ids.table(BONUS_TABLE)}');
    insert into flex_settings (tenant_id) values (%T);`),
  );

  /** The company as on the first day, with these rules. Written without triggers: they have stood for long. */
  const begin = (written: readonly string[]) =>
    db.exec(
      at(`set session_replication_role = replica;
      ${WRITTEN.map((table) => `delete from ${table};`).join(' ')} ${START} ${written.join(';')};
      set session_replication_role = origin`),
    );
  // Runs with the triggers on, unlike `begin`, which switches them back at its end. The backend
  // thus reacts to these changes as to any other write.
  const change = (written: readonly string[]) => db.exec(at(written.join(';')));

  // Changes the person for whatever follows, until the next call. Login, stored token and offline
  // context have to name the same user, as the app's code may ask any of the three.
  const enter = async (name: Person | typeof BUYER) => {
    const { id, session } = logins.get(name)!;
    await supabase.auth.setSession(session);
    // The client library keeps it in memory here, while the app looks into the browser's storage.
    localStorage.setItem('sb-backend-auth-token', JSON.stringify({ user: { id } }));
    // Code that works from the device finds user and company here, without asking the backend.
    saveOfflineContext(id, { tenantId });
    // Returned for callers that write it into a row, as `approve` does.
    return id;
  };

  // Read anew on each call, so the result includes what stories and orders have changed since.
  const readRules = async () => (await db.query<{ rules: Rules }>(RULES)).rows[0]!.rules;
  // Plain columns are turned into numbers here, while the rules above arrive as JSON, with numbers
  // already. A missing price stays null and doesn't become 0. Read once when the office opens, as
  // `begin` itself leaves the units alone.
  const units = async () =>
    (
      await db.query<ProductUnit>(
        `select u.*, to_jsonb(m) as unidade from produtos_unidades u join unidades_medida m on m.id = u.unidade_id order by u.id`,
      )
    ).rows.map((unit) => ({
      ...unit,
      fator_conversao: Number(unit.fator_conversao),
      preco: unit.preco && Number(unit.preco),
    }));

  /** What the order has moved, and what became of it. */
  const booked = async (orderId: string) => {
    // `cost` adds up the positive FLEX costs of the lines. `spent` turns the sign of the
    // transactions' effect: -12.5 on a seller's balance reads as 12.5 spent. Sellers whose entries
    // cancel out are left out, and an order without entries gives an empty object, so the result
    // can be compared whole.
    const { rows: found } = await db.query<Rules>(
      `select to_jsonb(p) || jsonb_build_object(
         'cost', (select coalesce(sum(custo_flex), 0) from private.termos_itens where pedido_id = p.id and custo_flex > 0),
         'spent', (select coalesce(jsonb_object_agg(vendedor_id, spent) filter (where spent <> 0), '{}') from (
           select vendedor_id, -sum(private.flex_effect(transaction_type, amount)) spent
           from flex_transaction where pedido_id = p.id group by 1) by_seller)) as stored
       from pedidos p where id = $1`,
      [orderId],
    );
    // An unknown order has no row, and reading `stored` then throws.
    return found[0]!.stored as Rules;
  };

  /** An order of the ERP, at a price that no table knows. */
  const bringIn = async (units: ReadonlyMap<string, number>) => {
    // Made here, because the header and the lines both need it.
    const id = newId();
    // Takes at least one product: without any, the sum and the list of values below would be
    // broken SQL.
    const lines = [...units].map(([product, count]) => `('${product}'::uuid, ${count})`);
    // With 2 and 3 units the lines cost 18.74 and 28.11, and the header 9.37 * 5 = 46.85, so the
    // total agrees with the lines. The seller, table, condition and method are copied from the
    // first customer's row.
    await change([
      `insert into pedidos (id, tenant_id, cliente_id, vendedor_id, tabela_preco_id, condicao_pagamento_id,
         forma_pagamento_id, data_entrega, valor_total)
       select '${id}', tenant_id, id, vendedor_id, tabela_preco_id, condicao_pagamento_id, forma_pagamento_id,
         current_date + 2, 9.37 * (${[...units.values()].join(' + ')}) from clientes where id = '${ids.customer(0)}'`,
      `insert into itens_pedido (tenant_id, pedido_id, produto_id, produto_codigo, quantidade, preco_unitario, valor_total)
       select tenant_id, '${id}', id, codigo, count, 9.37, count * 9.37
       from (values ${lines}) line (id, count) join produtos using (id)`,
    ]);
    return id;
  };

  // Afterwards Rui is still the one signed in, if there was something to approve. A story that
  // goes on as somebody else has to call `enter` again.
  const approve = async (orderId: string) => {
    // An order in another state is left as it is, and the login doesn't change.
    if ((await booked(orderId)).status !== 'pending_approval') return;
    // `enter` runs while this object is built, so the update below already goes out in Rui's name.
    const approval = { aprovado_por: await enter('rui'), status: 'pending', requer_aprovacao_preco: false };
    // Written through the client and not by `db`, so that the backend applies its rules for the
    // signed-in person.
    await changeRows(
      supabase.from('pedidos').update(approval).eq('id', orderId).select('id'),
      1,
      'Pedido não encontrado',
    );
  };

  // A new query client for each call: an order loaded before can't come out of its cache.
  const load = (orderId: string) => loadStoredOrder(new QueryClient(), orderId);
  return {
    ...company,
    begin,
    change,
    enter,
    readRules,
    booked,
    bringIn,
    approve,
    load,
    units: await units(),
  };
}

/**
 * Follows from the returned object, so a function added there is known to the stories at once.
 */
export type Office = Awaited<ReturnType<typeof openOffice>>;

const byId = <Row extends { id: string }>(all: readonly Row[]) => new Map(all.map((row) => [row.id, row]));
/**
 * A table without prices gives an empty map. The rows hold the table's id, so the same function
 * serves the chosen table and the bonus table.
 */
const pricesIn = (rules: Rules, tableId: string) =>
  new Map(
    rules.prices
      .filter((row: Rules) => row.tabela_preco_id === tableId)
      .map((row: Rules) => [row.produto_id, row]),
  ) as Market['bonusPrices'];

/** What the form of this person reads of the rules, for the choices made in the draft. */
export function marketFor(rules: Rules, draft: OrderDraft, person: Person, today: string, own = 0): Market {
  // The customers served repeat the links written by `openOffice`: ana has both, bia the first,
  // and rui none. A link added there has to be added here.
  const place = PEOPLE.indexOf(person);
  const served = person === 'ana' ? [0, 1] : person === 'bia' ? [0] : [];
  // A first, partial market. Finding the responsible seller takes just the customers and the
  // person's own seller, and the rest below depends on that seller.
  const before: Market = {
    ...unreadMarket,
    customers: byId(rules.customers),
    ownSeller: { id: asVendedorId(ids.seller(place)), customers: new Set(served.map(ids.customer)) },
  };
  const known = { ...draft, market: before };
  const sellerId = responsibleSellerOf(known);
  // A draft without a customer has empty text as its id, which becomes null here.
  const context = { uf: customerOf(known)?.uf, vendedorId: sellerId, clienteId: draft.clientId || null };
  // Keeps the combos that are in force today and visible in this context. `scope` says which of
  // the three kinds an id belongs to, as the visibility rules are one list for them all.
  const held = <Row extends Validity & { id: string }>(all: Row[], scope: ComboScope) =>
    all.filter(
      (row) =>
        isAtivoNaData(row, today) &&
        isComboVisivel(row.id, rules.visibility as VisibilityRule[], context, scope),
    );
  // Looked up among all tables, since an edited order may name one that is no longer active.
  const table = rules.allTables.find(({ id }: Rules) => id === draft.priceTableId);
  const tableCode = table?.codigo ?? '';
  // Both ends are included: a rule that starts or ends today counts. The comparisons are negated
  // because one with null is false, which leaves a missing date open instead of shutting the rule
  // out.
  const inForce = (first: string, last: string) => (row: Rules) =>
    row.ativo && !(row[first] > today) && !(row[last] < today);
  // Policies are sorted with the highest `prioridade` first, on the copy that `filter` makes, so
  // `rules` stays as read. `retiredTable` is filled only for an edited order whose table isn't
  // active. The ceilings are those of seller 0, who stands on both customers' rows. `own` is added
  // to the stored balance of the responsible seller: 100 with 12 gives 112, and without a seller
  // the balance counts as 0. `isReady` and `isLoading` are fixed, as nothing is left to load.
  return {
    ...before,
    isReady: true,
    products: byId(rules.products),
    productsByCode: new Map(
      rules.products.map((row: Rules) => [row.codigo, row]),
    ) as Market['productsByCode'],
    tables: rules.tables,
    retiredTable: draft.editedOrder && !table?.ativo ? (table ?? null) : null,
    conditions: rules.conditions,
    methods: [{ id: ids.method, codigo: '1', descricao: 'Boleto' }],
    branches: [{ id: ids.branch, codigo: 'F', nome: 'Matriz' }],
    operations: [{ id: ids.operation, codigo: 'V', descricao: 'VENDA' }],
    conditionMethods: [],
    prices: draft.priceTableId
      ? { tableId: draft.priceTableId, byProduct: pricesIn(rules, draft.priceTableId) }
      : null,
    tableTerms: tableCode
      ? { tableCode, rows: rules.terms.filter((row: Rules) => row.tabela_preco_codigo === tableCode) }
      : null,
    bonusPrices: pricesIn(rules, ids.table(BONUS_TABLE)),
    policies: rules.policies
      .filter(inForce('data_inicio', 'data_fim'))
      .sort((a: Rules, b: Rules) => b.prioridade - a.prioridade),
    campaigns: rules.campaigns.filter(inForce('dt_inicio', 'dt_fim')) as StoredCampaign[],
    fixedCombos: held(
      rules.combos as (Validity & NonNullable<Market['fixedCombos']>[number] & { id: string })[],
      'combo',
    ),
    groupCombos: held(rules.groups as Market['groupCombos'][number][], 'combo_grupo'),
    combosFor: draft.clientId,
    mixBonusCombos: held(
      rules.mixes as Parameters<typeof normalizeComboMixBonus>[0][],
      'combo_mix_bonus',
    ).map(normalizeComboMixBonus),
    sellerCeilings: {
      customerId: draft.clientId,
      byProduct: resolveDescontoMaximoOffline(
        rules.ceilings as SellerCeiling[],
        asVendedorId(ids.seller(0)),
        rules.products.map(({ id }: Rules) => id),
      ),
    },
    stateBands: rules.bands,
    taxes: new Map(rules.taxes.map((row: Rules) => [String(row.produto_codigo), row])) as Market['taxes'],
    receivables: { customerId: draft.clientId, vencidos: 0, aVencer: 0, valorTotal: 0 },
    company: rules.company,
    own: {
      bloquear_cliente_inadimplente: false,
      permitir_venda_sem_estoque: true,
      exigir_geolocalizacao_pedido: false,
      reservar_estoque_pedido: true,
    },
    flex: {
      settings: rules.flex,
      balance: Number(rules.balances[sellerId ?? ''] ?? 0) + own,
      isLoading: false,
    },
    isAdmin: person === 'rui',
    sellerCodes: new Map([0, 1, 2].map((at) => [ids.seller(at), String(at + 1)])),
  };
}
