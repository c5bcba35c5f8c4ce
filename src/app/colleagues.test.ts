/*
 * Checks that a save made from an outdated form leaves alone what someone else stored in the
 * meantime. The usual path is to store a record, keep what the form saw, change the row by direct
 * SQL, save through the app's own function or hook with the difference between seen and edited
 * values, and read the table back. The tests share one backend, one signed-in administrator and
 * the rows left by earlier tests, so their order matters where a check reads a whole table. Later
 * groups run two saves at once, go through settings hooks, and cover the case where both sides
 * changed the same column.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { useUpdateUsuario } from '@/access/users/data/usuarios';
import { dataOrThrow, supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import { openHooks } from '@/backend/testHooks';
import { useUpdateBiDashboard } from '@/bi/dashboards/data/useBiDashboards';
import { useComboVisibilidade, useSaveComboVisibilidade } from '@/catalog/combos/data/comboVisibility';
import { createCombo, fetchCombo, updateCombo } from '@/catalog/combos/data/fixedCombos';
import { useCreateComboGrupo, useUpdateComboGrupo } from '@/catalog/combos/data/groupCombos';
import {
  useCombosMixBonus,
  useCreateComboMixBonus,
  useUpdateComboMixBonus,
} from '@/catalog/combos/data/mixBonusCombos';
import { comboItems, comboLines } from '@/catalog/combos/rules/comboDraft';
import { noVisibilityRules } from '@/catalog/combos/rules/visibility';
import { saveTags, useMoveDeal, useSetDealStatus } from '@/crm/core/pipeline/data/dealWrites';
import { useSaveCrmLeadsConfig } from '@/crm/leads/smart/data/leads';
import { useSaveEmailSettings } from '@/crm/mail/data/emails';
import { useUpdateCrmProposal } from '@/crm/selling/proposals/data/proposals';
import {
  editedProposalColumns,
  emptyProposal,
  type ProposalItem,
} from '@/crm/selling/proposals/rules/proposal';
import { useCustomSqls } from '@/integration/data/customSqls';
import { useSyncMappings } from '@/integration/data/syncMappings';
import { mappingOf } from '@/integration/rules/mapping';
import {
  useSaveMixIdealConfig,
  useSaveMixIdealProdutos,
  useSaveMixIdealTipoCliente,
} from '@/mix/admin/data/idealMixWrites';
import { useSaveMixComercialLinhaConfig } from '@/mix/admin/data/productLines';
import { useSaveMlModel } from '@/pricing/intelligence/data/mlModels';
import { answerBothChanged, type BothChanged } from '@/shared/bothChanged';
import { changedColumns } from '@/shared/changedColumns';
import { asVendedorId, newId } from '@/shared/ids';
import { useSaveCombo } from '@/shop/owner/data/promotions';
import { openConsole } from '@/superadmin/data/consoleSession';
import { useUpdateTenant } from '@/superadmin/data/tenants';
import { useUpdateWorkspaceConfig } from '@/superadmin/data/workspace';
import { workspaceCustomSqls, workspaceExternalDbs } from '@/superadmin/data/workspaceRecords';
import { useSaveWorkspaceSyncMapping } from '@/superadmin/data/workspaceSync';
import { saveRoteiro } from '@/visits/plans/data/roteiros';
import { operacaoWrites } from '@/visits/trade/data/tradeConfig';

/**
 * The mock factories below run before the ordinary code of the module, so the object they read has
 * to be hoisted with them. It starts with empty ids and is filled in beforeAll; the mocks read it
 * on each call and therefore see the later values.
 */
const who = vi.hoisted(() => ({ tenantId: '', companyId: '' }));
vi.mock('@/access/data/TenantProvider', () => ({
  useTenant: () => ({ tenantId: who.tenantId }),
  useTenantId: () => who.tenantId,
}));
vi.mock('@/access/data/CrmCompanyProvider', () => ({
  useCrmCompany: () => ({ company: { id: who.companyId } }),
}));

/**
 * Assigned in beforeAll, so only code that runs inside a test or hook may touch it, not the body
 * of a describe.
 */
let backend: Awaited<ReturnType<typeof openTestBackend>>;
const hooks = openHooks();
/**
 * Ids of three products. Some cases below use the same three ids again for customers and for goods
 * of a shop, which are rows of other tables, so that one expectation fits them all.
 */
const [own, colleagues, third] = [newId(), newId(), newId()];
/**
 * Would answer yes to a question about a clash, but its real use is to record whether a question
 * was put at all.
 */
const asked = vi.fn(async () => true);

