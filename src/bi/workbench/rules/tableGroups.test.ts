/*
 * Checks the grouping, the sorting and the precedence of the rules on seven names.
 */
import { expect, test } from 'vitest';
import { groupTables } from './tableGroups';

test('tables stand in their groups, by the first rule that fits', () => {
  const names = [
    'smart_order_config',
    'pedidos',
    'crm_leads_config',
    'clientes',
    'Pedidos',
    'bi_widgets',
    'combos',
  ];
  // 'crm_leads_config' goes by its prefix before "config" counts, and 'Pedidos' misses 'pedidos'
  // because case matters.
  expect(groupTables(names)).toEqual([
    ['BI', ['bi_widgets']],
    ['CRM', ['crm_leads_config']],
    ['Clientes', ['clientes']],
    ['Configurações', ['smart_order_config']],
    ['Outros', ['Pedidos']],
    ['Produtos', ['combos']],
    ['Vendas', ['pedidos']],
  ]);
});
