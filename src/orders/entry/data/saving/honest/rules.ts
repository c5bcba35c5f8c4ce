/*
 * Builds fast-check arbitraries whose values are SQL statements, and joins them into the lists
 * with which a story sets up its office or changes it midway. Small arbitraries draw places,
 * prices, percentages, quantities and dates, each piece turns such a draw into text, and the lists
 * at the end mix the pieces. Nothing is run here, and `%T` is still in the text, so whoever runs a
 * statement has to fill it in. Rows are known by kind and place alone, and places are few, so
 * statements often meet the same row. The inserts therefore delete the old rows first or carry an
 * `on conflict` clause.
 */
import fc from 'fast-check';

/** What the office writes, one thing at a time: a story drops them one by one until only those that matter are left. */

const idOf = (kind: number, place: number) =>
  `00000000-0000-4000-8000-${String(kind).padStart(4, '0')}${String(place).padStart(8, '0')}`;

/**
 * Kind and place make up the whole id, without any state: `product(2)` ends in 000100000002, four
 * digits for the kind and eight for the place. Rules and the deeds of a story can so name the same
 * row without handing ids to each other. Each kind needs a number of its own, or the ids of two
 * kinds would coincide.
 */
export const ids = {
  // Taxes and campaigns name a product by a number instead, its place plus one: place 0 is written
  // as 1 there. The two ways of naming have to keep in step, or a tax would fall on other goods
  // than the price beside it.
  product: (place: number) => idOf(1, place),
  // Surcharges name a table by the code `T` and its place, and a condition by `C` and its place,
  // instead of these ids.
  table: (place: number) => idOf(2, place),
  condition: (place: number) => idOf(3, place),
  // Place 0 is the customer with whom a story's form starts, and the only one at whom a policy for
  // a customer is aimed. Place 1 comes into the form only by a deed.
  customer: (place: number) => idOf(4, place),
  seller: (place: number) => idOf(5, place),
  policy: (place: number) => idOf(6, place),
  // The id of a row in `combos_grupo`. The `grupo_id` at which a policy may be aimed is a
  // `family`, another kind.
  group: (place: number) => idOf(7, place),
  mix: (place: number) => idOf(8, place),
  // A mix has at most two tiers, and their places follow from its own as `at * 2 + index`: mix 0
  // owns 0 and 1, mix 1 owns 2 and 3. With a third tier, mix 0 would run into the first of mix 1.
  tier: (place: number) => idOf(9, place),
  unit: (place: number) => idOf(10, place),
  combo: (place: number) => idOf(11, place),
  method: idOf(12, 0),
  branch: idOf(13, 0),
  operation: idOf(14, 0),
  family: (place: number) => idOf(15, place),
};

/**
 * As a place for `ids.table` it lies just beyond `place(2)`, which draws 0 or 1, so no piece here
 * sets a price, an adjustment or a surcharge for that table.
 */
export const BONUS_TABLE = 2;
/**
 * The deeds of a story draw their places from 0 to 3 as well. If this grew alone, rules would be
 * written for goods that no deed adds.
 */
const PRODUCTS = 4;

/**
 * `most` is a count and not the highest value: `place(2)` gives 0 or 1. A failing story shrinks
 * towards place 0.
 */
const place = (most: number) => fc.integer({ min: 0, max: most - 1 });
const aProduct = place(PRODUCTS);
/**
 * `constantFrom` shrinks towards its first value, so the plainest one stands first in these lists:
 * a price of 10, no discount, a quantity of 1.
 */
const aPrice = fc.constantFrom(10, 7.35, 1, 0.35, 3.33, 40, 12.5, 99.9);
/**
 * Many of these leave fractions of a cent, on which roundings can differ: 2.5 percent off 7.35 is
 * 7.16625, and 33.33 percent off 3.33 is 2.220111.
 */
const aPercent = fc.constantFrom(0, 1, 2.5, 5, 7, 10, 10.81, 15, 33.33);
/**
 * Serves as the least quantity of a policy's tier or of a campaign, so 0.5 makes one that a single
 * unit already exceeds.
 */