// The order counts: the member must exist before the sign-in, and the sign-in comes before the rpc
// that is called through the same client. The company id is a fresh one until that rpc returns the
// id which the CRM tests then use.
beforeAll(async () => {
  backend = await openTestBackend();
  const { db, tenantId, addMember, password } = backend;
  await addMember('ana@exemplo.com.br', { isAdmin: true });
  Object.assign(who, { tenantId, companyId: newId() });
  await supabase.auth.signInWithPassword({ email: 'ana@exemplo.com.br', password });
  await db.exec(`
    insert into produtos (id, tenant_id, codigo, nome) values
      ('${own}', '${tenantId}', '1', 'Água'), ('${colleagues}', '${tenantId}', '2', 'Suco'),
      ('${third}', '${tenantId}', '3', 'Chá');`);
  who.companyId = dataOrThrow(await supabase.rpc('preparar_crm'));
  answerBothChanged(asked);
}, 60_000);
// The backend is closed before the expectation, so a failed expectation does not leave it open.
// The last describe puts its own answer in place of this mock, so its deliberate clashes do not
// count here.
afterAll(async () => {
  await backend.close();
  // Each of them has changed another thing.
  expect(asked).not.toHaveBeenCalled();
});

/** What a colleague saves while the form is open. */
const colleague = (statement: string, values: unknown[] = []) => backend.db.query(statement, values);
/**
 * Reads the test database directly rather than through the app's client, so an expectation sees
 * the stored rows and not something a hook has kept in memory.
 */
const rowsOf = async (statement: string, values: unknown[] = []) =>
  (await backend.db.query<Record<string, unknown>>(statement, values)).rows;

// The form knows one line and adds another, while a second line has been stored behind its back.
// Writing the form's list as it stands would drop that line and price the combo at 10 + 3 = 13.
test('a combo keeps the product that a colleague has added, and its price counts it', async () => {
  const id = newId();
  const line = { produto_id: own, quantidade: 1, preco_unitario: 10 };
  await createCombo({ id, codigo: 'K', nome: 'Kit', itens: [line] });
  // Taken before the colleague's insert and passed through the same conversions on both sides of
  // the comparison, so the only difference found is the line added below.
  const seen = { itens: comboItems(comboLines(await fetchCombo(id))) };
  await colleague(
    'insert into combos_itens (combo_id, produto_id, quantidade, preco_unitario) values ($1, $2, 2, 5)',
    [id, colleagues],
  );
  const added = {
    produto_id: third,
    quantidade: 1,
    preco_unitario: 3,
    unidade_id: null,
    operacao_codigo: null,
  };
  await updateCombo({ id, ...changedColumns(seen, { itens: [...seen.itens, added] }) });
  const combo = await fetchCombo(id);
  expect(combo.itens.map(({ produto_id }) => produto_id)).toEqual([own, colleagues, third]);
  // 1 × 10 from the first line, 2 × 5 from the colleague's and 1 × 3 from the new one make 23, so
  // the price has to be worked out from the merged lines.
  expect(combo.preco_sugerido).toBe(23);
});

// The form saw own and third and now sends own alone. The product third was seen and is gone, so
// it is deleted; the colleague's product was in neither list, so its absence must not be read as a
// removal.
test('a group combo loses only the product that was taken out', async () => {
  const id = newId();
  const entry = (produto_id: string) => ({ produto_id, operacao: null, preco_unitario: null });
  const combo = { id, codigo: 'G', nome: 'Grupo', ativo: true, produtos: [entry(own), entry(third)] };
  const create = await hooks.use(useCreateComboGrupo);
  await create.mutateAsync(combo as unknown as Parameters<typeof create.mutateAsync>[0]);
  await colleague('insert into combos_grupo_produtos (combo_grupo_id, produto_id) values ($1, $2)', [
    id,
    colleagues,
  ]);
  const { mutateAsync } = await hooks.use(useUpdateComboGrupo);
  await mutateAsync({ id, ...changedColumns({ produtos: combo.produtos }, { produtos: [entry(own)] }) });
  expect(
    await rowsOf('select produto_id from combos_grupo_produtos where combo_grupo_id = $1', [id]),
  ).toEqual([{ produto_id: own }, { produto_id: colleagues }]);
});

// The rules are read while there are none for a state, and the save receives both that reading and
// the edited rules. The state rule is missing from both, so it has to survive. The check reads the
// whole table and thus relies on running before the later case that stores rules for customers.
test('who sees a combo: one picks a salesperson, the other a state', async () => {
  const combo_id = newId();
  await colleague(`insert into combos (id, tenant_id, codigo, nome) values ($1, $2, 'V', 'V')`, [
    combo_id,
    who.tenantId,
  ]);
  const seen = (await hooks.use(() => useComboVisibilidade(combo_id))).data!;
  await colleague(
    `insert into combo_visibilidade (tenant_id, combo_id, tipo, valor, modo) values ($1, $2, 'uf', 'MG', 'permitir')`,
    [who.tenantId, combo_id],
  );
  const rules = { ...seen, vendedor: { modo: 'permitir' as const, valores: ['rita'] } };
  const { mutateAsync } = await hooks.use(useSaveComboVisibilidade);
  await mutateAsync({ combo_id, escopo: 'combo', seen, rules });
  expect(await rowsOf('select tipo, valor from combo_visibilidade order by tipo')).toEqual([
    { tipo: 'uf', valor: 'MG' },
    { tipo: 'vendedor', valor: 'rita' },
  ]);
});

