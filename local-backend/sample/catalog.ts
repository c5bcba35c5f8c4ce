/*
 * Builds the product side of one tenant's sample data and returns what it inserted, so that later
 * steps can use the same ids. Rows are made in memory and written parent before child: units,
 * lines and groups go in before products, and products and price tables before the prices that
 * join them. The constant tables at the top feed both the stored prices and the price function in
 * the result, which keeps the two in step. Random values come from the generator passed in, so the
 * order of the draws shapes the data.
 */
import { insertRows, type Writer } from './insertRows';
import { productRange } from './productRange';
import { cents, type Random } from './random';

/**
 * The few product fields that other steps need, kept beside the wider database row. The price is
 * the base price of one piece, before a price table or payment term changes it.
 */
export type Product = {
  id: string;
  codigo: string;
  nome: string;
  groupId: string;
  price: number;
  boxSize: number;
};

/**
 * The adjustment is a percentage on the base price. Code '0' is looked up by the commercial rules
 * as the table for gifts, so it must stay.
 */
const priceTables = [
  { codigo: '1', nome: 'Varejo', percentual_ajuste: 0 },
  { codigo: '2', nome: 'Atacado', percentual_ajuste: -6 },
  { codigo: '3', nome: 'Food Service', percentual_ajuste: -3 },
  { codigo: '4', nome: 'Interior', percentual_ajuste: 4 },
  { codigo: '0', nome: 'Bonificação', percentual_ajuste: -20 },
];

/** Code, text, instalments, days to the first, days between, surcharge in percent, smallest order. */
const paymentTerms = [
  ['1', 'À VISTA', 1, 0, 0, -2, 0],
  ['2', '7 DIAS', 1, 7, 0, 0, 150],
  ['3', '14 DIAS', 1, 14, 0, 0, 200],
  ['4', '28 DIAS', 1, 28, 0, 1, 300],
  ['5', '28/42 DIAS', 2, 28, 14, 1.5, 600],
  ['6', '30/60/90 DIAS', 3, 30, 30, 3, 1500],
  ['7', 'ANTECIPADO', 1, 0, 0, -3, 0],
] as const;

/** From the basic line to the finest. */
const lineColors = {
  Mercearia: '#f08c00',
  Bebidas: '#1c7ed6',
  Limpeza: '#0ca678',
  Higiene: '#ae3ec9',
  Premium: '#c2255c',
};