const aQuantity = fc.constantFrom(1, 2, 3, 5, 6, 10, 12, 24, 0.5, 7);
/** From and until, in days from today. */
const someDays = fc.constantFrom<[number | null, number | null]>(
  [-30, 30],
  [-30, 0],
  [0, 30],
  [-9, -1],
  [1, 9],
  [-2, 2],
);

/**
 * The keys go into the `update` as column names, just as they stand, so each must be a column of
 * `empresa_configuracoes`. A piece sets one of them, and the others keep what they had.
 */
const COMPANY = {
  restringir_tabela_preco_cliente: fc.boolean(),
  condicao_pag_vinculada_tabela: fc.boolean(),
  valor_minimo_pedido: fc.constantFrom(0, 20),
  limite_flexibilidade_preco: fc.constantFrom(0, 3, 10, 50),
  permitir_envio_aprovacao: fc.boolean(),
  controle_bonificacao_ativo: fc.boolean(),
  valor_maximo_bonificacao_sem_aprovacao: fc.constantFrom(0, 10, 40),
  aprovacao_pedido_com_observacao: fc.boolean(),
};
/**
 * The texts in braces are Postgres array literals, `{}` being the empty array. `null` is a value
 * to be written here, and doesn't mean that the setting is left alone.
 */
const FLEX = {
  flex_margin_percent: fc.constantFrom(null, 0, 2, 5),
  flex_exclude_items_with_commercial_policy: fc.boolean(),
  flex_policy_types_excluded: fc.constantFrom('{}', '{ESCALONADO}', '{COMBO,MIX,ESCALONADO}'),
  flex_allow_negative_balance: fc.boolean(),
};
/**
 * Draws the field first and then its value, so every field is equally likely however many values
 * it has. The name stays with its value in a pair: `['valor_minimo_pedido', 20]` becomes `set
 * valor_minimo_pedido = '20'`.
 */
const oneOf = (fields: Record<string, fc.Arbitrary<unknown>>) =>
  fc.oneof(...Object.entries(fields).map(([field, values]) => fc.tuple(fc.constant(field), values)));

/**
 * Numbers and booleans are quoted too, since Postgres reads a quoted literal as the type of its
 * column. Only null must stay bare: a ceiling without a seller would otherwise get the text 'null'
 * where an id belongs.
 */
const sqlOf = (value: unknown) => (value === null ? 'null' : `'${value}'`);
/**
 * The database works out the date when the statement runs. A negative distance needs no case of
 * its own: -9 gives `current_date + -9`, nine days ago.
 */
const day = (distance: number | null) => (distance === null ? 'null' : `current_date + ${distance}`);