test('a dashboard stays restricted, and a login keeps its new address', async () => {
  const id = newId();
  const seen = { description: '', allowed_cargos: [] as string[] };
  // The select yields a row for each profile, all with the same id, so this works only while there
  // is a single profile. That is why the second member is added further down.
  await colleague(
    `insert into bi_dashboards (id, tenant_id, user_id, name, is_public, allowed_cargos)
     select $1, $2, id, 'Vendas', true, '{gerente}' from profiles`,
    [id, who.tenantId],
  );
  // The values in seen are out of date on purpose: they show no restriction, while the row is
  // limited to gerente. Only the description differs between seen and edited, so the empty list
  // must not be written; otherwise the dashboard would open to everyone.
  const dashboard = await hooks.use(useUpdateBiDashboard);
  await dashboard.mutateAsync({ id, ...changedColumns(seen, { ...seen, description: 'Do mês' }) });
  expect(await rowsOf('select description, allowed_cargos from bi_dashboards')).toEqual([
    { description: 'Do mês', allowed_cargos: ['gerente'] },
  ]);

  // Same idea with an address: the form still shows the old one and changes only the name, so the
  // stored new address has to stay.
  const userId = await backend.addMember('novo@exemplo.com.br');
  const login = await hooks.use(useUpdateUsuario);
  const shown = { nome: '', email: 'velho@exemplo.com.br' };
  await login.mutateAsync({ userId, changes: changedColumns(shown, { ...shown, nome: 'Bia' }) });
  expect(await rowsOf('select nome, email from profiles where id = $1', [userId])).toEqual([
    { nome: 'Bia', email: 'novo@exemplo.com.br' },
  ]);
});

// The row holds two lines worth 10 + 500 = 510, but the form knows only the first. Both saves must
// correct the stored total by what the user changed instead of replacing it with the sum of the
// lines on screen.
test('a proposal keeps the line of a colleague, and its total', async () => {
  const item = (description: string, price: number): ProposalItem => ({
    id: description,
    description,
    quantity: 1,
    unit_price: price,
    discount_percent: 0,
    total_price: price,
  });
  // Despite its name this is what the form loaded, one line of 10; the database row below also has
  // the colleague's line of 500.
  const stored = { ...emptyProposal, title: 'Mix', items: [item('Arroz', 10)] };
  const id = newId();
  await colleague(
    `insert into crm_proposals (id, company_id, title, total_value, content) values ($1, $2, 'Mix', 510, $3)`,
    [id, who.companyId, { notes: '', items: [...stored.items, item('Feijão', 500)] }],
  );
  const { mutateAsync } = await hooks.use(useUpdateCrmProposal);
  const total = async () =>
    (await rowsOf('select total_value::float as total, content from crm_proposals'))[0]!;
  await mutateAsync({ id, ...editedProposalColumns({ ...stored, notes: 'Frete' }, stored, 10) });
  // Only the notes were edited, so the total stays at 510. In toMatchObject an array must have the
  // same length, so the two empty objects check that there are two lines without looking at what
  // they contain.
  expect(await total()).toMatchObject({ total: 510, content: { notes: 'Frete', items: [{}, {}] } });
  const longer = { ...stored, items: [...stored.items, item('Café', 5)] };
  // Starts again from the same outdated proposal and adds a line of 5. The form alone would arrive
  // at 10 + 5 = 15; the right result is 510 + 5 = 515, with three lines.
  await mutateAsync({ id, ...editedProposalColumns(longer, stored, 10) });
  expect(await total()).toMatchObject({ total: 515, content: { items: [{}, {}, {}] } });
});

// The second argument is the tags now chosen, the third those the form had seen. The first save
// has nothing in either and must delete nothing; the second adds one tag. The colleague's tag was
// never seen, so both links remain.
test('a deal keeps the tag of a colleague', async () => {
  const [deal, mine, theirs] = [newId(), newId(), newId()];
  await backend.db.exec(`
    insert into crm_opportunities (id, company_id, title) values ('${deal}', '${who.companyId}', 'Bebidas');
    insert into crm_tags (id, company_id, name) values
      ('${mine}', '${who.companyId}', 'Minha'), ('${theirs}', '${who.companyId}', 'Dela');
    insert into crm_opportunity_tags (opportunity_id, tag_id) values ('${deal}', '${theirs}');`);
  await saveTags(deal, [], []);
  await saveTags(deal, [mine], []);
  expect(await rowsOf('select 1 from crm_opportunity_tags')).toHaveLength(2);
});

// Neither call says which status the user was looking at, so the refusal has to rest on the stored
// deal. The stage id is a new one that matches no stage, and the expected message tells this
// refusal apart from a failure over that stage. The last read proves that the refused calls
// changed nothing.
test('a deal that a colleague has won is neither lost nor moved on an old board', async () => {
  const deal = newId();
  await colleague(
    `insert into crm_opportunities (id, company_id, title, status) values ($1, $2, 'Gelo', 'won')`,
    [deal, who.companyId],
  );
  const { mutateAsync } = await hooks.use(useSetDealStatus);
  await expect(mutateAsync({ id: deal, status: 'lost' })).rejects.toThrow('já foi encerrado');
  const board = await hooks.use(useMoveDeal);
  await expect(board.mutateAsync({ id: deal, stage_id: newId() })).rejects.toThrow('já foi encerrado');
  expect(await rowsOf('select status from crm_opportunities where id = $1', [deal])).toEqual([
    { status: 'won' },
  ]);
});

