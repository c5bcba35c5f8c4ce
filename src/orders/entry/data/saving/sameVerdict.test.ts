/*
 * Puts one order before the form's rules and before the backend and expects the same verdict from
 * both: sent, held for approval or refused. Each case describes its rule twice, as objects for the
 * form and as SQL for the backend, and the two have to be changed together. Portal cases take
 * another way: the buyer signs in, the cart is priced from what he can read, and the backend must
 * ask the same total. Two further tests compare the stored taxes with the form's and check the
 * days on which a campaign is in force. Company, customer and products are set up once; what a
 * case adds is wiped before the next test.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { fetchCartMarket } from '@/b2b/data/market';
import { sendB2BOrder } from '@/b2b/data/orders';
import { priceCart } from '@/b2b/rules/order';
import { supabase } from '@/backend/client';
import { openTestBackend } from '@/backend/testBackend';
import type { Json } from '@/backend/types';
import { asVendedorId } from '@/shared/ids';
import { isSaveBlocked, orderChecks } from '../../rules/checks/orderChecks';
import { orderTotals } from '../../rules/checks/totals';
import {
  campaign,
  customer,
  market,
  openForm,
  pricesOf,
  product,
  company as usualRules,
} from '../../rules/fixture';
import type { CompanyRules } from '../../rules/market';
import { orderInput } from '../../rules/saving/orderInput';
import { createPayload, linePayload } from '../../rules/saving/payload';
import { fetchActiveCampaigns } from '../activeCampaigns';

/**
 * Makes a fixed UUID out of a small number: 7 gives one that ends in 000000000007. The ids have to
 * be known early, because the list of cases is built before beforeAll runs. A new row needs a
 * number of its own.
 */
const id = (place: number) => `00000000-0000-4000-8000-${String(place).padStart(12, '0')}`;
const coffee = id(1);
const gift = id(2);
const shop = id(3);
const table = id(4);
const bonusTable = id(5);
const condition = id(6);
const method = id(7);
const branch = id(8);
const operation = id(9);
const seller = id(10);
const group = id(11);
const tier = id(12);
const giftOperation = id(13);
/**
 * Opened in beforeAll, so the cases may use it only inside functions that run later.
 */
let company: Awaited<ReturnType<typeof openTestBackend>>;

beforeAll(async () => {
  company = await openTestBackend();
  const userId = await company.addMember('ana@exemplo.com.br');
  const tenant = company.tenantId;
  // Rows that others refer to come first: the price tables before the customer, the seller before
  // the link to him. Note that vendedor_id in configuracoes is filled with the user's id, not with
  // the seller's.
  await company.db.exec(`
    insert into tabelas_preco (id, tenant_id, codigo, nome) values
      ('${table}', '${tenant}', '1', 'Varejo'), ('${bonusTable}', '${tenant}', '9', 'Bonificação');
    insert into condicoes_pagamento (id, tenant_id, codigo, descricao, parcelas, valor_minimo_parcela)
      values ('${condition}', '${tenant}', '0', '3x', 3, 150);
    insert into formas_pagamento (id, tenant_id, codigo, descricao) values ('${method}', '${tenant}', '1', 'Boleto');
    insert into filiais (id, tenant_id, codigo, nome) values ('${branch}', '${tenant}', 'F', 'Matriz');
    insert into operacoes (id, tenant_id, codigo, descricao) values
      ('${operation}', '${tenant}', 'V', 'VENDA'), ('${giftOperation}', '${tenant}', '0002', 'BONIFICAÇÃO');
    insert into vendedores (id, tenant_id, codigo, nome, user_id) values ('${seller}', '${tenant}', '1', 'Ana', '${userId}');
    insert into produtos (id, tenant_id, codigo, nome, preco_base) values
      ('${coffee}', '${tenant}', 'A', 'Café', 10), ('${gift}', '${tenant}', 'X', 'Caneca', 40);
    insert into precos_produto (tenant_id, produto_id, tabela_preco_id, preco)
      values ('${tenant}', '${gift}', '${bonusTable}', 40);
    insert into clientes (id, tenant_id, codigo, razao_social, vendedor_id, uf, tabela_preco_id)
      values ('${shop}', '${tenant}', '1', 'Bar', '${seller}', 'SP', '${table}');
    insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id) values ('${tenant}', '${shop}', '${seller}');
    insert into configuracoes (tenant_id, vendedor_id) values ('${tenant}', '${userId}');`);
  // The portal cases need a second login, which has the role of a customer and belongs to the
  // shop.
  const buyer = await company.addMember('bar@exemplo.com.br');
  await company.db.exec(`
    insert into user_roles (user_id, role) values ('${buyer}', 'cliente');
    insert into clientes_usuarios (tenant_id, user_id, cliente_id) values ('${tenant}', '${buyer}', '${shop}');`);
}, 60_000);
/**
 * The client is shared, so a sign-in replaces whoever was signed in before; each test that sends
 * something signs in first.
 */