/** Each as the statement that writes it. `%T` stands for the company. */
const pieces = {
  basePrice: fc
    .tuple(aProduct, aPrice)
    .map(([at, price]) => `update produtos set preco_base = ${price} where id = '${ids.product(at)}'`),
  tablePrice: fc.tuple(aProduct, place(2), aPrice).map(
    ([at, table, price]) => `insert into precos_produto (tenant_id, produto_id, tabela_preco_id, preco)
      values (%T, '${ids.product(at)}', '${ids.table(table)}', ${price})
      on conflict (tabela_preco_id, produto_id) do update set preco = excluded.preco`,
  ),
  adjustment: fc
    .tuple(place(2), fc.constantFrom(-5, 3.3, 10))
    .map(
      ([table, percent]) =>
        `update tabelas_preco set percentual_ajuste = ${percent} where id = '${ids.table(table)}'`,
    ),
  surcharge: fc.tuple(place(2), place(2), fc.constantFrom(0.85, 1.5, 5, -2), fc.constantFrom(0, 15)).map(
    ([table, condition, percent, least]) => `insert into condicao_pag_tabela
      (tenant_id, tabela_preco_codigo, condicao_pagamento_codigo, pr_acrescimo, vl_faixa_min)
      values (%T, 'T${table}', 'C${condition}', ${percent}, ${least})
      on conflict (tenant_id, tabela_preco_codigo, condicao_pagamento_codigo) do update set pr_acrescimo = excluded.pr_acrescimo`,
  ),
  margin: fc
    .tuple(aProduct, fc.constantFrom(null, 0, 3, 8))
    .map(([at, percent]) => `update produtos set margem = ${percent} where id = '${ids.product(at)}'`),
  tableMargin: fc
    .tuple(aProduct, fc.constantFrom(null, 0, 4))
    .map(
      ([at, percent]) =>
        `update precos_produto set margem = ${percent} where produto_id = '${ids.product(at)}'`,
    ),
  policy: fc
    .tuple(
      place(3),
      fc.oneof(
        fc.constant(`cliente_id:${ids.customer(0)}`),
        aProduct.map((at) => `produto_id:${ids.product(at)}`),
        place(2).map((at) => `grupo_id:${ids.family(at)}`),
      ),
      someDays,
      fc.array(fc.tuple(aQuantity, aPercent), { minLength: 1, maxLength: 2 }),
    )
    .map(([at, aim, [first, last], tiers]) => {
      // The aim carries column and id in one string, as an id holds no colon. A policy thus names
      // exactly one of customer, product or family.
      const [column, id] = aim.split(':');
      // A policy drawn again for the same place may aim at another column, so the old row goes
      // entirely instead of being updated, which would leave its former aim beside the new one.
      // Its tiers go first, as they refer to it.
      return `delete from faixas_desconto where politica_id = '${ids.policy(at)}';
      delete from politicas_desconto where id = '${ids.policy(at)}';
      insert into politicas_desconto (id, tenant_id, nome, ${column}, data_inicio, data_fim, prioridade, permitir_desconto_b2b)
        values ('${ids.policy(at)}', %T, 'P${at}', '${id}', ${day(first)}, ${day(last)}, ${at}, true);
      insert into faixas_desconto (politica_id, quantidade_minima, percentual_desconto) values
        ${tiers.map(([least, percent]) => `('${ids.policy(at)}', ${least}, ${percent})`).join(', ')}`;
    }),
  ceiling: fc.tuple(fc.option(place(2)), fc.option(aProduct), fc.constantFrom(2, 5, 12)).map(
    ([
      seller,
      at,
      percent,
    ]) => `insert into desconto_maximo_vendedor (tenant_id, vendedor_id, produto_id, percentual_desconto)
      values (%T, ${sqlOf(seller === null ? null : ids.seller(seller))}, ${sqlOf(at === null ? null : ids.product(at))}, ${percent})
      on conflict (tenant_id, vendedor_id, produto_id) do update set percentual_desconto = excluded.percentual_desconto`,
  ),
  band: fc.tuple(fc.constantFrom(50, 200, 100000), fc.constantFrom(4, 12, 20)).map(
    ([value, percent]) => `insert into desconto_maximo_uf_valor (tenant_id, sg_uf, vl_pedido, vl_desconto)
      values (%T, 'SP', ${value}, ${percent}) on conflict (tenant_id, sg_uf, vl_pedido) do update set vl_desconto = excluded.vl_desconto`,
  ),
  campaign: fc
    .tuple(
      place(2),
      aProduct,
      aQuantity,
      fc.constantFrom(0, 0.01, 5),
      fc.integer({ min: 1, max: 3 }),
      someDays,
    )
    .map(
      ([
        at,
        bought,
        least,
        price,
        option,
        [first, last],
      ]) => `delete from campanhas_comerciais where id = ${at + 1};
      insert into campanhas_comerciais (id, tenant_id, cd_produto_compra, qt_produto_compra, cd_produto_ganha,
        qt_produto_ganha, vl_produto_ganha, id_opcao_qtd, dt_inicio, dt_fim)
      values (${at + 1}, %T, '${bought + 1}', ${least}, '${at + 2}', 1, ${price}, ${option}, ${day(first)}, ${day(last)})`,
    ),
  combo: fc
    .tuple(place(2), fc.uniqueArray(aProduct, { minLength: 1, maxLength: 2 }), aPrice, aPercent, someDays)
    .map(
      ([
        at,
        products,
        price,
        percent,
        [first, last],
      ]) => `delete from combos_itens where combo_id = '${ids.combo(at)}';
      delete from combos where id = '${ids.combo(at)}';
      insert into combos (id, tenant_id, codigo, nome, desconto_percentual, data_inicio, data_fim, permitir_desconto_b2b)
        values ('${ids.combo(at)}', %T, 'K${at}', 'Kit ${at}', ${percent}, ${day(first)}, ${day(last)}, true);
      insert into combos_itens (combo_id, produto_id, quantidade, preco_unitario) values
        ${products.map((id, index) => `('${ids.combo(at)}', '${ids.product(id)}', ${index + 2}, ${price})`).join(', ')}`,
    ),
  group: fc
    .tuple(
      place(2),
      fc.uniqueArray(aProduct, { minLength: 1, maxLength: 3 }),
      fc.constantFrom(null, 5, 8),
      aPercent,
      fc.constantFrom(2, 6, 12),
      someDays,
    )
    .map(
      ([
        at,
        products,
        price,
        percent,
        least,
        [first, last],
      ]) => `delete from combos_grupo_produtos where combo_grupo_id = '${ids.group(at)}';
      insert into combos_grupo (id, tenant_id, codigo, nome, desconto_percentual, quantidade_minima, data_inicio, data_fim, permitir_desconto_b2b)
        values ('${ids.group(at)}', %T, 'G${at}', 'Grupo ${at}', ${percent}, ${least}, ${day(first)}, ${day(last)}, true)
        on conflict (id) do update set desconto_percentual = excluded.desconto_percentual,
          quantidade_minima = excluded.quantidade_minima, data_inicio = excluded.data_inicio, data_fim = excluded.data_fim;
      insert into combos_grupo_produtos (combo_grupo_id, produto_id, preco_unitario) values
        ${products.map((id) => `('${ids.group(at)}', '${ids.product(id)}', ${price})`).join(', ')}`,
    ),
  mix: fc
    .tuple(
      place(2),
      fc.uniqueArray(aProduct, { minLength: 1, maxLength: 2 }),
      fc.array(
        fc.tuple(
          fc.constantFrom(2, 6, 10),
          fc.integer({ min: 1, max: 3 }),
          aProduct,
          fc.constantFrom(0, 1, 40),
        ),
        {
          minLength: 1,
          maxLength: 2,
        },
      ),
    )
    .map(
      ([at, products, tiers]) => `
      delete from combos_mix_bonus_faixa_itens where faixa_id in ('${ids.tier(at * 2)}', '${ids.tier(at * 2 + 1)}');
      delete from combos_mix_bonus_faixas where combo_id = '${ids.mix(at)}';
      delete from combos_mix_bonus_elegiveis where combo_id = '${ids.mix(at)}';
      delete from combos_mix_bonus where id = '${ids.mix(at)}';
      insert into combos_mix_bonus (id, tenant_id, codigo, nome) values ('${ids.mix(at)}', %T, 'M${at}', 'Mix ${at}');
      insert into combos_mix_bonus_elegiveis (combo_id, produto_id) values
        ${products.map((id) => `('${ids.mix(at)}', '${ids.product(id)}')`).join(', ')};
      insert into combos_mix_bonus_faixas (id, combo_id, qtd_venda_minima, qtd_bonus_maxima) values
        ${tiers.map(([least, most], index) => `('${ids.tier(at * 2 + index)}', '${ids.mix(at)}', ${least}, ${most})`).join(', ')};
      insert into combos_mix_bonus_faixa_itens (faixa_id, produto_id, preco_unitario) values
        ${tiers.map(([, , id, price], index) => `('${ids.tier(at * 2 + index)}', '${ids.product(id)}', ${price})`).join(', ')}`,
    ),
  company: oneOf(COMPANY).map(
    ([field, value]) => `update empresa_configuracoes set ${field} = ${sqlOf(value)}`,
  ),
  flex: oneOf(FLEX).map(([field, value]) => `update flex_settings set ${field} = ${sqlOf(value)}`),
  tax: fc.tuple(aProduct, fc.constantFrom(0, 5, 9.75), fc.constantFrom(0, 18)).map(
    ([
      at,
      ipi,
      st,
    ]) => `insert into impostos_produto (tenant_id, produto_codigo, uf, pc_margem_va, pc_aliq_icms_st, pc_ipi, pc_icms_int)
      values (%T, ${at + 1}, 'SP', 40, ${st}, ${ipi}, 12)
      on conflict (tenant_id, uf, produto_codigo) do update set pc_ipi = excluded.pc_ipi`,
  ),
  restriction: place(2).map(
    (table) => `update clientes set restringir_tabela_preco = true, tabela_preco_id = '${ids.table(table)}'`,
  ),
};

