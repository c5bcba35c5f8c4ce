/*
 * Describes each importable table: the fields it can take, those a row must fill, and the key by
 * which rows are matched. CsvTable is derived from csvImportTables and types both records, which
 * therefore need an entry for each table named there. The key has no such record: a table without
 * a case of its own gets `codigo`.
 */
import { csvImportTables } from '../../rules/tables';

/**
 * Splitting at any run of whitespace lets the lists below wrap over lines without yielding empty
 * names.
 */
const words = (text: string): readonly string[] => text.trim().split(/\s+/);

const address = 'endereco numero complemento bairro cidade uf cep';

export type CsvTable = (typeof csvImportTables)[number]['key'];

/**
 * Narrows a plain string so that it can index the two records below.
 */
export const isCsvTable = (name: string): name is CsvTable => csvImportTables.some(({ key }) => key === name);

export const csvTableFields: Record<CsvTable, readonly string[]> = {
  clientes:
    words(`codigo razao_social nome_fantasia cnpj_cpf inscricao_estadual email telefone ${address} status
    limite_credito saldo_devedor`),
  produtos: words(`codigo nome descricao preco_base unidade categoria estoque_disponivel estoque_minimo
    desconto_maximo ativo`),
  vendedores: words(`codigo nome cpf rg email telefone celular ${address} regiao comissao_percentual ativo`),
  formas_pagamento: words('codigo descricao ativo'),
  condicoes_pagamento: words('codigo descricao parcelas dias_primeira_parcela intervalo_parcelas ativo'),
  tabelas_preco: words('codigo nome percentual_ajuste ativo'),
  tipos_cliente: words('codigo descricao ativo'),
  unidades_medida: words('codigo descricao ativo'),
  grupos_produtos: words('codigo nome descricao ativo'),
  precos_produto: words('produto_id tabela_preco_id preco'),
  boletos: words(`numero_boleto cliente_id pedido_id parcela total_parcelas valor data_emissao data_vencimento
    data_pagamento status observacoes`),
};

/**
 * Each name must also stand in csvTableFields. Mappings are built from that list, and a required
 * field without a column counts as missing in every row.
 */
export const csvRequiredFields: Record<CsvTable, readonly string[]> = {
  clientes: ['codigo', 'razao_social'],
  produtos: ['codigo', 'nome'],
  vendedores: ['codigo', 'nome'],
  formas_pagamento: ['codigo', 'descricao'],
  condicoes_pagamento: ['codigo', 'descricao'],
  tabelas_preco: ['codigo', 'nome'],
  tipos_cliente: ['codigo', 'descricao'],
  unidades_medida: ['codigo', 'descricao'],
  grupos_produtos: ['codigo', 'nome'],
  precos_produto: ['produto_id', 'tabela_preco_id', 'preco'],
  boletos: ['numero_boleto', 'cliente_id', 'valor', 'data_vencimento'],
};

/** By which an imported row meets the one that is there. A code is unique within a company. */
export const importKeyOf = (table: CsvTable): readonly string[] =>
  table === 'precos_produto'
    ? ['tabela_preco_id', 'produto_id']
    : [table === 'boletos' ? 'numero_boleto' : 'codigo'];

export const csvEncodings = [
  { value: 'utf-8', label: 'UTF-8' },
  { value: 'iso-8859-1', label: 'ISO-8859-1 (Latin1/Windows)' },
  { value: 'windows-1252', label: 'Windows-1252' },
] as const;
