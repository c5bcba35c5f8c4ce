/** What a backup file may hold, and which of its fields go into which table. */
import { importedValue } from '@/integration/rules/importedValue';

type Part = {
  label: string;
  fields: string;
  /** In place of an empty value; what an entry lacks is left as it is stored, or takes the table's own default. */
  whenNull?: Record<string, unknown>;
};

const labelled = (label: string): Part => ({
  label,
  fields: 'id codigo descricao ativo',
  whenNull: { ativo: true },
});

export const backupParts = {
  vendedores: {
    label: 'Vendedores',
    fields:
      'id codigo nome cpf rg data_nascimento telefone celular email cep endereco numero complemento bairro cidade uf regiao comissao_percentual ativo',
    whenNull: { comissao_percentual: 0, ativo: true },
  },
  tabelas_preco: {
    label: 'Tabelas de Preço',
    fields: 'id codigo nome percentual_ajuste ativo',
    whenNull: { percentual_ajuste: 0, ativo: true },
  },
  precos_produto: { label: 'Preços de Produto', fields: 'id produto_id tabela_preco_id preco' },
  formas_pagamento: labelled('Formas de Pagamento'),
  tipos_cliente: labelled('Tipos de Cliente'),
  unidades_medida: labelled('Unidades de Medida'),
  condicoes_pagamento: {
    label: 'Condições de Pagamento',
    fields: 'id codigo descricao parcelas dias_primeira_parcela intervalo_parcelas ativo',
    whenNull: { ativo: true },
  },
  produtos: {
    label: 'Produtos',
    fields:
      'id codigo nome descricao unidade preco_base estoque_disponivel estoque_minimo categoria ativo grupo_id desconto_maximo em_promocao descricao_promocao data_inicio_promocao data_fim_promocao imagem_url',
    whenNull: { ativo: true, em_promocao: false },
  },
  clientes: {
    label: 'Clientes',
    fields:
      'id codigo razao_social nome_fantasia cnpj_cpf inscricao_estadual endereco numero complemento bairro cidade uf cep telefone email limite_credito saldo_devedor status tipo_cliente_id dias_atendimento latitude longitude tabela_preco_id condicao_pagamento_id forma_pagamento_id',
    whenNull: { saldo_devedor: 0, status: 'ativo', dias_atendimento: [] },
  },
  clientes_vendedores: {
    label: 'Vínculos Cliente-Vendedor',
    fields: 'id cliente_id vendedor_id data_vinculo ativo',
    whenNull: { ativo: true },
  },
  pedidos: {
    label: 'Pedidos',
    fields:
      'id numero cliente_id condicao_pagamento_id forma_pagamento_id tabela_preco_id data_pedido data_entrega ordem_compra observacoes valor_total status vendedor_id motivo_cancelamento data_cancelamento cancelado_por latitude longitude requer_aprovacao_preco aprovado_por data_aprovacao motivo_aprovacao',
    whenNull: { status: 'pending', requer_aprovacao_preco: false },
  },
  itens_pedido: {
    label: 'Itens de Pedido',
    fields:
      'id pedido_id produto_id quantidade preco_unitario valor_total unidade_id fator_conversao percentual_desconto percentual_flexibilidade preco_referencia combo_id combo_nome combo_codigo combo_quantidade combo_grupo_id combo_grupo_aplicado',
    whenNull: {
      fator_conversao: 1,
      percentual_desconto: 0,
      percentual_flexibilidade: 0,
      combo_grupo_aplicado: false,
    },
  },
} satisfies Record<string, Part>;

export type BackupPart = keyof typeof backupParts;
export const allBackupParts = Object.keys(backupParts) as BackupPart[];

/** The kinds that can be left out, each with what comes along with it. */
const companions: Partial<Record<BackupPart, BackupPart>> = {
  tabelas_preco: 'precos_produto',
  pedidos: 'itens_pedido',
};
export const companionOf = (kind: BackupPart) => companions[kind];
export const backupKinds = allBackupParts.filter((part) => !Object.values(companions).includes(part));

/** Prices name their product, which may be as new as they are: it goes first. */
export const writingOrder: readonly BackupPart[] = [
  'produtos',
  ...backupKinds.filter((kind) => kind !== 'produtos'),
];

export type BackupEntries = Record<BackupPart, unknown[]>;
type Entry = Record<string, unknown>;
const isEntry = (value: unknown): value is Entry =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Null for a file that holds nothing of what is known. */
export function readBackup(text: string): BackupEntries | null {
  const file: unknown = JSON.parse(text.replace(/^\uFEFF/, ''));
  if (!isEntry(file) || !backupKinds.some((kind) => file[kind])) return null;
  const priceTables = isEntry(file.tabelas_preco) ? file.tabelas_preco : {};
  return {
    ...(Object.fromEntries(backupKinds.map((kind) => [kind, listOf(file[kind])])) as BackupEntries),
    tabelas_preco: listOf(priceTables.tabelas),
    precos_produto: listOf(priceTables.precos),
    itens_pedido: listOf(file.pedidos).flatMap((order) => (isEntry(order) ? listOf(order.itens_pedido) : [])),
  };
}

/** The row to write, with the fields that the entry has and no others; null for what is no record with an id. */
export function rowOf(part: BackupPart, entry: unknown): Entry | null {
  if (!isEntry(entry) || !entry.id) return null;
  const { fields, whenNull = {} }: Part = backupParts[part];
  const row: Entry = {};
  for (const name of fields.split(' ')) {
    if (!Object.hasOwn(entry, name)) continue;
    row[name] = importedValue(part, name, entry[name] ?? whenNull[name] ?? null);
  }
  if (part === 'produtos') {
    if (row.categoria === '') row.categoria = null;
    // Embedded pictures would make every list of products as heavy as the file.
    if (!row.imagem_url || String(row.imagem_url).startsWith('data:')) delete row.imagem_url;
  }
  return row;
}

/** As people find it again in their file. */
export function entryName(entry: unknown, place: number): string {
  const { codigo, numero, nome, razao_social, descricao, id } = isEntry(entry) ? entry : {};
  const words = [codigo ?? numero, nome ?? razao_social ?? descricao].filter(Boolean);
  return words.join(' - ') || (id ? `id ${id}` : `${place + 1}º registro`);
}

/** How far the whole run is when some of a part's batches are done; a kind shares its step with its companion. */
export function progressOf(step: number, steps: number, offset: number, share: number, done: number): number {
  return Math.round((100 * (step + offset + share * done)) / steps);
}
