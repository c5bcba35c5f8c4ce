/*
 * Sets up the online shop of one customer with its goods, prices, coupons, combo, campaigns,
 * shoppers and orders, plus a closed shop and a login for a customer without one. Ids are drawn
 * here before each insert, so later rows can refer to earlier ones without reading them back.
 * Goods come from two sources, the distributor's catalog and the shop's own suppliers, and this
 * split runs through the combo, the order lines and the sub-orders. All chance comes from one
 * generator, so the order of the draws matters.
 */
import type { Database } from '../../src/backend/types';
import { hashPassword } from '../server/passwords';
import type { Calendar } from './calendar';
import type { Catalog } from './catalog';
import type { Customers } from './customers';
import { insertRows, type Writer } from './insertRows';
import { packPicture } from './packPicture';
import { addLogin, samplePassword } from './people';
import { cents, createRandom } from './random';

type Customer = Customers['customers'][number];
type Order = Database['public']['Tables']['vitrine_pedidos']['Insert'];

/**
 * The same 30 percent that the shop states as margem_padrao_pct; change both together.
 */
const MARGIN = 1.3;

/** What the neighbourhood buys, by the beginning of the products' names. */
const shelf = [
  ...['Refrigerante Cola', 'Refrigerante Guaraná', 'Suco de Laranja', 'Água de Coco', 'Arroz Tipo 1'],
  ...['Feijão Carioca', 'Açúcar Refinado', 'Café Torrado', 'Leite Integral', 'Biscoito Recheado'],
  ...['Detergente Neutro', 'Sabão em Pó', 'Papel Higiênico', 'Creme Dental', 'Chocolate ao Leite'],
];

/**
 * Name, supplier, cost, price and category. Cost and category may be null. The combo picks bread
 * and cheese by their positions, first and third, so new goods belong at the end.
 */
const ownGoods = [
  ['Pão Francês (kg)', 'Padaria da Vila', 9.5, 15.9, 'Padaria'],
  ['Bolo de Fubá', 'Padaria da Vila', 11, 18.5, 'Padaria'],
  ['Queijo Minas Frescal 500g', 'Sítio Boa Vista', 16.8, 24.9, 'Da Roça'],
  ['Ovos Caipiras (dúzia)', 'Sítio Boa Vista', 9.9, 15, 'Da Roça'],
  ['Mel Silvestre 300g', 'Sítio Boa Vista', null, 22, 'Da Roça'],
  ['Banana Prata (kg)', 'Hortifruti Central', 3.9, 6.9, null],
] as const;

/**
 * Name, telephone, street, neighbourhood, e-mail and cpf. The orders choose a shopper by position
 * in this list, and street and neighbourhood are either both given or both null.
 */
const shoppers = [
  [
    'Ana Beatriz Lima',
    '(19) 99811-2040',
    'Rua das Acácias, 120',
    'Jardim Flora',
    'ana@exemplo.com.br',
    '32165498791',
  ],
  [
    'Carlos Eduardo Nunes',
    '(19) 99744-3381',
    'Av. Brasil, 845, ap. 32',
    'Centro',
    'carlos@exemplo.com.br',
    '41230567844',
  ],
  [
    'Dona Lourdes',
    '(19) 99620-1178',
    'Rua Sete de Setembro, 58',
    'Vila Nova',
    'lourdes@exemplo.com.br',
    '53019826489',
  ],
  [
    'Felipe Tanaka',
    '(19) 99102-5566',
    'Rua Ipê Amarelo, 210',
    'Jardim Flora',
    'felipe@exemplo.com.br',
    '64527190334',
  ],
  ['Juliana Prado', '(19) 99455-9021', null, null, 'juliana@exemplo.com.br', '71834025680'],
  [
    'Marcos Vinícius Reis',
    '(19) 99388-7412',
    'Travessa do Sol, 14',
    'Vila Nova',
    'marcos@exemplo.com.br',
    '82745613090',
  ],
] as const;

/** Rows that leave out different columns: each takes the default of its own. */
async function insertEach(...[db, table, rows]: Parameters<typeof insertRows>) {
  // One call for each row, one after another, which suits short lists like those here.
  for (const row of rows) await insertRows(db, table, [row]);
}

