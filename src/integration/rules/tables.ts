/** What the tables are called wherever integrations offer them. */
const labels = {
  clientes: 'Clientes',
  produtos: 'Produtos',
  estoque: 'Estoque → Produtos',
  pedidos: 'Pedidos',
  itens_pedido: 'Itens do Pedido',
  formas_pagamento: 'Formas de Pagamento',
  condicoes_pagamento: 'Condições de Pagamento',
  tabelas_preco: 'Tabelas de Preço',
  tipos_cliente: 'Tipos de Cliente',
  unidades_medida: 'Unidades de Medida',
  grupos_produtos: 'Grupos de Produtos',
  vendedores: 'Vendedores',
  precos_produto: 'Preços por Tabela',
  boletos: 'Boletos',
  condicao_pag_tabela: 'Cond. Pagamento x Tabela',
  clientes_vendedores: 'Clientes x Vendedores',
  impostos_produto: 'Impostos por Produto',
  vw_cliente_vendedor: 'View Cliente-Vendedor',
} as const;

/**
 * Follows the keys of `labels`, so a table needs a label there before one of the lists below can
 * name it; otherwise the list doesn't compile.
 */
export type LabelledTable = keyof typeof labels;
/**
 * `Key` keeps the exact names a list was made from, so code that uses the list can be typed by its
 * own tables instead of any string.
 */
export type TableChoice<Key extends string = string> = { key: Key; label: string };

/**
 * A key without a label comes back as it is; the cast only lets the compiler accept the lookup.
 */
export const tableLabel = (key: string): string => labels[key as LabelledTable] ?? key;

/** A list of its own for each kind of source; `otherLabels` where its screen names a table differently. */
export const tableChoices = <Key extends LabelledTable>(
  keys: readonly Key[],
  otherLabels: { readonly [Table in Key]?: string } = {},
): readonly TableChoice<Key>[] => keys.map((key) => ({ key, label: otherLabels[key] ?? labels[key] }));

/** The targets that every company may fill from its external database. `estoque` writes stock into `produtos`. */
export const standardSyncTables = tableChoices([
  'clientes',
  'produtos',
  'estoque',
  'pedidos',
  'formas_pagamento',
  'condicoes_pagamento',
  'tabelas_preco',
  'tipos_cliente',
  'unidades_medida',
  'grupos_produtos',
  'vendedores',
  'precos_produto',
  'boletos',
  'condicao_pag_tabela',
  'clientes_vendedores',
  'impostos_produto',
]);

/** The table that a target's rows stand in. */
export const physicalTable = (key: string): string => (key === 'estoque' ? 'produtos' : key);

/**
 * Shorter than `standardSyncTables` by `estoque`, `pedidos`, `condicao_pag_tabela`,
 * `clientes_vendedores` and `impostos_produto`. The order here is the order of the choices.
 */
export const csvImportTables = tableChoices([
  'clientes',
  'produtos',
  'vendedores',
  'formas_pagamento',
  'condicoes_pagamento',
  'tabelas_preco',
  'tipos_cliente',
  'unidades_medida',
  'grupos_produtos',
  'precos_produto',
  'boletos',
]);

/**
 * The tables of `csvImportTables` with `pedidos` and `condicao_pag_tabela` added.
 */
export const webhookTables = tableChoices([
  'clientes',
  'produtos',
  'pedidos',
  'vendedores',
  'formas_pagamento',
  'condicoes_pagamento',
  'tabelas_preco',
  'tipos_cliente',
  'unidades_medida',
  'grupos_produtos',
  'precos_produto',
  'boletos',
  'condicao_pag_tabela',
]);

/**
 * The one list here with `itens_pedido` and the view `vw_cliente_vendedor`. The second argument
 * replaces a single label, so `precos_produto` reads "Preços Produto" here and "Preços por Tabela"
 * in the other lists; `tableLabel` doesn't know of the replacement and gives the latter.
 */
export const apiKeyTables = tableChoices(
  [
    'clientes',
    'produtos',
    'pedidos',
    'itens_pedido',
    'vendedores',
    'tabelas_preco',
    'precos_produto',
    'formas_pagamento',
    'condicoes_pagamento',
    'boletos',
    'grupos_produtos',
    'tipos_cliente',
    'unidades_medida',
    'vw_cliente_vendedor',
  ],
  { precos_produto: 'Preços Produto' },
);