/** Something is taken out of use. */
const switchedOff = fc.constantFrom(
  `delete from precos_produto where tabela_preco_id = '${ids.table(0)}'`,
  'delete from condicao_pag_tabela',
  `update tabelas_preco set ativo = false where id = '${ids.table(0)}'`,
  'update combos set ativo = false',
  'update combos_grupo set ativo = false',
  'update combos_mix_bonus set ativo = false',
  'update campanhas_comerciais set ativo = false',
  'update politicas_desconto set ativo = false',
);

/** The same offer gives other goods, and may be over. */
const redefined = fc
  .tuple(
    aProduct,
    fc.constantFrom(
      ['combos', 'combos_itens', 'combo_id, produto_id, quantidade, preco_unitario', 'id, %P, 2, 10'],
      ['combos_grupo', 'combos_grupo_produtos', 'combo_grupo_id, produto_id', 'id, %P'],
      ['combos_mix_bonus', 'combos_mix_bonus_elegiveis', 'combo_id, produto_id', 'id, %P'],
      [
        'combos_mix_bonus_faixas',
        'combos_mix_bonus_faixa_itens',
        'faixa_id, produto_id, preco_unitario',
        'id, %P, 1',
      ],
    ),
    fc.boolean(),
  )
  .map(
    ([at, [offers, goods, columns, values], isOver]) => `delete from ${goods};
      insert into ${goods} (${columns}) select ${values!.replace('%P', `'${ids.product(at)}'`)} from ${offers};
      update ${offers!.replace('_faixas', '')} set ativo = ativo and ${!isOver}`,
  );

