/**
 * Sorts table names into labelled groups for display, by prefix first, then by this list, then by
 * a word in the name.
 */
const groupNames: readonly [group: string, tables: readonly string[]][] = [
  ['Vendas', ['pedidos', 'itens_pedido', 'historico_aprovacoes']],
  ['Clientes', ['clientes', 'clientes_vendedores', 'clientes_usuarios', 'boletos']],
  ['Produtos', ['produtos', 'precos_produto', 'grupos_produtos', 'combos']],
  ['Metas', ['metas_vendas', 'metas_produtos']],
];

/**
 * The first match wins: 'bi_config' is BI, not Configurações.
 */
export function groupOfTable(name: string): string {
  if (name.startsWith('crm_')) return 'CRM';
  if (name.startsWith('bi_')) return 'BI';
  const named = groupNames.find(([, tables]) => tables.includes(name));
  return named?.[0] ?? (name.includes('config') ? 'Configurações' : 'Outros');
}

export function groupTables(names: readonly string[]): [group: string, names: string[]][] {
  const groups = new Map<string, string[]>();
  for (const name of names) {
    const group = groupOfTable(name);
    groups.set(group, [...(groups.get(group) ?? []), name]);
  }
  // Compares by character code, so 'CRM' comes before 'Clientes'. Map keys are unique, so no tie
  // can occur.
  return [...groups].sort(([a], [b]) => (a < b ? -1 : 1));
}