test('the ideal mix: products are merged, and so are quantities beside new shares', async () => {
  const [type, one, other] = [newId(), newId(), newId()];
  await backend.db.exec(`
    insert into tipos_cliente (id, tenant_id, codigo, descricao) values ('${type}', '${who.tenantId}', 'M', 'Mercado');
    insert into linhas_produto (id, tenant_id, codigo, nome) values
      ('${one}', '${who.tenantId}', '1', 'Bebidas'), ('${other}', '${who.tenantId}', '2', 'Doces');
    insert into mix_ideal_produtos (tenant_id, tipo_cliente_id, produto_id) values
      ('${who.tenantId}', '${type}', '${colleagues}');
    insert into mix_ideal_tipo_cliente (
      tenant_id, tipo_cliente_id, linha_produto_id, percentual_ideal, quantidade_sugerida, tipo_item
    ) values
      ('${who.tenantId}', '${type}', '${one}', 50, 9, 'BASE'), ('${who.tenantId}', '${type}', '${other}', 50, 1, 'BASE');`);
  const products = await hooks.use(useSaveMixIdealProdutos);
  const product = { produto_id: own, codigo: '1', nome: 'Água', motivo: '', tipo_item: 'BASE' };
  // The colleague's product is already stored, but seen is empty because the form was opened
  // without it. Saving one product must therefore add to the list rather than replace it, which
  // gives two active rows.
  await products.mutateAsync({ tipoClienteId: type, produtos: [product], seen: [] });
  expect(await rowsOf('select 1 from mix_ideal_produtos where ativo')).toHaveLength(2);

  // The first line gets the given share and the second the rest, so the pair sums to 100. The
  // quantity is 1 in every call, which makes it an unchanged value when two results are compared.
  const shares = (first: number) =>
    [one, other].map((linha_produto_id, place) => ({
      linha_produto_id,
      percentual_ideal: place === 0 ? first : 100 - first,
      quantidade_sugerida: 1,
      tipo_item: 'BASE',
    }));
  const lines = await hooks.use(useSaveMixIdealTipoCliente);
  // The shares move from 50 and 50 to 70 and 30, so both are written. The quantity is 1 before and
  // after in the form, so the stored 9 of the first line stays although the form never knew about
  // it. Ordered by share, the result is 30 with 1 and 70 with 9.
  await lines.mutateAsync({ tipoClienteId: type, configs: shares(70), seen: shares(50) });
  expect(
    await rowsOf(
      'select percentual_ideal::int as share, quantidade_sugerida::int as quantity from mix_ideal_tipo_cliente order by 1',
    ),
  ).toEqual([
    { share: 30, quantity: 1 },
    { share: 70, quantity: 9 },
  ]);
});

// The first save creates the plan and passes no seen. The second passes the same two stops as both
// seen and edited, with only the name changed, so the stops count as untouched. Replacing the
// stored list with the form's would bring Bruno back and make the count 2 instead of 1.
test('a renamed plan does not bring back the customer whom a colleague has taken out', async () => {
  const [id, seller, anna, bruno] = [newId(), newId(), newId(), newId()];
  await backend.db.exec(`
    insert into vendedores (id, tenant_id, codigo, nome) values ('${seller}', '${who.tenantId}', '1', 'Rita');
    insert into clientes (id, tenant_id, codigo, razao_social) values
      ('${anna}', '${who.tenantId}', '1', 'Anna'), ('${bruno}', '${who.tenantId}', '2', 'Bruno');`);
  const stop = (cliente_id: string) => ({ cliente_id, dia_semana: 'segunda' as const });
  const content = { vendedor_id: asVendedorId(seller), itens: [stop(anna), stop(bruno)] };
  const head = { id, nome: 'Centro', data_inicio: '2026-03-02' as const, vendedor_id: content.vendedor_id };
  const roteiro = { ...head, distancia_total_km: null, tempo_estimado_minutos: null };
  await saveRoteiro({ roteiro, itens: content.itens, dias: [] });
  await colleague('delete from roteiro_itens where cliente_id = $1', [bruno]);
  const seen = { ...content, nome: 'Centro', data_inicio: head.data_inicio };
  await saveRoteiro({ roteiro: { ...roteiro, nome: 'Bairros' }, itens: content.itens, dias: [], seen });
  expect(
    await rowsOf('select nome, (select count(*)::int from roteiro_itens) as stops from roteiros'),
  ).toEqual([{ nome: 'Bairros', stops: 1 }]);
});