const enterAs = (email: string) => supabase.auth.signInWithPassword({ email, password: company.password });
afterAll(() => company.close());
// Wipes what a case may have stored and sets the customer and the debtor rule back to normal. Of
// the prices only those in the shop's table go, as the gift's price in the bonus table belongs to
// the common set-up. A case that writes to a further table has to add it here.
beforeEach(() =>
  company.db.exec(`
    delete from pedidos; delete from boletos; delete from desconto_maximo_vendedor; delete from politicas_desconto;
    delete from desconto_maximo_uf_valor; delete from campanhas_comerciais; delete from combos_mix_bonus;
    delete from empresa_configuracoes; delete from combos; delete from combos_grupo;
    delete from precos_produto where tabela_preco_id = '${table}';
    update clientes set status = 'ativo'; update configuracoes set bloquear_cliente_inadimplente = false;`),
);

type Form = ReturnType<typeof openForm>;
/**
 * From the backend's side, sent means stored as pending, approval means stored with another
 * status, and refused means not stored.
 */
type Verdict = 'sent' | 'approval' | 'refused';
type Case = {
  name: string;
  verdict: Verdict;
  rules?: Partial<CompanyRules>;
  /** The same rule twice: as the form has read it, and as the backend holds it. */
  read?: Parameters<typeof market>[0];
  /**
   * Runs as it stands after the company's settings are written. It may hold several statements,
   * but no parameters.
   */
  stored?: string;
  /**
   * Runs once the form holds 30 units of coffee, so it changes an order that is already filled.
   */
  write?: (form: Form) => void;
  /** The customer orders for himself, and both sides ask the same of him. */
  portal?: { coffee?: number; gift?: number; asks: number };
};

/**
 * Takes the discount as typed text, the way the input field delivers it, and sets it for the whole
 * order.
 */
const cut =
  (text: string) =>
  (form: Form): void =>
    void form.send({ type: 'generalDiscountEntered', text, overwrite: true });
/**
 * Changes the operation in the header only; the lines stay ordinary sales lines.
 */
const giveAll = (form: Form): void =>
  void form.send({ type: 'headerChanged', changes: { operacaoId: giftOperation } });
/**
 * What a case reads replaces whole entries of the market, so a case that changes one of these
 * settings has to spread the others from here.
 */
const own = market().own!;
/**
 * The form reads a sum of overdue titles, the backend a single title that fell due five days ago.
 * Spread into a case, this fills both sides at once.
 */
const overdue = {
  read: { receivables: { customerId: shop, vencidos: 1, aVencer: 0, valorTotal: 10 } },
  stored: `insert into boletos (tenant_id, cliente_id, numero_boleto, valor, data_vencimento)
    select tenant_id, id, '1', 10, current_date - 5 from clientes`,
};
/**
 * The band starts at 30 units, exactly what the form orders. Its 15 % passes without approval,
 * although 10.5 % entered by hand does not: an earned discount is not held against the limit.
 */
const volume = {
  id: id(50),
  nome: 'Volume',
  ativo: true,
  produto_id: coffee,
  grupo_id: null,
  cliente_id: null,
  prioridade: 0,
  faixas_desconto: [{ id: id(51), quantidade_minima: 30, quantidade_maxima: null, percentual_desconto: 15 }],
};
/**
 * From 20 units of coffee on, up to two mugs may go along at 1.00 each instead of their usual
 * 40.00.
 */
const mixBonus = {
  id: group,
  codigo: 'M',
  nome: 'Mix',
  elegiveis: [{ id: id(60), produto_id: coffee }],
  faixas: [
    {
      id: tier,
      qtd_venda_minima: 20,
      qtd_bonus_maxima: 2,
      itens: [{ produto_id: gift, preco_unitario: 1 }],
    },
  ],
};
/**
 * The same combo and tier under the same ids, since the order sent to the backend names them. The
 * last statement has no semicolon, so a case that adds more has to begin with one.
 */
