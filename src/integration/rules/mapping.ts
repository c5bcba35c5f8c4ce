import type { Insert, Row } from '@/backend/types';
import { type SyncScheduleSettings, scheduleOf } from './schedule';

/** Turns a code that arrives from outside into what the own row found by it holds in `return_column`. */
export type SyncFkLookup = { lookup_table: string; match_column: string; return_column: string };

const byCode = (lookup_table: string): SyncFkLookup => ({
  lookup_table,
  match_column: 'codigo',
  return_column: 'id',
});

/** What a column gets once it is mapped by hand. */
export const defaultFkLookups: { readonly [column: string]: SyncFkLookup | undefined } = {
  cliente_id: byCode('clientes'),
  vendedor_id: byCode('vendedores'),
  produto_id: byCode('produtos'),
  tabela_preco_id: byCode('tabelas_preco'),
  forma_pagamento_id: byCode('formas_pagamento'),
  condicao_pagamento_id: byCode('condicoes_pagamento'),
  tipo_cliente_id: byCode('tipos_cliente'),
};

export const neverMappedColumns: readonly string[] = ['id', 'created_at', 'updated_at', 'tenant_id'];

/** A saved query is known by its id, an outside table by its name. */
export const isUuid = (text: string): boolean =>
  /^[\da-f]{8}-[\da-f]{4}-[\da-f]{4}-[\da-f]{4}-[\da-f]{12}$/i.test(text);

const words = (text: string) => text.trim().split(/[,\s]+/);

/** Offered until the backend has answered. */
export const syncTableColumns: { readonly [table: string]: readonly string[] | undefined } = {
  clientes:
    words(`codigo, razao_social, nome_fantasia, cnpj_cpf, inscricao_estadual, endereco, numero, complemento,
    bairro, cidade, uf, cep, telefone, email, limite_credito, saldo_devedor, status, vendedor_id, vendedor_codigo,
    tabela_preco_id, tipo_cliente_id, forma_pagamento_id, condicao_pagamento_id, canal, latitude, longitude`),
  produtos:
    words(`codigo, nome, descricao, preco_base, unidade, categoria, estoque_disponivel, estoque_minimo,
    desconto_maximo, ativo`),
  precos_produto: words(`produto_id, produto_codigo, tabela_preco_id, tabela_preco_codigo, preco, margem,
    tolerancia_abaixo, tolerancia_acima`),
  boletos:
    words(`numero_boleto, valor, data_vencimento, data_emissao, data_pagamento, status, parcela, total_parcelas,
    observacoes, cliente_id, cliente_codigo, pedido_id`),
  clientes_vendedores: words('cliente_id, vendedor_id, ativo, data_vinculo'),
  condicao_pag_tabela: words(
    'condicao_pagamento_codigo, tabela_preco_codigo, pr_acrescimo, vl_faixa_min, situacao',
  ),
  impostos_produto: words(
    'produto_codigo, uf, pc_icms_int, cst_icms, pc_margem_va, pc_aliq_icms_st, pc_ipi, dt_atualizacao',
  ),
  estoque: words('codigo, estoque_disponivel'),
};

export type DedupStrategy = 'upsert' | 'ignore';

/** How one table of the company is filled from its external database. */
export type SyncFieldMapping = SyncScheduleSettings & {
  targetTable: string;
  /** An outside table, or the id of a saved query. */
  sourceTable: string;
  /** Own column → column of the source. */
  fields: { [column: string]: string };
  lookupConfig?: { [column: string]: SyncFkLookup };
  /** Own columns joined by commas. */
  upsertKey: string;
  dedupStrategy: DedupStrategy;
  postImportSql?: string;
  softDeleteEnabled: boolean;
  schedule_next_run_at?: string | null;
  customSql?: string;
};

export function mappingOf(row: Row<'sync_field_mappings'>): SyncFieldMapping {
  const lookups = (row.lookup_config ?? {}) as NonNullable<SyncFieldMapping['lookupConfig']>;
  return {
    targetTable: row.table_name,
    sourceTable: row.source_table,
    fields: (row.field_mappings ?? {}) as SyncFieldMapping['fields'],
    ...(Object.keys(lookups).length > 0 && { lookupConfig: lookups }),
    upsertKey: row.upsert_key ?? '',
    dedupStrategy: row.dedup_strategy === 'ignore' ? 'ignore' : 'upsert',
    ...(row.post_import_sql && { postImportSql: row.post_import_sql }),
    softDeleteEnabled: row.soft_delete_enabled ?? false,
    ...scheduleOf(row),
  };
}

/** The columns that are stored, without the table's name. */
export const mappingColumns = (mapping: SyncFieldMapping) =>
  ({
    source_table: mapping.sourceTable,
    field_mappings: mapping.fields,
    lookup_config: mapping.lookupConfig ?? {},
    upsert_key: mapping.upsertKey,
    dedup_strategy: mapping.dedupStrategy,
    post_import_sql: mapping.postImportSql ?? null,
    soft_delete_enabled: mapping.softDeleteEnabled,
    ...scheduleOf(mapping),
  }) satisfies Partial<Insert<'sync_field_mappings'>>;

/** What people decide in a mapping's form about single columns. */
export type ColumnMapping = Pick<SyncFieldMapping, 'fields'> & {
  lookups: { [column: string]: SyncFkLookup };
};

const without = <Value>(record: { [column: string]: Value }, column: string) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => name !== column));

/** `source` is null where the column is to stay unmapped: its lookup goes with it. */
export function mapColumn(
  { fields, lookups }: ColumnMapping,
  column: string,
  source: string | null,
): ColumnMapping {
  if (!source) return { fields: without(fields, column), lookups: without(lookups, column) };
  const lookup = lookups[column] ?? defaultFkLookups[column];
  return {
    fields: { ...fields, [column]: source },
    lookups: lookup ? { ...lookups, [column]: lookup } : lookups,
  };
}

export const changeLookup = (
  { fields, lookups }: ColumnMapping,
  column: string,
  change: Partial<SyncFkLookup> | null,
): ColumnMapping => ({
  fields,
  lookups: change
    ? {
        ...lookups,
        [column]: { ...(lookups[column] ?? defaultFkLookups[column] ?? byCode('')), ...change },
      }
    : without(lookups, column),
});

/** Columns of the same name; where there is none, the first whose name differs in capitals alone. */
export function autoMapColumns(columns: readonly string[], sources: readonly string[]) {
  return Object.fromEntries(
    columns.flatMap((column) => {
      const source =
        sources.find((name) => name === column) ??
        sources.find((name) => name.toLowerCase() === column.toLowerCase());
      return source === undefined ? [] : [[column, source]];
    }),
  );
}

export const keyColumns = (upsertKey: string | null | undefined): string[] =>
  (upsertKey ?? '')
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean);
