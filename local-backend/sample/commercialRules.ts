/*
 * Adds the rules that change what a customer pays or is offered, on top of a catalogue, people and
 * customers that must already exist. It picks products by group name and ties discounts, combos
 * and gifts to their ids, writing each parent row before the rows that point to it. One validity
 * period is shared by the dated offers, so they start and end together. At the end each customer
 * type gets an ideal mix, first by product line and then by single products.
 */
import type { Calendar } from './calendar';
import type { Catalog } from './catalog';
import type { Customers } from './customers';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';
import type { Random } from './random';
import { shopGoods } from './shopGoods';

/** Company settings, discounts with their ceilings, the three kinds of combo, campaigns and the ideal mix. */
export async function addCommercialRules(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { tenantId, salespeople }: People,
  catalog: Catalog,
  { types }: Customers,
) {
  const { products, groups, tables, unit } = catalog;
  // Matches the exact group name and keeps catalogue order. A misspelt name gives an empty list,
  // which the callers that take the first product or pick one at random can't handle.
  const inGroup = (name: string) =>
    products.filter(({ groupId }) => groups.find(({ id }) => id === groupId)!.nome === name);
  // Relative to the sample calendar, from 20 days back to 45 days ahead, so the offers are running
  // on its current day.
  const validity = { data_inicio: calendar.day(-20), data_fim: calendar.day(45) };
  const row = <T extends object>(fields: T) => ({ id: random.id(), tenant_id: tenantId, ...fields });

  // The gift settings point to price table '0' and operation '2', both created with the catalogue;
  // the codes must match there.
  await insertRows(db, 'empresa_configuracoes', [
    {
      tenant_id: tenantId,
      razao_social: 'Serra Azul Distribuidora de Alimentos Ltda',
      nome_fantasia: 'Distribuidora Serra Azul',
      cnpj: random.cnpj(),
      endereco: 'Rodovia Anhanguera, km 98',
      bairro: 'Jardim Eulina',
      cidade: 'Campinas',
      uf: 'SP',
      cep: '13063-000',
      telefone: '(19) 3200-1000',
      email: 'contato@exemplo.com.br',
      tabela_preco_bonificacao_id: tables.find(({ codigo }) => codigo === '0')!.id,
      operacao_bonificacao_codigo: '2',
      exibir_estoque_pesquisa: true,
      controle_bonificacao_ativo: true,
      valor_maximo_bonificacao_sem_aprovacao: 150,
      valor_minimo_pedido: 100,
      modulo_mix_comercial_ativo: true,
    },
  ]);

  // Tiers are flat pairs of starting quantity and percentage, in rising order. They stay outside
  // the policy row because they go to a table of their own.
  const policies = [
    { nome: 'Refrigerantes por volume', grupo: 'Refrigerantes', tiers: [24, 3, 60, 5, 120, 8] },
    { nome: 'Limpeza em quantidade', grupo: 'Limpeza da Casa', tiers: [12, 2, 48, 4, 96, 6] },
    { nome: 'Cervejas de verão', grupo: 'Cervejas', tiers: [48, 4, 144, 7] },
    { nome: 'Mercearia atacado', grupo: 'Mercearia', tiers: [30, 2, 100, 5] },
  ].map(({ nome, grupo, tiers }, index) => ({
    policy: row({
      nome,
      grupo_id: groups.find((group) => group.nome === grupo)!.id,
      prioridade: index,
      permitir_desconto_b2b: index === 0,
      ...validity,
    }),
    tiers,
  }));
  await insertRows(
    db,
    'politicas_desconto',
    policies.map(({ policy }) => policy),
  );
  // Even positions hold a quantity, the next position its percentage, and the one after that the
  // start of the next tier. So 24, 3, 60, 5, 120, 8 becomes 24 to 59 at 3%, 60 to 119 at 5%, and
  // from 120 at 8% with no upper limit.
  await insertRows(
    db,
    'faixas_desconto',
    policies.flatMap(({ policy, tiers }) =>
      tiers.flatMap((from, index) =>
        index % 2 === 0
          ? [
              {
                politica_id: policy.id,
                quantidade_minima: from,
                quantidade_maxima: tiers[index + 2] ? tiers[index + 2]! - 1 : null,
                percentual_desconto: tiers[index + 1]!,
              },
            ]
          : [],
      ),
    ),
  );
  // Three ceilings of different scope: one tied to nobody in particular, one to the first
  // salesperson and one to a single product.
  await insertRows(db, 'desconto_maximo_vendedor', [
    { tenant_id: tenantId, vendedor_id: null, produto_id: null, percentual_desconto: 15 },
    { tenant_id: tenantId, vendedor_id: salespeople[0]!.id, produto_id: null, percentual_desconto: 12 },
    { tenant_id: tenantId, vendedor_id: null, produto_id: products[5]!.id, percentual_desconto: 5 },
  ]);
  // The mixed arrays are typed as string or number in every place, so String and Number narrow
  // each value for its column.
  await insertRows(
    db,
    'desconto_maximo_uf_valor',
    [
      ['SP', 1000, 10],
      ['SP', 5000, 12],
      ['SP', 50_000, 15],
      ['', 50_000, 10],
    ].map(([sg_uf, vl_pedido, vl_desconto]) => ({
      tenant_id: tenantId,
      sg_uf: String(sg_uf),
      vl_pedido: Number(vl_pedido),
      vl_desconto: Number(vl_desconto),
    })),
  );

  // The group names must be spelt as in the catalogue, since a product is drawn from each.
  const fixed = [
    { nome: 'Kit Churrasco', from: ['Cervejas', 'Refrigerantes', 'Papéis e Descartáveis'], percent: 8 },
    { nome: 'Kit Limpeza Completa', from: ['Limpeza da Casa', 'Lavanderia', 'Higiene Pessoal'], percent: 10 },
    { nome: 'Kit Café da Manhã', from: ['Café e Matinais', 'Laticínios', 'Biscoitos e Doces'], percent: 7 },
  ].map(({ nome, from, percent }, index) => {
    // The groups of a kit differ and a product has one group, so a kit can't contain the same
    // product twice.
    const lines = from.map((group) => ({
      product: random.pick(inGroup(group)),
      quantidade: random.whole(2, 6),
    }));
    // The suggested price is the sum at full base price: 2 pieces at 5.00 and 3 at 4.00 give
    // 22.00, whatever the kit's percentage.
    const combo = row({
      codigo: `C${index + 1}`,
      nome,
      descricao: `${nome} com ${percent}% de desconto`,
      desconto_percentual: percent,
      preco_sugerido: lines.reduce((sum, { product, quantidade }) => sum + quantidade * product.price, 0),
      ...validity,
    });
    return { combo, lines };
  });
  await insertRows(
    db,
    'combos',
    fixed.map(({ combo }) => combo),
  );
  await insertRows(
    db,
    'combos_itens',
    fixed.flatMap(({ combo, lines }) =>
      lines.map(({ product, quantidade }) => ({
        combo_id: combo.id,
        produto_id: product.id,
        quantidade,
        // The combo's discount comes off it in the order.
        preco_unitario: product.price,
        unidade_id: unit.id,
      })),
    ),
  );
  // Chosen by position: the breakfast kit is third in the list above, and reordering the kits
  // would restrict another one.
  const restricted = fixed[2]!.combo.id;
  await insertRows(db, 'combo_visibilidade', [
    { tenant_id: tenantId, combo_id: restricted, tipo: 'uf', valor: 'SP', modo: 'permitir', escopo: 'combo' },
  ]);

  // The group name sits beside the combo row, not in it, because it serves to find products and
  // isn't inserted.
  const mixes = [
    {
      combo: row({
        codigo: 'M1',
        nome: 'Leve 12 Biscoitos',
        quantidade_minima: 12,
        desconto_percentual: 6,
        ...validity,
      }),
      group: 'Biscoitos e Doces',
    },
    {
      combo: row({
        codigo: 'M2',
        nome: 'Leve 24 Refrigerantes',
        quantidade_minima: 24,
        desconto_percentual: 9,
        ...validity,
      }),
      group: 'Refrigerantes',
    },
  ];
  await insertRows(
    db,
    'combos_grupo',
    mixes.map(({ combo }) => combo),
  );
  // Takes up to eight products of the group, in catalogue order.
  await insertRows(
    db,
    'combos_grupo_produtos',
    mixes.flatMap(({ combo, group }) =>
      inGroup(group)
        .slice(0, 8)
        .map(({ id }) => ({ combo_grupo_id: combo.id, produto_id: id })),
    ),
  );

  // Operation '2' is the catalogue's code for BONIFICAÇÃO.
  const bonus = row({ codigo: 'B1', nome: 'Cervejas: compre e ganhe', operacao: '2', ...validity });
  // These rows carry no tenant, so they don't use the row helper; they hang on the combo instead.
  // Buying 48 allows 2 free, buying 96 allows 5.
  const bands = [
    { id: random.id(), combo_id: bonus.id, qtd_venda_minima: 48, qtd_bonus_maxima: 2 },
    { id: random.id(), combo_id: bonus.id, qtd_venda_minima: 96, qtd_bonus_maxima: 5 },
  ];
  // One list serves both sides of the offer: the first ten beers count as bought, and the first
  // three of them can be the gift in either band.
  const beers = inGroup('Cervejas');
  await insertRows(db, 'combos_mix_bonus', [bonus]);
  await insertRows(
    db,
    'combos_mix_bonus_elegiveis',
    beers.slice(0, 10).map(({ id }) => ({ combo_id: bonus.id, produto_id: id })),
  );
  await insertRows(db, 'combos_mix_bonus_faixas', bands);
  await insertRows(
    db,
    'combos_mix_bonus_faixa_itens',
    bands.flatMap((band) =>
      beers
        .slice(0, 3)
        .map(({ id, price }) => ({ faixa_id: band.id, produto_id: id, preco_unitario: price })),
    ),
  );

  // The first product in each group; both groups need at least one, or reading its code below
  // fails.
  const coffee = inGroup('Café e Matinais')[0]!;
  const soap = inGroup('Lavanderia')[0]!;
  // Each campaign gives one more of the product that was bought. The period is copied by hand
  // because the columns here have other names than in the combos.
  await insertRows(
    db,
    'campanhas_comerciais',
    [
      {
        cd_produto_compra: coffee.codigo,
        qt_produto_compra: 20,
        cd_produto_ganha: coffee.codigo,
        id_opcao_qtd: 2,
      },
      {
        cd_produto_compra: soap.codigo,
        qt_produto_compra: 12,
        cd_produto_ganha: soap.codigo,
        id_opcao_qtd: 1,
      },
    ].map((campaign) => ({
      ...campaign,
      tenant_id: tenantId,
      qt_produto_ganha: 1,
      vl_produto_ganha: 0.01,
      operacao: '2',
      sg_uf: '',
      dt_inicio: validity.data_inicio,
      dt_fim: validity.data_fim,
    })),
  );

  // The catalogue has five lines, so 20% each adds up to 100%. A further line would need another
  // share. The first two lines by rank are the base, the others complement them.
  await insertRows(
    db,
    'mix_ideal_tipo_cliente',
    types.flatMap((type) =>
      catalog.lines.map((line, prioridade) => ({
        tenant_id: tenantId,
        tipo_cliente_id: type.id,
        linha_produto_id: line.id,
        quantidade_sugerida: random.whole(2, 6),
        percentual_ideal: 20,
        prioridade,
        tipo_item: prioridade < 2 ? 'BASE' : 'COMPLEMENTAR',
      })),
    ),
  );
  // Draws from the goods that shopGoods returns for the customer type. With twelve drawn, ranks 0
  // and 1 are base items, 0 to 5 are active and 6 to 11 are inactive.
  await insertRows(
    db,
    'mix_ideal_produtos',
    types.flatMap((type) =>
      random.sample(shopGoods(products, types, type.id), 12).map((product, prioridade) => ({
        tenant_id: tenantId,
        tipo_cliente_id: type.id,
        produto_id: product.id,
        prioridade,
        quantidade_sugerida: random.whole(6, 24),
        motivo: 'Mais vendido neste tipo de cliente',
        tipo_item: prioridade < 2 ? 'BASE' : 'COMPLEMENTAR',
        // The rest was taken off the list again.
        ativo: prioridade < 6,
      })),
    ),
  );
}