/**
 * Taken out by name to be listed a second time below, or to make lists of offers alone.
 */
const { policy, combo, group, mix, campaign, tablePrice } = pieces;
/**
 * These six are also among the values of `pieces`, so each has 2 chances in 23 where a tax has
 * one. The list may be empty, which leaves the office as it begins.
 */
export const someRules = fc.array(
  fc.oneof(...Object.values(pieces), policy, combo, group, mix, campaign, tablePrice),
  { maxLength: 8 },
);
/**
 * The increase stands before the rules, so a base price among them replaces it: goods at 10 rise
 * to 33.7, but a later `basePrice` of 12.5 stays 12.5. Being added by `map`, it is never dropped
 * when a story shrinks.
 */
export const dearGoods = someRules.map((rules) => [
  'update produtos set preco_base = preco_base * 3.37',
  ...rules,
]);
/** The portal adds no surcharge, whatever its customer's terms. */
export const portalRules = fc
  .tuple(
    fc.array(fc.oneof(policy, policy, combo, group, pieces.surcharge), { minLength: 2, maxLength: 5 }),
    someRules,
  )
  .map(([offers, others]) => [...others.slice(0, 3), ...offers]);
/**
 * Never empty, as a story built on it ends with a deed that takes up an offer.
 */
export const someOffers = fc.array(fc.oneof(combo, group, mix, campaign), { minLength: 1, maxLength: 3 });
/**
 * Unlike the rules at the start, changes may also switch something off or redefine it, which
 * matters only once there are rows to act on.
 */
export const someChanges = fc.array(fc.oneof(...Object.values(pieces), switchedOff, redefined, tablePrice), {
  minLength: 1,
  maxLength: 2,
});
/**
 * A tuple of one, so that it is a list of statements like the others. A combo, group, mix or
 * campaign drawn here has place 0 or 1 again, and so may overwrite the very offer that the stored
 * order holds.
 */
export const changedOffers = fc.tuple(fc.oneof(redefined, switchedOff, combo, group, mix, campaign));