const storedMix = `
  insert into combos_mix_bonus (id, tenant_id, codigo, nome) select '${group}', id, 'M', 'Mix' from tenants;
  insert into combos_mix_bonus_elegiveis (combo_id, produto_id) values ('${group}', '${coffee}');
  insert into combos_mix_bonus_faixas (id, combo_id, qtd_venda_minima, qtd_bonus_maxima) values ('${tier}', '${group}', 20, 2);
  insert into combos_mix_bonus_faixa_itens (faixa_id, produto_id, preco_unitario) values ('${tier}', '${gift}', 1)`;
/**
 * Picks the gift while the order still has its 30 units, and sets the sold quantity afterwards.
 * With 20 the gift has to survive a cut to the very minimum of its tier. With 30 the backend also
 * knows a higher tier that gives something else, and the gift of the lower one must still be
 * accepted.
 */
const giveMix = (sold: number) => (form: Form) => {
  form.send({
    type: 'mixBonusPicked',
    suggestion: { comboId: group, comboNome: 'Mix', faixaId: tier, operacao: null } as never,
    chosen: [{ produtoId: gift, produtoCodigo: 'X', produtoNome: 'Caneca', precoUnitario: 1, quantidade: 2 }],
  } as never);
  form.send({ type: 'quantityEntered', lineId: form.line(coffee).id, quantity: sold });
};

/**
 * A null as upper end means no limit. Written into the SQL text it becomes the word null, which is
 * what the column needs.
 */
const band = (least: number, most: number | null, percent: number) => ({ least, most, percent });
/**
 * The target is a column name and an id with one space between, which the text splits apart. The
 * days are offsets from today for the first and last day: '-9, -1' ended yesterday, '1, 9' begins
 * tomorrow, and the default is in force today only. The subscripts are 1 and 2 because PostgreSQL
 * counts array elements from one.
 */
const openPolicy = (place: number, aimedAt: string, bands: ReturnType<typeof band>[], days = '0, 0') => `
  insert into politicas_desconto (id, tenant_id, nome, ${aimedAt.split(' ')[0]}, permitir_desconto_b2b, data_inicio, data_fim)
  select '${id(place)}', id, 'P${place}', '${aimedAt.split(' ')[1]}', true, current_date + (array[${days}])[1],
    current_date + (array[${days}])[2] from tenants;
  ${bands
    .map(
      ({ least, most, percent }) =>
        `insert into faixas_desconto (politica_id, quantidade_minima, quantidade_maxima, percentual_desconto)
         values ('${id(place)}', ${least}, ${most}, ${percent});`,
    )
    .join('\n')}`;
/**
 * The ids are joined into one SQL array, and unnest turns it into one row for each product of the
 * combo.
 */
const openCombo = (place: number, products: string[], percent: number) => `
  insert into combos (id, tenant_id, codigo, nome, desconto_percentual, permitir_desconto_b2b)
  select '${id(place)}', id, 'C${place}', 'C${place}', ${percent}, true from tenants;
  insert into combos_itens (combo_id, produto_id)
  select '${id(place)}', unnest(array['${products.join("', '")}']::uuid[]);`;