// Here both saves start from the same earlier state and run together, so merging with a list read
// a moment before is not enough: the second write must also take in what the first has just
// stored.
describe('two save the same list in the same moment', () => {
  const bonusCombo = async (id: string) =>
    (await hooks.use(useCombosMixBonus)).data!.find((combo) => combo.id === id)!;
  // New ids on every call, so the two saves bring separate tiers and separate items and cannot be
  // matched by id.
  const tier = (atLeast: number, product: string) => ({
    id: newId(),
    qtd_venda_minima: atLeast,
    qtd_bonus_maxima: 1,
    itens: [{ id: newId(), produto_id: product, preco_unitario: 0 }],
  });
  const shopLine = (produto_externo_id: string) => ({
    produto_tipo: 'externo' as const,
    produto_interno_id: null,
    produto_externo_id,
    quantidade: 1,
  });

  // The function begin stores the record under the given id and returns a function that saves one
  // more entry from that starting point. The query in left takes the same id as its only parameter
  // and must name its column id, because the shared test body reads that field.
  test.each<{
    what: string;
    begin: (id: string) => Promise<(added: string) => Promise<unknown>>;
    left: string;
  }>([
    {
      what: 'products of a combo, with its price',
      // Each save adds one line of 1 × 10. The query below returns rows only when the stored price
      // is 20, so a price that counts just one of the lines shows up as an empty result even if
      // both lines were kept.
      begin: async (id) => {
        await createCombo({ id, codigo: id, nome: 'Kit', itens: [] });
        const lineOf = (produto_id: string) => ({ produto_id, quantidade: 1, preco_unitario: 10 });
        return (added) => updateCombo({ id, ...changedColumns({ itens: [] }, { itens: [lineOf(added)] }) });
      },
      left: `select i.produto_id as id from combos c join combos_itens i on i.combo_id = c.id
             where c.id = $1 and c.preco_sugerido = 20`,
    },
    {
      what: 'products of a group combo',
      begin: async (id) => {
        const create = await hooks.use(useCreateComboGrupo);
        const combo = { id, codigo: id, nome: 'Grupo', produtos: [] };
        await create.mutateAsync(combo as unknown as Parameters<typeof create.mutateAsync>[0]);
        // The hook is opened inside the returned function, so each of the two saves makes its own
        // call to it, as two separate users would.
        return async (added) => {
          const produtos = [{ produto_id: added, operacao: null, preco_unitario: null }];
          const { mutateAsync } = await hooks.use(useUpdateComboGrupo);
          return mutateAsync({ id, ...changedColumns({ produtos: [] }, { produtos }) });
        };
      },
      left: 'select produto_id as id from combos_grupo_produtos where combo_grupo_id = $1',
    },
    {
      what: 'tiers of a bonus combo',
      begin: async (id) => {
        const create = await hooks.use(useCreateComboMixBonus);
        const combo = { id, codigo: id, nome: 'Bônus', produtos_elegiveis_ids: [], faixas: [] };
        await create.mutateAsync(combo as unknown as Parameters<typeof create.mutateAsync>[0]);
        // Read once, before either save, so both have the same earlier list to compare with.
        const { faixas } = await bonusCombo(id);
        return async (added) => {
          const { mutateAsync } = await hooks.use(useUpdateComboMixBonus);
          // The minimum quantity differs, 10 for one save and 20 for the other, so the two tiers
          // do not claim the same threshold.
          const more = [tier(added === own ? 10 : 20, added)];
          return mutateAsync({ id, ...changedColumns({ faixas }, { faixas: more }) });
        };
      },
      left: `select i.produto_id as id from combos_mix_bonus_faixas f
             join combos_mix_bonus_faixa_itens i on i.faixa_id = f.id where f.combo_id = $1`,
    },
    {
      what: 'customers who see a combo',
      // Nothing is stored beforehand: both saves start from empty rules and each allows one
      // customer. Since both also set the mode permitir, the lists of values are what has to be
      // merged.
      begin: async (combo_id) => async (added) => {
        const seen = noVisibilityRules();
        const rules = { ...seen, cliente: { modo: 'permitir' as const, valores: [added] } };
        const { mutateAsync } = await hooks.use(useSaveComboVisibilidade);
        return mutateAsync({ combo_id, escopo: 'combo', seen, rules });
      },
      left: 'select valor as id from combo_visibilidade where combo_id = $1',
    },
    {
      what: 'recommended products',
      begin: async (tipoClienteId) => {
        await colleague(
          `insert into tipos_cliente (id, tenant_id, codigo, descricao) values ($1, $2, 'B', 'Bar')`,
          [tipoClienteId, who.tenantId],
        );
        return async (produto_id) => {
          const { mutateAsync } = await hooks.use(useSaveMixIdealProdutos);
          const product = { produto_id, codigo: '', nome: '', motivo: '', tipo_item: 'BASE' };
          return mutateAsync({ tipoClienteId, produtos: [product], seen: [] });
        };
      },
      left: 'select produto_id as id from mix_ideal_produtos where tipo_cliente_id = $1 and ativo',
    },
    {
      what: 'goods of a shop kit',
      begin: async (id) => {
        const shop = newId();
        await backend.db.exec(`
          insert into clientes (id, tenant_id, codigo, razao_social) values ('${shop}', '${who.tenantId}', 'L', 'Loja');
          insert into vitrines (id, tenant_id, cliente_id, nome_loja) values ('${shop}', '${who.tenantId}', '${shop}', 'Loja');
          insert into vitrine_produtos_externos (id, tenant_id, vitrine_id, nome, preco_venda) values
            ('${own}', '${who.tenantId}', '${shop}', 'Vela', 5), ('${colleagues}', '${who.tenantId}', '${shop}', 'Copo', 5),
            ('${third}', '${who.tenantId}', '${shop}', 'Prato', 5);
          insert into vitrine_combos (id, tenant_id, vitrine_id, nome, preco_combo) values ('${id}', '${who.tenantId}', '${shop}', 'Festa', 9);
          insert into vitrine_combo_itens (combo_id, produto_tipo, produto_externo_id) values ('${id}', 'externo', '${third}')`);
        // The kit starts with third, and each save swaps it for its own product. So this case
        // checks removal as well: both take out the same line, the one that comes second must cope
        // with its being gone, and third must not return.
        const seenLines = [shopLine(third)];
        return async (added) => {
          const { mutateAsync } = await hooks.use(useSaveCombo);
          return mutateAsync({ id, combo: {}, seenLines, lines: [shopLine(added)], sold: [] });
        };
      },
      left: 'select produto_externo_id as id from vitrine_combo_itens where combo_id = $1',
    },
    {
      what: 'stops of a plan',
      // Like the shop kit, the plan starts with a stop at third, which both saves replace. The
      // customers are stored under the three shared ids, so the result can be compared with own
      // and colleagues.
      begin: async (id) => {
        const seller = asVendedorId(newId());
        await backend.db.exec(`
          insert into vendedores (id, tenant_id, codigo, nome) values ('${seller}', '${who.tenantId}', '2', 'Davi');
          insert into clientes (id, tenant_id, codigo, razao_social) values
            ('${own}', '${who.tenantId}', '3', 'Carla'), ('${colleagues}', '${who.tenantId}', '4', 'Duda'),
            ('${third}', '${who.tenantId}', '5', 'Edu');`);
        const stop = (cliente_id: string) => ({ cliente_id, dia_semana: 'terca' as const });
        const seen = { nome: 'Norte', data_inicio: '2026-03-02' as const, vendedor_id: seller };
        const roteiro = { ...seen, id, distancia_total_km: null, tempo_estimado_minutos: null };
        await saveRoteiro({ roteiro, itens: [stop(third)], dias: [] });
        return (added) =>
          saveRoteiro({ roteiro, itens: [stop(added)], dias: [], seen: { ...seen, itens: [stop(third)] } });
      },
      left: 'select cliente_id as id from roteiro_itens where roteiro_id = $1',
    },
    {
      what: 'people who see a dashboard',
      // The list is an array in a single column, not rows of their own, so both saves update the
      // same value of the same row. By now there are several profiles, hence the limit 1 in the
      // insert.
      begin: async (id) => {
        await colleague(
          `insert into bi_dashboards (id, tenant_id, user_id, name) select $1, $2, id, 'Metas' from profiles limit 1`,
          [id, who.tenantId],
        );
        return async (added) => {
          const { mutateAsync } = await hooks.use(useUpdateBiDashboard);
          return mutateAsync({
            id,
            ...changedColumns({ allowed_user_ids: [] as string[] }, { allowed_user_ids: [added] }),
          });
        };
      },
      left: 'select unnest(allowed_user_ids) as id from bi_dashboards where id = $1',
    },
  ])('$what', async ({ begin, left }) => {
    const id = newId();
    const add = await begin(id);
    // Both functions come from one begin and neither knows of the other's entry. Promise.all fails
    // if either save is refused, so turning one user away does not pass for a merge.
    await Promise.all([add(own), add(colleagues)]);
    const found = (await rowsOf(left, [id])).map((row) => row.id);
    // Which save lands first is left open, so both sides are sorted before they are compared.
    expect(found.sort()).toEqual([own, colleagues].sort());
  });
});

