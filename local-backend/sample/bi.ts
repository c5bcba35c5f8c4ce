import { NET, PIECES, SOLD } from '../functions/shared/writeSql';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';

const inPeriod = `o.data_pedido >= {{periodo_start}}::date
  and o.data_pedido < coalesce({{periodo_end}}::date, current_date) + interval '1 day'
  and ({{vendedor}} is null or o.vendedor_id::text = {{vendedor}})`;

/** The period of the same length that ended the day before. */
const figures = (value: string) => `select
  ${value} filter (where o.data_pedido >= {{periodo_start}}::date) as value,
  ${value} filter (where o.data_pedido < {{periodo_start}}::date) as anterior
from pedidos o
where ${SOLD}
  and o.data_pedido >= {{periodo_start}}::date - (coalesce({{periodo_end}}::date, current_date) - {{periodo_start}}::date + 1)
  and o.data_pedido < coalesce({{periodo_end}}::date, current_date) + interval '1 day'
  and ({{vendedor}} is null or o.vendedor_id::text = {{vendedor}})`;

const column = (name: string, header: string, format = 'text', showTotal = false) => ({
  column: name,
  header,
  format,
  showTotal,
  align: format === 'text' ? 'left' : 'right',
});

const kpi = (place: number, name: string, icon: string, format: string, value: string) => ({
  name,
  type: 'kpi',
  custom_sql: figures(value),
  chart_config: {
    valueColumn: 'value',
    previousColumn: 'anterior',
    previousLabel: 'período anterior',
    format,
    icon,
    prefix: '',
    suffix: '',
  },
  position: { x: place * 3, y: 0, w: 3, h: 2 },
});

const widgets = [
  kpi(0, 'Vendas', 'dollar', 'currency', `sum(${NET})`),
  kpi(1, 'Pedidos', 'cart', 'number', 'count(*)'),
  kpi(2, 'Ticket médio', 'trending', 'currency', `avg(${NET})`),
  kpi(3, 'Clientes atendidos', 'users', 'number', 'count(distinct o.cliente_id)'),
  {
    name: 'Vendas por dia',
    type: 'chart',
    custom_sql: `select to_char(o.data_pedido, 'DD/MM') as dia, sum(${NET}) as vendas
from pedidos o
where ${SOLD} and ${inPeriod}
group by o.data_pedido::date, 1
order by o.data_pedido::date`,
    chart_config: { chartType: 'area', xAxis: 'dia', yAxis: 'vendas' },
    position: { x: 0, y: 2, w: 8, h: 4 },
  },
  {
    name: 'Vendas por categoria',
    type: 'chart',
    custom_sql: `select case when lugar <= 6 then nome else 'Outras' end as categoria, sum(total) as vendas
from (
  select coalesce(p.categoria, 'Sem categoria') as nome, sum(i.valor_total) as total,
    row_number() over (order by sum(i.valor_total) desc) as lugar
  from itens_pedido i join pedidos o on o.id = i.pedido_id join produtos p on p.id = i.produto_id
  where ${SOLD} and ${inPeriod} and i.is_bonificado is not true
  group by 1) categorias
group by 1 order by min(lugar)`,
    chart_config: { chartType: 'pie', xAxis: 'categoria', yAxis: 'vendas' },
    position: { x: 8, y: 2, w: 4, h: 4 },
  },
  {
    name: 'Vendas por vendedor',
    type: 'table',
    custom_sql: `select v.nome as vendedor, count(*) as pedidos, sum(${NET}) as vendas, avg(${NET}) as ticket
from pedidos o join vendedores v on v.id = o.vendedor_id
where ${SOLD} and ${inPeriod}
group by v.id, v.nome order by vendas desc`,
    chart_config: {
      columns: [
        column('vendedor', 'Vendedor'),
        column('pedidos', 'Pedidos', 'number', true),
        column('vendas', 'Vendas', 'currency', true),
        column('ticket', 'Ticket médio', 'currency'),
      ],
    },
    position: { x: 0, y: 6, w: 6, h: 4 },
  },
  {
    name: 'Produtos mais vendidos',
    type: 'table',
    custom_sql: `select p.nome as produto, ${PIECES} as quantidade, sum(i.valor_total) as vendas
from itens_pedido i join pedidos o on o.id = i.pedido_id join produtos p on p.id = i.produto_id
where ${SOLD} and ${inPeriod} and i.is_bonificado is not true
group by p.id, p.nome order by vendas desc limit 10`,
    chart_config: {
      columns: [
        column('produto', 'Produto'),
        column('quantidade', 'Quantidade', 'number', true),
        column('vendas', 'Vendas', 'currency', true),
      ],
    },
    position: { x: 6, y: 6, w: 6, h: 4 },
  },
];

/** A dashboard for the whole company, and queries to begin with. */
export async function addBi(
  db: Writer,
  random: { id(): string },
  { tenantId, adminId }: People,
): Promise<void> {
  const owner = { tenant_id: tenantId, user_id: adminId };
  const dashboard_id = random.id();
  await insertRows(db, 'bi_dashboards', [
    {
      ...owner,
      id: dashboard_id,
      name: 'Vendas da distribuidora',
      description: 'Quanto, para quem e o que foi vendido no período',
      is_public: true,
    },
  ]);
  await insertRows(
    db,
    'bi_widgets',
    widgets.map((widget) => ({ ...widget, dashboard_id })),
  );
  await insertRows(db, 'bi_dashboard_parameters', [
    {
      dashboard_id,
      name: 'periodo',
      label: 'Período',
      type: 'daterange',
      required: true,
      options: null,
      order_index: 0,
    },
    {
      dashboard_id,
      name: 'vendedor',
      label: 'Vendedor',
      type: 'select',
      required: false,
      order_index: 1,
      options: {
        query: 'select id, nome from vendedores where ativo order by nome',
        label_column: 'nome',
        value_column: 'id',
      },
    },
  ]);
  await insertRows(db, 'bi_saved_queries', [
    {
      ...owner,
      name: 'Clientes sem pedidos há 90 dias',
      description: 'Do maior limite de crédito ao menor',
      is_public: true,
      sql: `select c.codigo, c.nome_fantasia, c.cidade, max(o.data_pedido)::date as ultimo_pedido
from clientes c left join pedidos o on o.cliente_id = c.id and ${SOLD}
where c.ativo
group by c.id
having coalesce(max(o.data_pedido), '-infinity') < now() - interval '90 days'
order by ultimo_pedido nulls first`,
    },
    {
      ...owner,
      name: 'Vendas por mês',
      description: '',
      is_public: true,
      sql: `select to_char(date_trunc('month', o.data_pedido), 'MM/YYYY') as mes, count(*) as pedidos, sum(${NET}) as vendas
from pedidos o
where ${SOLD}
group by date_trunc('month', o.data_pedido)
order by date_trunc('month', o.data_pedido)`,
    },
  ]);
}