// Unless a case changes it, the order is 30 × 10.00 = 300.00 in three instalments. A minimum order
// of 300 therefore passes and one of 301 does not, and an instalment of 100.00 falls short of the
// 150 that the payment condition asks once that check is on. The limits are tested on both sides
// of their edge where possible, as with 10 % and 10.5 % of discount.
test.each<Case>([
  { name: 'an ordinary order', verdict: 'sent' },
  { name: 'less than the minimum order', verdict: 'refused', rules: { valor_minimo_pedido: 301 } },
  { name: 'the minimum order', verdict: 'sent', rules: { valor_minimo_pedido: 300 } },
  { name: 'a small instalment', verdict: 'refused', rules: { validar_valor_minimo_parcela: true } },
  { name: 'typing closed', verdict: 'refused', rules: { bloquear_digitacao_pedidos: true } },
  {
    name: 'a blocked customer',
    verdict: 'refused',
    read: { customers: [customer(shop, { status: 'Bloqueado', tabela_preco_id: table })] },
    stored: `update clientes set status = 'Bloqueado'`,
  },
  { name: 'overdue titles on credit', verdict: 'refused', ...overdue },
  {
    name: 'overdue titles where debtors buy nothing',
    verdict: 'refused',
    read: { ...overdue.read, own: { ...own, bloquear_cliente_inadimplente: true } },
    stored: `${overdue.stored}; update configuracoes set bloquear_cliente_inadimplente = true`,
  },
  { name: 'a discount within the limit', verdict: 'sent', write: cut('10') },
  { name: 'a discount beyond it', verdict: 'approval', write: cut('10.5') },
  {
    name: 'a discount beyond it where nobody approves',
    verdict: 'refused',
    rules: { permitir_envio_aprovacao: false },
    write: cut('10.5'),
  },
  {
    name: "a discount above the salesperson's",
    verdict: 'refused',
    read: { sellerCeilings: { customerId: shop, byProduct: { [coffee]: 3 } } },
    stored: `insert into desconto_maximo_vendedor (tenant_id, percentual_desconto) select id, 3 from tenants`,
    write: cut('4'),
  },
  {
    name: "a discount above the state's",
    verdict: 'refused',
    read: { stateBands: [{ sg_uf: 'SP', vl_pedido: 300, vl_desconto: 3 }] },
    stored: `insert into desconto_maximo_uf_valor (tenant_id, sg_uf, vl_pedido, vl_desconto) select id, 'SP', 300, 3 from tenants`,
    write: cut('4'),
  },
  {
    name: 'what the quantity earns',
    verdict: 'sent',
    read: { policies: [volume] as never },
    stored: `insert into politicas_desconto (id, tenant_id, nome, produto_id) select '${volume.id}', id, 'V', '${coffee}' from tenants;
      insert into faixas_desconto (politica_id, quantidade_minima, percentual_desconto) values ('${volume.id}', 30, 15)`,
  },
  {
    name: 'a gift within the limit',
    verdict: 'sent',
    rules: { controle_bonificacao_ativo: true, valor_maximo_bonificacao_sem_aprovacao: 40 },
    // One mug is worth 40.00 in the bonus table, so it meets the limit of 40 exactly, and meeting
    // it is allowed.
    write: (form) => form.send({ type: 'bonusProductAdded', product: form.draft.market.products.get(gift)! }),
  },
  {
    name: 'a gift beyond it',
    verdict: 'approval',
    rules: { controle_bonificacao_ativo: true, valor_maximo_bonificacao_sem_aprovacao: 39 },
    // The same mug, one real above the limit of 39: the order is kept but has to be approved.
    write: (form) => form.send({ type: 'bonusProductAdded', product: form.draft.market.products.get(gift)! }),
  },
  {
    name: 'what a campaign gives',
    verdict: 'sent',
    read: { campaigns: [campaign({ id: 7, vl_minimo_pedido: 300, nr_produtos_minimo: 1 })] },
    stored: `insert into campanhas_comerciais (id, tenant_id, cd_produto_compra, qt_produto_compra, cd_produto_ganha,
      qt_produto_ganha, vl_produto_ganha, id_opcao_qtd, vl_minimo_pedido, nr_produtos_minimo)
      select 7, id, 'A', 10, 'X', 1, 0, 2, 300, 1 from tenants`,
  },
  {
    name: 'what a mix combo gives',
    verdict: 'sent',
    rules: { controle_bonificacao_ativo: true, valor_maximo_bonificacao_sem_aprovacao: 1 },
    read: { mixBonusCombos: [mixBonus] as never },
    stored: storedMix,
    write: giveMix(20),
  },
  {
    name: 'what a mix combo gave before more was bought',
    verdict: 'sent',
    read: { mixBonusCombos: [mixBonus] as never },
    stored: `${storedMix};
      insert into combos_mix_bonus_faixas (id, combo_id, qtd_venda_minima, qtd_bonus_maxima) values ('${id(61)}', '${group}', 30, 2);
      insert into combos_mix_bonus_faixa_itens (faixa_id, produto_id, preco_unitario) values ('${id(61)}', '${coffee}', 1)`,
    write: giveMix(30),
  },
  {
    name: 'goods sold under a gift operation, where gifts are controlled',
    verdict: 'approval',
    rules: { controle_bonificacao_ativo: true },
    write: giveAll,
  },
  { name: 'goods sold under a gift operation, where they are not', verdict: 'sent', write: giveAll },
  {
    name: 'remarks that somebody wants to read',
    verdict: 'approval',
    rules: { aprovacao_pedido_com_observacao: true },
    // Only the remark differs from the ordinary order, so the approval can have no other cause.
    write: (form) => form.send({ type: 'headerChanged', changes: { observations: 'Cedo' } }),
  },
  {
    name: 'a customer pays his table, and the base price where it says nothing',
    verdict: 'sent',
    stored: `insert into precos_produto (tenant_id, produto_id, tabela_preco_id, preco) select id, '${gift}', '${table}', 0 from tenants`,
    portal: { coffee: 3, gift: 5, asks: 30 },
  },
  {
    name: 'half a cent of a combo and of a volume discount',
    verdict: 'sent',
    stored: `insert into precos_produto (tenant_id, produto_id, tabela_preco_id, preco) select id, '${coffee}', '${table}', 1.005 from tenants;
      ${openCombo(70, [coffee, gift], 2.5)} ${openPolicy(80, `produto_id ${coffee}`, [band(1, 10, 50), band(5, 20, 90)])}`,
    // 3.02 + 40.00, less 1.08 (of 1.0755) and 1.51.
    portal: { coffee: 3, gift: 1, asks: 40.43 },
  },
  {
    name: "a policy of the customer's own hides the product's, also where it gives nothing",
    verdict: 'sent',
    stored: `${openPolicy(80, `cliente_id ${shop}`, [band(10, null, 10)])} ${openPolicy(81, `produto_id ${coffee}`, [band(1, null, 50)])}`,
    portal: { coffee: 5, asks: 50 },
  },
  {
    name: 'what ended yesterday and begins tomorrow, and what ends today',
    verdict: 'sent',
    stored: `${openPolicy(80, `produto_id ${coffee}`, [band(1, null, 50)], '-9, -1')}
      ${openPolicy(81, `produto_id ${coffee}`, [band(1, null, 20)], '1, 9')}
      ${openPolicy(82, `produto_id ${gift}`, [band(1, null, 10)], '-9, 0')}`,
    portal: { coffee: 1, gift: 1, asks: 46 },
  },
  {
    name: 'discounts of more than all',
    verdict: 'sent',
    stored: `${openCombo(70, [coffee], 70)} ${openCombo(71, [coffee], 60)}`,
    portal: { coffee: 2, asks: 0 },
  },
  {
    name: 'a group of products short of its quantity, and one with it',
    verdict: 'sent',
    stored: `insert into combos_grupo (id, tenant_id, codigo, nome, desconto_percentual, quantidade_minima, permitir_desconto_b2b)
        select g.id, t.id, g.code, 'G', g.percent, g.least, true
        from tenants t, (values ('${id(72)}'::uuid, 'G1', 10, 6), ('${id(73)}', 'G2', 50, 7)) g (id, code, percent, least);
      insert into combos_grupo_produtos (combo_grupo_id, produto_id)
        select g.id, p.id from combos_grupo g, produtos p where p.id in ('${coffee}', '${gift}')`,
    portal: { coffee: 4, gift: 2, asks: 108 },
  },
])('form and backend judge alike: $name', async ({ verdict, rules, read = {}, stored, write, portal }) => {
  // The case's own rules come last and win. The form and the backend both get this one object, so
  // the company's settings cannot differ between them.
  const settings = { ...usualRules, tabela_preco_bonificacao_id: bonusTable, ...rules };
  // The columns are named by the keys of the settings, so each key has to be a column of the
  // table. The values travel as JSON, and jsonb_populate_record turns each into the type of its
  // column.
  await company.db.query(
    `insert into empresa_configuracoes (tenant_id, ${Object.keys(settings).join(', ')})
     select $1, ${Object.keys(settings).join(', ')} from jsonb_populate_record(null::empresa_configuracoes, $2)`,
    [company.tenantId, JSON.stringify(settings)],
  );
  if (stored) await company.db.exec(stored);
  // A portal case ends here with its own checks; the verdict in its entry is not looked at.
  if (portal) return orderFromPortal(portal);
  // An earlier case may have left the buyer signed in.
  await enterAs('ana@exemplo.com.br');

  // The form's view of the rows that beforeAll stored, so ids, prices and instalments have to
  // agree with the SQL there. What the case reads is spread last and replaces whole entries: a
  // list of customers given by a case takes the place of this one and is not merged with it.
  const form = openForm(
    market({
      customers: [
        customer(shop, {
          tabela_preco_id: table,
          condicao_pagamento_id: condition,
          forma_pagamento_id: method,
          vendedor_id: asVendedorId(seller),
        }),
      ],
      products: [product(coffee, { codigo: 'A' }), product(gift, { codigo: 'X', preco_base: 40 })],
      tables: [{ id: table, codigo: '1', nome: 'Varejo', percentual_ajuste: 0 }],
      conditions: [{ id: condition, codigo: '0', descricao: '3x', parcelas: 3, valor_minimo_parcela: 150 }],
      methods: [{ id: method, codigo: '1', descricao: 'Boleto' }],
      branches: [{ id: branch, codigo: '1', nome: 'Matriz' }],
      operations: [
        { id: operation, codigo: '1', descricao: 'VENDA' },
        { id: giftOperation, codigo: '0002', descricao: 'BONIFICAÇÃO' },
      ],
      prices: pricesOf(table, {}),
      bonusPrices: pricesOf(bonusTable, { [gift]: 40 })!.byProduct,
      sellerCeilings: { customerId: shop, byProduct: {} },
      company: settings,
      ...read,
    }),
    shop,
  );
  form.add(coffee, 30);
  write?.(form);
  // Being blocked outweighs needing approval, so an order to which both apply counts as refused.
  const ofForm: Verdict = isSaveBlocked(form.draft)
    ? 'refused'
    : orderChecks(form.draft).requiresApproval
      ? 'approval'
      : 'sent';
  expect(ofForm, 'the form').toBe(verdict);

  // The sender keeps silent about what he knows.
  const input = { ...orderInput(form.draft), requerAprovacaoPreco: false, paymentConditionId: condition };
  // Each call makes a new key, so the second order is not taken for a repeat of the first. The
  // moment is laid over the header and is the only other difference between the two.
  const send = async (moment: object): Promise<Verdict> => {
    const header = createPayload(input, {
      vendedorId: asVendedorId(seller),
      tenantId: company.tenantId,
      key: crypto.randomUUID(),
    });
    const { data, error } = await supabase.rpc('create_pedido_com_itens', {
      p_pedido: { ...header, ...moment } as Json,
      p_itens: input.items.map(linePayload) as Json,
    });
    // Only a violated check, 23514 in PostgreSQL, counts as a refusal. Any other error, such as a
    // wrong column name, fails the test instead of passing for a verdict.
    if (error) expect(error.code, error.message).toBe('23514');
    return error ? 'refused' : data?.status === 'pending' ? 'sent' : 'approval';
  };
  // Without a date from the device the order counts as written online, and the backend refuses
  // what the form would. With one it counts as written offline, and what would be refused is kept
  // for approval.
  expect(await send({}), 'the backend').toBe(verdict);
  // Nobody stands before the form any more who could mend it.
  expect(await send({ data_pedido: new Date().toISOString() }), 'written without a network').toBe(
    verdict === 'refused' ? 'approval' : verdict,
  );
});

