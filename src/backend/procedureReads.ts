/*
 * Lists for each database procedure the tables its answer rests on, and turns a mix of table and
 * procedure names into plain table names. `queries.ts` puts the `reads` of a query through
 * `tablesReadBy` and keeps the result in its `meta`, where `refreshTables` compares it with the
 * tables that a write has changed. A table left out of an entry therefore leaves the queries of
 * that procedure unrefreshed when it changes. `satisfies` checks procedure and table names against
 * the types but keeps the keys exact, so `Source` admits only procedures entered here; the type
 * itself doesn't demand an entry for each procedure.
 */
import type { TableName } from './tableEffects';
import type { Database } from './types';

/** What the answer of each procedure rests on. A query that calls one names it in `reads`. */
export const procedureReads = {
  buscar_clientes_filtrados: ['clientes'],
  contar_clientes_por_roteiro: ['clientes', 'roteiro_itens'],
  contar_clientes_por_vendedor: ['clientes', 'clientes_vendedores'],
  flex_creditos_pendentes: [
    'hierarquia_comercial',
    'flex_distribution_config',
    'vendedores',
    'flex_settings',
  ],
  flex_faltante_pedido: [
    'flex_account',
    'flex_settings',
    'flex_transaction',
    'flex_user_month_close',
    'pedidos',
  ],
  flex_resumo_mensal: ['flex_transaction', 'itens_pedido', 'produtos'],
  flex_saldo_mes: ['flex_account', 'flex_settings', 'flex_user_month_close'],
  get_boletos_vencidos_resumo: ['boletos'],
  get_chamados_kpis_setor: ['chamados_operacionais'],
  get_chamados_kpis_vendedor: ['chamados_operacionais'],
  get_cliente_saude: ['clientes', 'pedidos', 'itens_pedido', 'produtos', 'boletos', 'roteiros_visita'],
  get_clientes_boletos_abertos_ids: ['boletos'],
  get_clientes_boletos_vencidos_ids: ['boletos'],
  get_clientes_carteira_promotor: ['clientes', 'promotores', 'vendedores', 'clientes_vendedores'],
  get_clientes_por_nome: ['clientes'],
  get_clientes_que_nao_compraram: ['clientes', 'pedidos', 'itens_pedido', 'produtos'],
  get_clientes_sem_vinculo: ['clientes', 'clientes_vendedores'],
  get_clientes_ultima_compra: ['pedidos'],
  get_crm_pipeline_metrics: ['crm_opportunities', 'crm_pipeline_stages'],
  get_crm_report: ['crm_opportunities', 'crm_leads', 'crm_activities', 'profiles'],
  get_crm_target_progress: ['crm_sales_targets', 'crm_opportunities'],
  get_descontos_maximos_batch: ['desconto_maximo_vendedor'],
  get_empresa_config_public: ['empresa_configuracoes'],
  get_empresa_credenciais: ['empresa_configuracoes'],
  get_letras_clientes: ['clientes'],
  get_lideranca_desempenho: [
    'pedidos',
    'roteiros_visita',
    'vendedores',
    'clientes_vendedores',
    'metas_vendas',
  ],
  get_ml_baseline: ['itens_pedido', 'clientes', 'pedidos'],
  get_objecoes_analytics: ['lead_execucao_objecoes', 'lead_execucoes', 'playbook_objecoes', 'playbooks'],
  get_mix_cobertura: [
    'clientes',
    'pedidos',
    'itens_pedido',
    'mix_ideal_produtos',
    'mix_ideal_tipo_cliente',
    'tipos_cliente',
    'linhas_produto',
    'produtos',
    'clientes_vendedores',
    'vendedores',
  ],
  get_mix_indicadores: ['pedidos', 'itens_pedido', 'produtos', 'linhas_produto', 'vendedores', 'clientes'],
  get_pedidos_por_cliente: ['pedidos'],
  get_positivacao: ['clientes', 'clientes_vendedores', 'pedidos', 'vendedores', 'hierarquia_comercial'],
  get_qualidade_vendas: [
    'pedidos',
    'produtos',
    'linhas_produto',
    'vendedores',
    'precos_produto',
    'itens_pedido',
  ],
  get_radar_excecoes: [
    'pedidos',
    'clientes_vendedores',
    'clientes',
    'roteiros_visita',
    'vendedores',
    'precos_produto',
    'itens_pedido',
  ],
  get_radar_mix: [
    'pedido_mix_score',
    'pedidos',
    'clientes_vendedores',
    'clientes',
    'mix_ideal_tipo_cliente',
    'linhas_produto',
    'tipos_cliente',
    'itens_pedido',
    'produtos',
    'vendedores',
  ],
  get_relatorio_vendas: ['pedidos'],
  get_subordinados_todos: ['hierarquia_comercial'],
  get_table_columns: [],
  get_vendas_por_vendedor: ['pedidos', 'vendedores'],
  get_vendas_realizadas: ['pedidos', 'itens_pedido'],
  get_vendas_realizadas_equipe: ['hierarquia_comercial', 'pedidos', 'profiles', 'vendedores'],
  get_vendedor_dados_sensiveis: ['vendedores'],
  get_vendedor_responsavel: ['vendedores', 'clientes_vendedores', 'clientes'],
  get_visitas_equipe: ['roteiros_visita', 'vendedores'],
  list_public_tables: [],
  listar_combos_grupo_visiveis: ['combos_grupo', 'combo_visibilidade'],
  listar_combos_mix_bonus_visiveis: ['combos_mix_bonus', 'combo_visibilidade'],
  listar_combos_visiveis: ['combos', 'combo_visibilidade'],
  preparar_crm: ['crm_companies', 'crm_company_members', 'crm_pipeline_stages', 'empresa_configuracoes'],
  // Marks of a table's rows, whose name the caller gives.
  resumo_do_catalogo: ['clientes_vendedores', 'precos_produto'],
} satisfies Partial<Record<keyof Database['public']['Functions'], readonly TableName[]>>;

/** A table, or a procedure that stands for all that it reads. */
export type Source = TableName | keyof typeof procedureReads;

/**
 * Resolves one level only, which is enough because the entries of `procedureReads` hold tables and
 * no other procedures. A name that is a key there counts as a procedure, and what is left passes
 * through as a table. The set drops repeated tables and keeps the order in which they first came:
 * `['pedidos', 'get_vendas_realizadas']` unfolds to `pedidos`, `pedidos`, `itens_pedido` and
 * answers `['pedidos', 'itens_pedido']`. An empty list answers an empty list, as does a procedure
 * entered with `[]`, such as `get_table_columns`; a query on such sources alone is not made stale
 * by a write to a table.
 */
export const tablesReadBy = (sources: readonly Source[]): readonly TableName[] => [
  ...new Set(
    sources.flatMap((source): readonly TableName[] =>
      source in procedureReads
        ? procedureReads[source as keyof typeof procedureReads]
        : [source as TableName],
    ),
  ),
];