/**
 * With never as the parameter type, hooks that take quite different changes all fit this one type.
 * The price is that the caller has to cast its argument.
 */
type Saving = { mutateAsync: (changes: never) => Promise<unknown> };

describe('settings keep what a colleague has changed beside them', () => {
  const one = newId();
  // A function, because the body of a describe runs while the tests are being collected, before
  // beforeAll has filled in the ids. For the same reason made is a function that gets them when
  // the test runs.
  const owner = () => ({ tenant: who.tenantId, crm: who.companyId });

  // The statement in theirs must have the form "update table set ...", since the test body takes
  // the table's name from it. The two sides change different columns, and left lists both results.
  test.each<{
    what: string;
    made: (ids: ReturnType<typeof owner>) => string;
    theirs: string;
    hook: () => Saving;
    change: object;
    /** What finds the row. */
    of?: object;
    left: object;
  }>([
    {
      what: 'the engine of the ideal mix',
      made: ({ tenant }) => `
        insert into tipos_cliente (id, tenant_id, codigo, descricao) values ('${one}', '${tenant}', 'E', 'Empório');
        insert into mix_ideal_config (tenant_id, tipo_cliente_id) values ('${tenant}', '${one}')`,
      theirs: 'update mix_ideal_config set percentual_acrescimo_volume = 33',
      hook: useSaveMixIdealConfig,
      change: { limite_sugestoes: 7 },
      of: { tipo_cliente_id: one },
      left: { limite_sugestoes: 7, percentual_acrescimo_volume: 33 },
    },
    {
      what: 'the band of a line',
      made: ({ tenant }) => `
        insert into linhas_produto (id, tenant_id, codigo, nome) values ('${one}', '${tenant}', 'F', 'Frios');
        insert into mix_comercial_config (tenant_id, linha_produto_id) values ('${tenant}', '${one}')`,
      theirs: 'update mix_comercial_config set percentual_maximo = 40',
      hook: useSaveMixComercialLinhaConfig,
      change: { percentual_minimo: 5 },
      of: { linha_produto_id: one },
      left: { percentual_minimo: 5, percentual_maximo: 40 },
    },
    {
      what: 'a predictive model',
      made: ({ tenant }) => `insert into ml_models (tenant_id, tipo) values ('${tenant}', 'churn')`,
      theirs: 'update ml_models set threshold = 0.9',
      hook: useSaveMlModel,
      change: { modo: 'ativo' },
      of: { tipo: 'churn' },
      left: { modo: 'ativo', threshold: 0.9 },
    },
    {
      what: 'the sender of e-mails',
      made: ({ crm }) => `
        insert into crm_email_settings (company_id, from_email, from_name) values ('${crm}', 'a@b.com', 'CRM')`,
      theirs: `update crm_email_settings set signature_html = 'Abraço'`,
      hook: useSaveEmailSettings,
      change: { from_name: 'Vendas' },
      left: { from_name: 'Vendas', signature_html: 'Abraço' },
    },
    {
      what: 'the scores of leads',
      made: ({ crm }) => `insert into crm_leads_config (company_id) values ('${crm}')`,
      theirs: 'update crm_leads_config set limite_alerta_percentual = 12',
      hook: useSaveCrmLeadsConfig,
      change: { peso_recencia: 10, peso_credito: 50 },
      left: { peso_recencia: 10, peso_credito: 50, limite_alerta_percentual: 12 },
    },
    {
      what: 'an activity of promoters',
      made: ({ tenant }) => `
        insert into operacoes_promotor (id, tenant_id, codigo, descricao) values ('${one}', '${tenant}', '1', 'Repor')`,
      theirs: `update operacoes_promotor set codigo = 'R'`,
      hook: operacaoWrites.useUpdate,
      change: { descricao: 'Repor gôndola' },
      of: { id: one },
      left: { codigo: 'R', descricao: 'Repor gôndola' },
    },
    {
      what: 'a query',
      made: ({ tenant }) => `
        insert into custom_sqls (id, tenant_id, name, sql) values ('${one}', '${tenant}', 'Vendas', 'select 1')`,
      theirs: `update custom_sqls set sql = 'select 2'`,
      // This save takes the whole record along with what was seen, so the wrapper fills in the
      // seen values and replaces just the name. The sql it sends is the old select 1, equal to the
      // seen one, and must not overwrite the colleague's select 2.
      hook: () => {
        const { mutateAsync } = useCustomSqls().save;
        const seen = { name: 'Vendas', sql: 'select 1' };
        return { mutateAsync: ({ name }: { name: string }) => mutateAsync({ id: one, seen, ...seen, name }) };
      },
      change: { name: 'Vendas do mês' },
      left: { name: 'Vendas do mês', sql: 'select 2' },
    },
    {
      what: 'a mapping',
      made: ({ tenant }) => `
        insert into sync_field_mappings (tenant_id, table_name, source_table, field_mappings)
        values ('${tenant}', 'produtos', 'itens', '{"codigo": "cod"}')`,
      theirs: `update sync_field_mappings set field_mappings = '{"codigo": "cod", "nome": "descr"}'`,
      // The wrapper ignores the changes passed to it, which is why change is empty, and builds the
      // edit itself. Both sides started from codigo; the colleague added nome and this form adds
      // unidade, all inside one column, so the merge has to go field by field and end with three.
      hook: () => {
        const { saveMapping } = useSyncMappings();
        const seen = mappingOf({
          table_name: 'produtos',
          source_table: 'itens',
          field_mappings: { codigo: 'cod' },
        } as never);
        const mapping = { ...seen, upsertKey: 'codigo', fields: { codigo: 'cod', unidade: 'un' } };
        return { mutateAsync: async () => saveMapping({ mapping, seen }) };
      },
      change: {},
      left: { upsert_key: 'codigo', field_mappings: { codigo: 'cod', nome: 'descr', unidade: 'un' } },
    },
  ])('$what', async ({ made, theirs, hook, change, of, left }) => {
    await backend.db.exec(made(owner()));
    const table = /update (\w+)/.exec(theirs)![1];
    // Returns every row of the table as an object. The comparison with a list of one also demands
    // that the table holds a single row, so an earlier test must not leave any there.
    const stored = async () =>
      (await rowsOf(`select to_jsonb(t) as row from ${table} t`)).map(({ row }) => row);
    // Read before the colleague's update, so it plays the part of the form's outdated values.
    const [before] = await stored();
    const { mutateAsync } = await hooks.use(hook);
    await colleague(theirs);
    await mutateAsync({ ...of, ...changedColumns(before as object, change) } as never);
    // Polled instead of read once, so a write that lands shortly after mutateAsync has resolved
    // still counts.
    await vi.waitFor(async () => expect(await stored()).toMatchObject([left]));
  });
});