test('a stored order carries the taxes that its form showed, to the cent', async () => {
  // Halves of a cent, which decimal and binary figures round apart.
  const prices = [20.1, 20.3, 32.3, 8.7, 40.1, 10.05];
  // At 5 % of IPI, a price of 20.10 gives 1.005, which is 1.00 or 1.01 depending on how the half
  // is rounded.
  const tax = { pc_margem_va: 40, pc_aliq_icms_st: 18, pc_ipi: 5, pc_icms_int: 12 };
  const goods = prices.map((preco_base, index) =>
    product(id(90 + index), { codigo: `${900 + index}`, preco_base }),
  );
  for (const { id: productId, codigo, preco_base } of goods) {
    // Keys and values of an object come in the same order, so each tax lands in its own column.
    await company.db.exec(`
      insert into produtos (id, tenant_id, codigo, nome, preco_base)
        values ('${productId}', '${company.tenantId}', '${codigo}', 'Licor', ${preco_base});
      insert into impostos_produto (tenant_id, produto_codigo, uf, ${Object.keys(tax).join(', ')})
        values ('${company.tenantId}', ${codigo}, 'SP', ${Object.values(tax).join(', ')})`);
  }
  // The map is looked up by the product's code as text, while the tax row itself holds the code as
  // a number.
  const taxes = new Map(goods.map(({ codigo }) => [codigo, { produto_codigo: Number(codigo), ...tax }]));
  const form = openForm(market({ customers: [customer(shop)], products: goods, taxes }), shop);
  for (const each of goods) form.add(each.id);

  await enterAs('ana@exemplo.com.br');
  const input = orderInput(form.draft);
  const header = createPayload(
    {
      ...input,
      paymentConditionId: condition,
      paymentMethodId: method,
      priceTableId: table,
      filialId: branch,
    },
    { vendedorId: asVendedorId(seller), tenantId: company.tenantId, key: crypto.randomUUID() },
  );
  // The form was opened without operations, so the header gets its operation here.
  const { data, error } = await supabase.rpc('create_pedido_com_itens', {
    p_pedido: { ...header, operacao_id: operation } as Json,
    p_itens: input.items.map(linePayload) as Json,
  });
  expect(error).toBeNull();
  const { st, ipi } = orderTotals(form.draft);
  // Six decimals leave no room for a cent of difference, only for the noise of binary fractions.
  expect(data!.valor_ipi).toBeCloseTo(ipi, 6);
  expect(data!.valor_st).toBeCloseTo(st, 6);
});

