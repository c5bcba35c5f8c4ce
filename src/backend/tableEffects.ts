import type { Database } from './types';

export type TableName = keyof Database['public']['Tables'];

/** Every booking stands in both statements. */
const flex = ['flex_transaction', 'flex_account', 'flex_user_transaction', 'flex_user_account'] as const;

/** Tables that the backend itself changes after a change of the first one. */
const followers: Partial<Record<TableName, readonly TableName[]>> = {
  pedidos: ['produtos', 'movimentacoes_estoque', 'recommend_actions', ...flex],
  clientes_vendedores: ['clientes'],
  stock_checks: ['rupture_alerts'],
  chamados_operacionais: ['chamados_movimentos'],
  sync_queue: ['api_data_sources', 'sync_logs'],
};

/** What each procedure writes. */
export const procedures = {
  create_pedido_com_itens: ['pedidos', 'itens_pedido'],
  enviar_pedido_b2b: ['pedidos', 'itens_pedido'],
  update_pedido_com_itens: ['pedidos', 'itens_pedido'],
  enforce_flex_saldo_pedido: ['pedidos'],
  process_flex_transaction: flex,
  process_order_flex_batch: ['pedidos', ...flex],
  reverse_pedido_flex: flex,
  transfer_flex_user_balance: flex,
  close_flex_month: [...flex, 'flex_user_month_close'],
  reopen_flex_month: [...flex, 'flex_user_month_close'],
  transferir_clientes: ['clientes', 'clientes_vendedores'],
  aprovar_rezoneamento: ['clientes', 'clientes_vendedores', 'rezoneamentos'],
  aprovar_solicitacao_b2b: ['clientes_usuarios', 'profiles', 'solicitacoes_b2b', 'user_roles'],
  salvar_bi_dashboard: ['bi_dashboards'],
  salvar_regras_visibilidade_combo: ['combo_visibilidade'],
  salvar_itens_combo: ['combos', 'combos_itens'],
  salvar_faixas_combo: ['combos_mix_bonus_faixas', 'combos_mix_bonus_faixa_itens'],
  salvar_mix_ideal_produtos: ['mix_ideal_produtos'],
  // Whoever calls them names the table.
  trocar_linhas: [],
  alterar_se_igual: [],
  gerar_relatorio_despesas: ['expense_reports', 'supervisor_expenses'],
  salvar_respostas_questionario: ['respostas_questionario'],
  reprecificar_itens: ['pricing_tabelas_itens'],
  registrar_auditoria_pricing: ['pricing_tabelas'],
  salvar_combo_vitrine: ['vitrine_combos', 'vitrine_combo_itens'],
  mark_crm_proposal_sent: ['crm_proposals'],
  salvar_roteiro: ['roteiros', 'roteiro_itens', 'clientes'],
} satisfies Partial<Record<keyof Database['public']['Functions'], readonly TableName[]>>;

/** A table, or a procedure that stands for all that it writes. */
export type Change = TableName | keyof typeof procedures;

export function tablesChangedBy(changes: readonly Change[]): ReadonlySet<TableName> {
  const changed = new Set<TableName>();
  for (const change of changes) {
    for (const table of change in procedures
      ? procedures[change as keyof typeof procedures]
      : [change as TableName]) {
      changed.add(table);
      for (const follower of followers[table] ?? []) changed.add(follower);
    }
  }
  return changed;
}