describe('the operator of the platform edits a record that an administrator has changed', () => {
  // The password in the environment and the storage for the session are put in place before the
  // console is opened with that same password. The map stands in for sessionStorage and, like it,
  // gives null for an unknown key.
  beforeAll(async () => {
    vi.stubEnv('SUPER_ADMIN_PASSWORD', 'chave');
    const session = new Map<string, string>();
    vi.stubGlobal('sessionStorage', {
      getItem: (key: string) => session.get(key) ?? null,
      setItem: (key: string, value: string) => session.set(key, value),
    });
    await openConsole('chave');
  });
  // Puts back the shared answer, which the tests of this group replace with their own.
  afterAll(() => {
    vi.unstubAllEnvs();
    answerBothChanged(asked);
  });
  // Returns a function so that the tenant id is read when the hook is used. Read while the table
  // of cases is being built, it would still be empty.
  const hookOf = (writes: { writesOf: (tenantId: string) => { useUpdate: () => unknown } }) => () =>
    writes.writesOf(who.tenantId).useUpdate() as { mutateAsync: (changes: object) => Promise<unknown> };

  // The first name in columns is a column that only the administrator changes; the second is
  // changed by both and leads to a question.
  test.each<{
    what: string;
    made: string;
    columns: readonly [theirs: string, both: string];
    hook: () => { mutateAsync: (changes: object) => Promise<unknown> };
    table: string;
  }>([
    {
      what: 'the settings of a company',
      table: 'empresa_configuracoes',
      made: `insert into empresa_configuracoes (tenant_id) values ($1) on conflict do nothing`,
      columns: ['cidade', 'website'],
      hook: () => useUpdateWorkspaceConfig(who.tenantId) as never,
    },
    {
      what: 'an outside database',
      table: 'external_db_config',
      made: `insert into external_db_config (tenant_id, nome, host, database_name, username, password)
             values ($1, 'ERP', 'erp.local', 'erp', 'leitor', 'x')`,
      columns: ['nome', 'host'],
      hook: hookOf(workspaceExternalDbs),
    },
    {
      what: 'a query',
      table: 'custom_sqls',
      made: `insert into custom_sqls (tenant_id, name, sql) values ($1, 'Vendas', 'select 1')`,
      columns: ['name', 'sql'],
      hook: hookOf(workspaceCustomSqls),
    },
    {
      what: 'a mapping',
      table: 'sync_field_mappings',
      made: `insert into sync_field_mappings (tenant_id, table_name, source_table) values ($1, 'clientes', 'cli')`,
      columns: ['upsert_key', 'source_table'],
      hook: () => useSaveWorkspaceSyncMapping(who.tenantId) as never,
    },
  ])('$what', async ({ made, table, columns: [theirs, both], hook }) => {
    const questions: BothChanged[] = [];
    // Answers no to every question and notes it down. The refusal means that the colleague's value
    // stays, which the expectation on the row confirms.
    answerBothChanged(async (changes) => {
      questions.push(...changes);
      return false;
    });
    await colleague(made, [who.tenantId]);
    const read = async () =>
      (await rowsOf(`select * from ${table} where tenant_id = $1`, [who.tenantId]))[0]!;
    const seen = await read();
    // Changes all rows of the tenant, including those left by earlier tests in the same table, so
    // whichever row is read first afterwards carries the colleague's values.
    await colleague(`update ${table} set ${theirs} = 'Colega', ${both} = 'Colega' where tenant_id = $1`, [
      who.tenantId,
    ]);
    const { mutateAsync } = await hooks.use(hook);
    const change = changedColumns({ [both]: seen[both] }, { [both]: 'Operador' });
    // The column table_name goes along for the mapping, which has one; where the row has no such
    // column the value is undefined.
    await mutateAsync({ id: seen.id, table_name: seen.table_name, ...change });
    expect(await read()).toMatchObject({ [theirs]: 'Colega', [both]: 'Colega' });
    // Exactly one question is expected, for the column both have changed. The other column was not
    // edited by the operator, so it must be kept without asking.
    expect(questions).toMatchObject([{ mine: 'Operador', theirs: 'Colega' }]);
  });

  // The form saw crm switched off and sends it that way while switching bi on. Only bi differs
  // from what was seen, so the column has to be merged key by key: the administrator's crm stays
  // on and all three end up true.
  test('each switches another module of a company', async () => {
    const seen = { modulos_permitidos: { vendas: true, crm: false, bi: false } };
    const modules = async () => (await rowsOf('select modulos_permitidos from tenants'))[0];
    await colleague('update tenants set modulos_permitidos = $1', [{ vendas: true, crm: true, bi: false }]);
    const { mutateAsync } = await hooks.use(useUpdateTenant);
    const changes = changedColumns(seen, { modulos_permitidos: { vendas: true, crm: false, bi: true } });
    await mutateAsync({ id: who.tenantId, ...changes } as Parameters<typeof mutateAsync>[0]);
    expect(await modules()).toEqual({ modulos_permitidos: { vendas: true, crm: true, bi: true } });
  });
});