/** A customer's shop in its second month, another that was closed, and a customer who is about to open his. */
export async function addShop(
  db: Writer,
  calendar: Calendar,
  { products, groups }: Catalog,
  customers: readonly Customer[],
  owner: Customer,
) {
  // A seed of its own: draws added or removed here change nothing in the rest of the company.
  const random = createRandom(5_091);
  const tenant_id = owner.tenant_id!;
  const others = customers.filter(({ id, status }) => id !== owner.id && status === 'ativo');
  // The first two active customers besides the owner. There must be at least two, as the cast does
  // not check it.
  const [newcomer, rested] = others as [Customer, Customer];

  // The login comes before the row that ties it to the customer.
  const newcomerLogin = random.id();
  await addLogin(db, tenant_id, {
    id: newcomerLogin,
    email: 'loja@exemplo.com.br',
    nome: newcomer.nome_fantasia,
    role: 'cliente',
  });
  await insertRows(db, 'clientes_usuarios', [{ tenant_id, user_id: newcomerLogin, cliente_id: newcomer.id }]);

  const vitrine_id = random.id();
  // The closed shop leaves out margin, delivery and card columns, so the two rows cannot share one
  // list of columns.
  await insertEach(db, 'vitrines', [
    {
      id: vitrine_id,
      tenant_id,
      cliente_id: owner.id,
      slug: 'emporio-da-praca',
      nome_loja: 'Empório da Praça',
      cor_primaria: '#1B6E53',
      cor_secundaria: '#0F4635',
      cor_fonte: '#FFFFFF',
      margem_padrao_pct: 30,
      aceita_cartao: true,
      taxa_entrega: 6,
      raio_entrega_km: 4,
      created_at: calendar.at(-45, 10),
    },
    {
      id: random.id(),
      tenant_id,
      cliente_id: rested.id,
      slug: 'mercado-da-esquina',
      nome_loja: 'Mercado da Esquina',
      cor_primaria: '#3B82F6',
      cor_secundaria: '#1E40AF',
      ativo: false,
      created_at: calendar.at(-20, 15),
    },
  ]);
  // Adds the columns that rows of this shop have in common. The given columns are spread last and
  // would win over these.
  const ofShop = <Columns extends object>(columns: Columns) => ({
    id: random.id(),
    tenant_id,
    vitrine_id,
    ...columns,
  });

  const categories = ['Padaria', 'Da Roça'].map((nome) => ({ id: random.id(), vitrine_id, nome }));
  await insertRows(db, 'vitrine_categorias', categories);

  // At most two products for each name, in the order of the shelf. A name that matches nothing is
  // passed over.
  const offered = shelf.flatMap((name) => products.filter(({ nome }) => nome.startsWith(name)).slice(0, 2));
  // Keeps the order of offered, so one position finds both the offer and its product; the combo,
  // the campaign and the orders rely on that. A product at 4.99 sells for 6.49. Places 10 and 21
  // are switched off, and places 0, 7, 14 and so on are highlighted.
  const offers = offered.map((product, place) => ({
    id: random.id(),
    vitrine_id,
    produto_id: product.id,
    preco_venda: cents(product.price * MARGIN),
    preco_base_distribuidor: product.price,
    estoque_vitrine: random.whole(4, 48),
    ativo: place % 11 !== 10,
    destaque: place % 7 === 0,
  }));
  await insertRows(db, 'vitrine_produtos', offers);

  // The picture belongs to the distributor's product, not to the offer. All of them travel as one
  // JSON parameter, whose columns the query has to name with their types.
  await db.query(
    'update produtos p set imagem_url = new.url from jsonb_to_recordset($1) new (id uuid, url text) where p.id = new.id',
    [JSON.stringify(offered.map(({ id, nome }) => ({ id, url: packPicture(nome) })))],
  );

  // Goods whose category is null find no match and are stored without one.
  const external = ownGoods.map(([nome, fornecedor_nome, preco_custo, preco_venda, category]) =>
    ofShop({
      nome,
      imagem_url: packPicture(nome),
      fornecedor_nome,
      preco_custo,
      preco_venda,
      estoque: random.whole(5, 30),
      unidade: 'UN',
      categoria_id: categories.find((each) => each.nome === category)?.id ?? null,
    }),
  );
  await insertRows(db, 'vitrine_produtos_externos', external);

  const sodas = groups.find(({ nome }) => nome === 'Refrigerantes')!;
  // One rule filters by group and the other by price, so they fill different columns.
  await insertEach(db, 'vitrine_regras_markup', [
    ofShop({
      nome: 'Refrigerantes 40%',
      tipo_filtro: 'grupo',
      grupo_id: sodas.id,
      markup_percentual: 40,
      prioridade: 2,
    }),
    ofShop({
      nome: 'Mercearia até R$ 5',
      tipo_filtro: 'faixa_preco',
      preco_max: 5,
      markup_percentual: 35,
      prioridade: 1,
      ativo: false,
    }),
  ]);

  // Kept in a variable because the orders below refer to its id. They repeat its terms, 10 percent
  // from 30 upwards, in their own calculation.
  const coupon = ofShop({
    codigo: 'BEMVINDO10',
    tipo_desconto: 'percentual',
    valor_desconto: 10,
    valor_minimo_pedido: 30,
    limite_uso: 100,
    usos_realizados: 7,
    data_inicio: calendar.at(-40, 8),
    data_fim: `${calendar.day(30)}T23:59:59.999-03:00`,
  });
  // Three different cases: a percentage still running, free delivery without an end, and a fixed
  // amount that has both expired and reached its limit of 20 uses.
  await insertEach(db, 'vitrine_cupons', [
    coupon,
    ofShop({
      codigo: 'ENTREGAGRATIS',
      tipo_desconto: 'frete_gratis',
      valor_desconto: 0,
      valor_minimo_pedido: 60,
      usos_realizados: 3,
      data_inicio: calendar.at(-10, 8),
    }),
    ofShop({
      codigo: 'INAUGURA',
      tipo_desconto: 'valor_fixo',
      valor_desconto: 5,
      valor_minimo_pedido: 0,
      limite_uso: 20,
      usos_realizados: 20,
      data_inicio: calendar.at(-45, 8),
      data_fim: `${calendar.day(-30)}T23:59:59.999-03:00`,
    }),
  ]);

  const [bread, , cheese] = external as [(typeof external)[0], unknown, (typeof external)[0]];
  // The position in offered serves for offers too. The catalog must have a coffee of this name, or
  // else the combo has no price to read.
  const coffee = offers[offered.findIndex(({ nome }) => nome.startsWith('Café Torrado'))]!;
  // The combo costs 85 percent of the separate prices, rounded down to a whole amount. With coffee
  // at 25, bread at 15.90 and cheese at 24.90 the original price is 65.80, and 55.93 becomes 55.
  const breakfast = ofShop({
    nome: 'Café da Manhã em Família',
    descricao: 'Pão quentinho, queijo da roça e café',
    preco_original: cents(coffee.preco_venda + bread.preco_venda + cheese.preco_venda),
    preco_combo: Math.floor((coffee.preco_venda + bread.preco_venda + cheese.preco_venda) * 0.85),
    data_inicio: calendar.at(-15, 8),
  });
  await insertRows(db, 'vitrine_combos', [breakfast]);
  // Coffee comes from the distributor and the other two from the shop's own goods, so the lines
  // fill different id columns.
  await insertEach(
    db,
    'vitrine_combo_itens',
    [
      { combo_id: breakfast.id, ordem: 1, produto_tipo: 'interno', produto_interno_id: coffee.id },
      { combo_id: breakfast.id, ordem: 2, produto_tipo: 'externo', produto_externo_id: bread.id },
      { combo_id: breakfast.id, ordem: 3, produto_tipo: 'externo', produto_externo_id: cheese.id },
    ].map((line) => ({ ...line, quantidade: 1 })),
  );

  // The cleaning campaign finds its offers through the product names at the same positions, since
  // an offer has no name itself.
  await insertEach(db, 'vitrine_campanhas', [
    ofShop({
      titulo: 'Semana da Limpeza',
      descricao: 'Tudo para a casa com 15% de desconto',
      tipo: 'desconto_produto',
      desconto_percentual: 15,
      produto_ids: offers
        .filter((_, place) => /^(Detergente|Sabão)/.test(offered[place]!.nome))
        .map(({ id }) => id),
      cor_fundo: '#1F5FBF',
      altura_banner: 'medio',
      data_inicio: calendar.at(-2, 8),
      data_fim: `${calendar.day(5)}T23:59:59.999-03:00`,
      ordem: 1,
    }),
    ofShop({
      titulo: 'Peça até as 18h e receba hoje',
      descricao: 'Entregamos no bairro todos os dias',
      tipo: 'banner',
      cor_fundo: '#1B6E53',
      altura_banner: 'pequeno',
      data_inicio: calendar.at(-30, 8),
      ordem: 2,
    }),
  ]);

  // The accounts must exist first: the orders read their ids from this constant. Both functions
  // also use the constants above, so neither can be called earlier.
  const accounts = await addAccounts();
  await addShopOrders();

  async function addAccounts() {
    // Hashed once and shared, so each shopper signs in with the sample password.
    const senha_hash = await hashPassword(samplePassword);
    const rows = shoppers.map(([nome, telefone, endereco, bairro, email, cpf]) => ({
      id: random.id(),
      vitrine_id,
      cpf,
      nome,
      telefone,
      email,
      endereco: endereco && `${endereco}, ${bairro}`,
      senha_hash,
    }));
    // The record set takes its column types from the table and matches the JSON keys by name.
    await db.query(
      `insert into private.loja_contas (id, vitrine_id, cpf, nome, telefone, email, endereco, senha_hash)
       select id, vitrine_id, cpf, nome, telefone, email, endereco, senha_hash
       from jsonb_populate_recordset(null::private.loja_contas, $1)`,
      [JSON.stringify(rows)],
    );
    // In the order of the shoppers, so that one index finds both the person and the account.
    return rows.map(({ id }) => id);
  }

  async function addShopOrders() {
    // Brings both sources into one shape. What differs, the type of product and the column for its
    // id, waits in columns and is spread into the order line later.
    const goods = [
      ...offers.map((offer, place) => ({
        nome: offered[place]!.nome,
        price: offer.preco_venda,
        origem: 'distribuidor' as const,
        columns: { produto_tipo: 'interno', produto_interno_id: offer.id, produto_id: offer.produto_id },
      })),
      ...external.map((good) => ({
        nome: good.nome,
        price: good.preco_venda,
        origem: 'varejista' as const,
        columns: { produto_tipo: 'externo', produto_externo_id: good.id },
      })),
    ];
    // Days back from today, newest first. The first four orders, three of today and one of
    // yesterday, take the unfinished states below.
    const days = [0, 0, 0, -1, -1, -2, -3, -4, -6, -8, -11, -14, -18, -22, -27, -33];
    // Positions in the list of shoppers. After twelve orders it starts over, so the thirteenth
    // goes to the first shopper again.
    const buyers = [0, 3, 1, 0, 2, 5, 0, 1, 2, 0, 1, 4];
    const states = ['pendente', 'pendente', 'preparando', 'saiu_entrega'];
    const orders: Order[] = [];
    const parts: Database['public']['Tables']['vitrine_subpedidos']['Insert'][] = [];
    const lines: Database['public']['Tables']['vitrine_itens_pedido']['Insert'][] = [];
    days.forEach((day, place) => {
      const buyer = buyers[place % buyers.length]!;
      const [cliente_nome, cliente_telefone, cliente_endereco, cliente_bairro] = shoppers[buyer]!;
      const id = random.id();
      // Goes by place, not by date: the first four are under way, the tenth is cancelled and the
      // others are delivered.
      const status = states[place] ?? (place === 9 ? 'cancelado' : 'entregue');
      // Drawn without putting back, so no good appears twice in an order; more of the same is a
      // matter of quantity.
      const bought = random.sample(goods, random.whole(2, 5)).map((good) => {
        const quantidade = random.whole(1, 3);
        return { ...good, quantidade, subtotal: cents(good.price * quantidade) };
      });
      const sum = (rows: typeof bought) => cents(rows.reduce((total, { subtotal }) => total + subtotal, 0));
      // Keeps the sources that really occur in this order, in fixed order. Two of them mean a
      // split order.
      const origins = (['distribuidor', 'varejista'] as const).filter((origem) =>
        bought.some((good) => good.origem === origem),
      );
      const subtotal = sum(bought);
      // The coupon can fall on places 1, 6 and 11, and counts only from 30 upwards. A subtotal of
      // 52.40 gives 5.24 off, and with delivery at 6 the total is 53.16.
      const desconto_cupom = place % 5 === 1 && subtotal >= 30 ? cents(subtotal * 0.1) : 0;
      orders.push({
        id,
        tenant_id,
        vitrine_id,
        conta_id: accounts[buyer]!,
        cliente_nome,
        cliente_telefone,
        cliente_endereco,
        cliente_bairro,
        observacoes: place % 6 === 0 ? 'Tocar o interfone' : null,
        subtotal,
        taxa_entrega: 6,
        desconto_cupom,
        cupom_id: desconto_cupom > 0 ? coupon.id : null,
        forma_pagamento: random.pick(['pix', 'pix', 'dinheiro', 'cartao_credito', 'cartao_debito']),
        tem_split: origins.length === 2,
        total: cents(subtotal + 6 - desconto_cupom),
        status,
        created_at: calendar.at(day, 9 + (place % 4) * 2.6),
      });
      // One sub-order for each source, with the state of the whole order. Their subtotals add up
      // to that of the order; delivery and discount stay on the order alone.
      for (const origem of origins) {
        const theirs = bought.filter((good) => good.origem === origem);
        const part = { id: random.id(), pedido_id: id, tenant_id, vitrine_id, origem, status };
        parts.push({ ...part, subtotal: sum(theirs) });
        for (const good of theirs) {
          lines.push({
            pedido_id: id,
            subpedido_id: part.id,
            ...good.columns,
            nome_produto: good.nome,
            quantidade: good.quantidade,
            preco_unitario: good.price,
            subtotal: good.subtotal,
          });
        }
      }
    });
    // Orders, then sub-orders, then lines, because each refers to the ones before.
    await insertRows(db, 'vitrine_pedidos', orders);
    await insertRows(db, 'vitrine_subpedidos', parts);
    await insertRows(
      db,
      'vitrine_itens_pedido',
      lines.map((line) => ({ id: random.id(), ...line })),
    );
  }
}