/** Products with units, groups, taxes and stock, the price tables with all prices, and the ways to pay. */
export async function addCatalog(db: Writer, random: Random, tenantId: string) {
  // The given fields are spread last, so a field named id or tenant_id would replace the generated
  // one.
  const row = <T extends object>(fields: T) => ({ id: random.id(), tenant_id: tenantId, ...fields });

  const units = [
    row({ codigo: 'UN', descricao: 'Unidade' }),
    row({ codigo: 'CX', descricao: 'Caixa' }),
    row({ codigo: 'FD', descricao: 'Fardo' }),
    row({ codigo: 'PC', descricao: 'Pacote' }),
  ];
  await insertRows(db, 'unidades_medida', units);
  // Takes the first two units by position, so UN and CX must stay at the head of the list.
  const [unit, box] = units as [(typeof units)[number], (typeof units)[number]];

  // The order of the keys in lineColors becomes the code and the rank: Mercearia gets code 1 and
  // rank 0, Premium code 5 and rank 4.
  const lines = Object.entries(lineColors).map(([nome, cor], index) =>
    row({ codigo: String(index + 1), nome, cor, ordem: index }),
  );
  await insertRows(db, 'linhas_produto', lines);
  // Groups keep the order of productRange, because products find their group by the same index
  // below.
  const groups = productRange.map(({ group }, index) => row({ codigo: String(index + 1), nome: group }));
  await insertRows(db, 'grupos_produtos', groups);

  const products: Product[] = [];
  const productRows = productRange.flatMap(({ line, makers, sizes, articles, group }, groupIndex) =>
    articles.flatMap((article) => {
      // An article is one string of four parts: name, lowest price, highest price and pieces per
      // box.
      const [name, low, high, boxSize] = article.split(' | ') as [string, string, string, string];
      return makers.flatMap((maker, makerIndex) =>
        sizes.map((size, sizeIndex) => {
          // Spreads the prices evenly over the sizes. From 4 to 10 with three sizes the step is 3,
          // giving 4, 7 and 10; makers after the first get 91% of that, so 3.64, 6.37 and 9.10.
          // The lower bound of 1 avoids dividing by zero when there is a single size, which then
          // costs the low price.
          const step = (Number(high) - Number(low)) / Math.max(1, sizes.length - 1);
          const price = cents((Number(low) + step * sizeIndex) * (makerIndex === 0 ? 1 : 0.91));
          const product = {
            id: random.id(),
            codigo: String(1001 + products.length),
            nome: `${name} ${maker} ${size}`,
            groupId: groups[groupIndex]!.id,
            price,
            boxSize: Number(boxSize),
          };
          // The next code is 1001 plus the length of this array, so each product must be pushed
          // before the next one is built.
          products.push(product);
          const boxesAtLeast = random.whole(2, 6);
          // Drawn once, because the offer flag and its description must agree.
          const isOnOffer = random.chance(0.06);
          return {
            id: product.id,
            tenant_id: tenantId,
            codigo: product.codigo,
            nome: product.nome,
            descricao: `${name} da marca ${maker}, embalagem ${size}.`,
            unidade: 'UN',
            categoria: group,
            preco_base: price,
            custo: cents(price * random.between(0.62, 0.74)),
            margem: random.pick([2, 3, 5]),
            tolerancia_abaixo: 5,
            tolerancia_acima: 20,
            estoque_disponivel: random.chance(0.04) ? 0 : random.whole(2, 60) * Number(boxSize),
            estoque_minimo: boxesAtLeast * Number(boxSize),
            grupo_id: product.groupId,
            linha_produto_id: lines.find(({ nome }) => nome === line)!.id,
            peso_liquido: cents(random.between(0.2, 2)),
            peso_bruto: cents(random.between(2, 2.4)),
            em_promocao: isOnOffer,
            descricao_promocao: isOnOffer ? 'Oferta do mês' : null,
            papel_estrategico: random.pick(['GIRO', 'GIRO', 'MARGEM', 'ESTRATEGICO', 'OPORTUNIDADE']),
          };
        }),
      );
    }),
  );
  await insertRows(db, 'produtos', productRows);
  // One piece is the default unit with factor 1; the box converts by its number of pieces.
  await insertRows(
    db,
    'produtos_unidades',
    products.flatMap(({ id, boxSize }) => [
      { produto_id: id, unidade_id: unit.id, fator_conversao: 1, unidade_padrao: true },
      { produto_id: id, unidade_id: box.id, fator_conversao: boxSize, unidade_padrao: false },
    ]),
  );
  // Product names begin with the article name, so the anchored pattern picks whole kinds of drink.
  // Each match gets one row per state.
  await insertRows(
    db,
    'impostos_produto',
    products
      .filter(({ nome }) => /^(Refrigerante|Cerveja|Energético|Água)/.test(nome))
      .flatMap(({ codigo }) =>
        ['SP', 'MG'].map((uf) => ({
          tenant_id: tenantId,
          produto_codigo: Number(codigo),
          uf,
          pc_margem_va: 40,
          pc_aliq_icms_st: 18,
          pc_icms_int: 18,
          pc_ipi: codigo.endsWith('5') ? 4 : 0,
          cst_icms: '010',
        })),
      ),
  );

  const tables = priceTables.map(row);
  await insertRows(db, 'tabelas_preco', tables);
  // Every product gets a price in every table: a base price of 10.00 becomes 9.40 in table 2.
  await insertRows(
    db,
    'precos_produto',
    tables.flatMap((table) =>
      products.map((product) => ({
        tenant_id: tenantId,
        tabela_preco_id: table.id,
        produto_id: product.id,
        preco: cents(product.price * (1 + table.percentual_ajuste / 100)),
        produto_codigo: product.codigo,
        tabela_preco_codigo: table.codigo,
      })),
    ),
  );

  // Terms must keep the order of paymentTerms, since priceOf finds the surcharge by index.
  // Surcharge and smallest order are left out here and stored per price table further down.
  const terms = paymentTerms.map(([codigo, descricao, parcelas, firstDays, interval]) =>
    row({
      codigo,
      descricao,
      parcelas,
      dias_primeira_parcela: firstDays,
      intervalo_parcelas: interval,
      valor_minimo_parcela: parcelas > 1 ? 200 : 0,
    }),
  );
  await insertRows(db, 'condicoes_pagamento', terms);
  // The links to payment terms below pick methods by their position in this list.
  const methods = ['BOLETO', 'PIX', 'DINHEIRO', 'CARTÃO', 'CHEQUE'].map((descricao, index) =>
    row({ codigo: String(index + 1), descricao }),
  );
  await insertRows(db, 'formas_pagamento', methods);
  await insertRows(
    db,
    'condicao_forma',
    terms.flatMap((term) =>
      // Whoever pays at once pays by transfer or in cash; all others get a bill.
      (term.dias_primeira_parcela === 0 ? [1, 2, 3] : [0, 4]).map((method, ordem) => ({
        tenant_id: tenantId,
        condicao_pagamento_id: term.id,
        forma_pagamento_id: methods[method]!.id,
        ordem: ordem + 1,
      })),
    ),
  );
  await insertRows(
    db,
    'condicao_pag_tabela',
    tables.flatMap((table) =>
      paymentTerms.map(([codigo, , , , , surcharge, smallest]) => ({
        tenant_id: tenantId,
        tabela_preco_codigo: table.codigo,
        condicao_pagamento_codigo: codigo,
        pr_acrescimo: surcharge,
        vl_faixa_min: smallest,
        situacao: '1',
      })),
    ),
  );

  const branches = [
    row({ codigo: '1', nome: 'Matriz Campinas' }),
    row({ codigo: '2', nome: 'Filial Jundiaí' }),
  ];
  await insertRows(db, 'filiais', branches);
  const operations = [
    row({ codigo: '1', descricao: 'VENDA' }),
    row({ codigo: '2', descricao: 'BONIFICAÇÃO' }),
    row({ codigo: '3', descricao: 'TROCA' }),
  ];
  await insertRows(db, 'operacoes', operations);

  /** What an order form asks for a sale unit of so many pieces; gifts know no terms of payment. */
  const priceOf = (product: Product, pieces: number, tableId: string, termId?: string) => {
    // The table id must be one of those created above; an unknown one throws here.
    const { percentual_ajuste } = tables.find(({ id }) => id === tableId)!;
    // Without a known term findIndex gives -1, the lookup finds nothing and the surcharge is 0.
    const surcharge = paymentTerms[terms.findIndex(({ id }) => id === termId)]?.[5] ?? 0;
    // The table price goes through cents first, so it equals the stored one. A base of 10.00 in
    // table 2 is 9.40; with the 1.5% of term 5 and a box of 12 that makes 114.492 before the final
    // cents.
    return cents(cents(product.price * (1 + percentual_ajuste / 100)) * (1 + surcharge / 100) * pieces);
  };

  return { products, groups, lines, tables, terms, methods, branches, operations, unit, box, priceOf };
}

/**
 * Derived from the return value, so users of the catalogue follow a change there without a second
 * definition.
 */
export type Catalog = Awaited<ReturnType<typeof addCatalog>>;