test('a campaign without a first or last day is in force for the form, too', async () => {
  // Seen from the 15th, the second campaign begins and the third ends on that very day, and both
  // count. The fourth begins a day later and the fifth ended a day before. A null leaves its side
  // open, so the first is in force on any day.
  await company.db.query(
    `insert into campanhas_comerciais (tenant_id, id, dt_inicio, dt_fim)
     values ($1, 1, null, null), ($1, 2, '2026-06-15', null), ($1, 3, null, '2026-06-15'),
       ($1, 4, '2026-06-16', null), ($1, 5, null, '2026-06-14')`,
    [company.tenantId],
  );
  await enterAs('ana@exemplo.com.br');
  expect((await fetchActiveCampaigns('2026-06-15')).map((each) => each.id)).toEqual([1, 2, 3]);
});

/**
 * Prices the cart as the portal does and then sends it. The expected sums also fix the pricing
 * rules: a table price of 0 is a price, so 3 × 10.00 + 5 × 0 asks 30, and combos of 70 % and 60 %
 * together stop at a total of 0. Six units reach the group that needs 6 but not the one that needs
 * 7, so 120.00 less 10 % asks 108.
 */
async function orderFromPortal({ asks, ...units }: NonNullable<Case['portal']>) {
  await enterAs('bar@exemplo.com.br');
  // Products without a quantity are left out. The unit price of 99 fits none of the expected sums,
  // so the total is right only if the price comes from the market and not from the item.
  const items = Object.entries({ [coffee]: units.coffee, [gift]: units.gift }).flatMap(
    ([produtoId, quantidade]) =>
      quantidade
        ? [{ produtoId, quantidade, produtoCodigo: '', produtoNome: '', precoUnitario: 99, unidade: 'UN' }]
        : [],
  );
  const market = await fetchCartMarket(
    shop,
    items.map(({ produtoId }) => produtoId),
  );
  const cart = priceCart(items, market);
  // Compared exactly, so the pricing has to round to whole cents and leave no binary remainder.
  expect(cart.total, 'the portal').toBe(asks);

  const order = { cliente: market.cliente!, observacoes: '', prazoMinimo: 2 };
  const key = crypto.randomUUID();
  // The backend works out the total itself and refuses a cart that shows another one. The key
  // stays free after the refusal, since the next sends use it again.
  await expect(
    sendB2BOrder(key, { ...order, cart: { ...cart, total: asks + 0.01 } }),
    'a cent more than is asked today',
  ).rejects.toThrow('mudaram');
  // Two sends at the same moment under one key, as after a double tap. Both have to succeed and
  // name the same order.
  const [sent, again] = await Promise.all([1, 2].map(() => sendB2BOrder(key, { ...order, cart })));
  expect(sent).toMatchObject({ id: key, status: 'pending', valor_total: asks });
  expect(again!.id).toBe(key);
  const { rows } = await company.db.query('select id, vendedor_id, origem from pedidos');
  // One row is left after three sends. The seller was not sent along; he is the one to whom the
  // customer belongs.
  expect(rows, 'nothing is left of the refused one').toEqual([
    { id: key, vendedor_id: seller, origem: 'b2b' },
  ]);
}
