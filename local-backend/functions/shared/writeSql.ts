/*
 * Builds one SQL query from a Portuguese question about sales, by regular expressions alone.
 * writeSql normalizes the question, tries two fixed reports first (customers without sales,
 * stock), gives null where no sales word occurs, and otherwise joins a measure, a grouping and the
 * conditions of periodIn into one select on pedidos. In both tables of patterns the first match
 * wins, so moving an entry changes answers. The patterns are in lower case without accents, and
 * the question has to be in that form before it is tested.
 */
import { normalizeText } from '../../../src/shared/text';

const months =
  'janeiro fevereiro marco abril maio junho julho agosto setembro outubro novembro dezembro'.split(' ');
/** Drafts, cancelled orders and those that were given away are no sales. */
export const SOLD =
  "o.status not in ('draft', 'cancelled') and o.valor_total > coalesce(o.valor_bonificacao, 0)";

/** What the app's own reports count: what was given away is no sale. */
export const NET = 'o.valor_total - coalesce(o.valor_bonificacao, 0)';
/** A line of three boxes of 24 holds 72 pieces. */
export const PIECES = 'sum(i.quantidade * i.fator_conversao)';
/**
 * Joining the lines repeats an order's valor_total once per line: an order of 100 with three lines
 * would add up to 300. This sum takes the lines' own totals and leaves out those given away.
 */
const NET_OF_LINES = 'sum(i.valor_total) filter (where not i.is_bonificado)';

type Measure = { name: string; sql: string; words: RegExp };
/** The first that the question names; money where it names none. */
const measures: readonly Measure[] = [
  { name: 'ticket_medio', sql: `round(avg(${NET}), 2)`, words: /ticket|valor medio|media/ },
  {
    name: 'quantidade',
    sql: PIECES,
    words: /quantidade|unidades|volume|produtos? mais|mais vendidos/,
  },
  {
    name: 'clientes',
    sql: 'count(distinct o.cliente_id)',
    words: /quantos clientes|clientes atendidos|positiva/,
  },
  {
    name: 'pedidos',
    sql: 'count(*)',
    words: /(total|numero|quantidade) de pedidos|quantos pedidos|mais pedidos|pedidos por/,
  },
  { name: 'vendas', sql: `sum(${NET})`, words: /./ },
];

type Group = { name: string; sql: string; joins?: string; words: RegExp; inTime?: boolean };
/**
 * writeSql compares joins with this very text to tell whether rows are lines or orders. A group
 * that reached the lines by another text would count orders several times.
 */
const ITEMS = 'join itens_pedido i on i.pedido_id = o.id join produtos p on p.id = i.produto_id';
const CUSTOMERS = 'join clientes c on c.id = o.cliente_id';
/**
 * Times come first, so that "clientes por mes" is grouped by month; tipo_cliente stands before
 * cliente, whose pattern would match it too.
 */
const groups: readonly Group[] = [
  {
    name: 'mes',
    sql: "date_trunc('month', o.data_pedido)::date",
    words: /por mes|mensal|mes a mes/,
    inTime: true,
  },
  { name: 'dia', sql: 'o.data_pedido::date', words: /por dia|diari/, inTime: true },
  {
    name: 'semana',
    sql: "date_trunc('week', o.data_pedido)::date",
    words: /por semana|semanal/,
    inTime: true,
  },
  { name: 'status', sql: 'o.status', words: /status|situacao/ },
  {
    name: 'tipo_cliente',
    sql: "coalesce(t.descricao, 'Sem tipo')",
    joins: `${CUSTOMERS} left join tipos_cliente t on t.id = c.tipo_cliente_id`,
    words: /tipos? de cliente/,
  },
  { name: 'cidade', sql: 'c.cidade', joins: CUSTOMERS, words: /cidade/ },
  { name: 'categoria', sql: "coalesce(p.categoria, 'Sem categoria')", joins: ITEMS, words: /categoria/ },
  { name: 'produto', sql: 'p.nome', joins: ITEMS, words: /produto/ },
  {
    name: 'vendedor',
    sql: 'v.nome',
    joins: 'join vendedores v on v.id = o.vendedor_id',
    words: /vendedor|equipe/,
  },
  { name: 'cliente', sql: 'c.nome_fantasia', joins: CUSTOMERS, words: /cliente/ },
];

function periodIn(asked: string): string[] {
  const days = /(?:ultimos|mais de|ha) (\d{1,4}) dias/.exec(asked)?.[1];
  if (days) return [`o.data_pedido >= current_date - ${Number(days)}`];
  const lastMonths = /ultimos (\d{1,3}) meses/.exec(asked)?.[1];
  if (lastMonths) return [`o.data_pedido >= current_date - interval '${Number(lastMonths)} months'`];
  const year = /\b(20\d\d)\b/.exec(asked)?.[1];
  // Whole words only, or "maior" would count as maio. Where no month is named, findIndex gives -1
  // and month becomes 0. A month without a year takes in that month of every year.
  const month = months.findIndex((name) => new RegExp(`\\b${name}\\b`).test(asked)) + 1;
  const found: string[] = [];
  if (month > 0) found.push(`extract(month from o.data_pedido) = ${month}`);
  if (year) found.push(`extract(year from o.data_pedido) = ${year}`);
  if (found.length > 0) return found;
  if (/mes passado/.test(asked))
    return [
      "o.data_pedido >= date_trunc('month', current_date) - interval '1 month'",
      "o.data_pedido < date_trunc('month', current_date)",
    ];
  // Tested after "mes passado", because "do mes passado" matches here as well.
  if (/este mes|mes atual|do mes\b/.test(asked))
    return ["o.data_pedido >= date_trunc('month', current_date)"];
  if (/este ano|ano atual/.test(asked)) return ["o.data_pedido >= date_trunc('year', current_date)"];
  if (/\bhoje\b/.test(asked)) return ['o.data_pedido >= current_date'];
  return [];
}

/**
 * Stands in for the language model: finds a measure, what to group by, a period and a number of places in a question
 * about sales. Null where it speaks of none of them.
 */
export function writeSql(question: string): string | null {
  const asked = normalizeText(question);
  const days = /(\d{1,4}) dias/.exec(asked)?.[1] ?? '90';
  // SOLD stands in the join and not in the where, so customers without a sale stay in; their
  // missing date counts as -infinity and passes the limit. With "60 dias", a last sale 61 days ago
  // is listed, one 60 days ago is not.
  if (/clientes? (que nao|sem) (compra|pedido)/.test(asked))
    return `select c.codigo, c.nome_fantasia, c.cidade, max(o.data_pedido)::date as ultimo_pedido
from clientes c left join pedidos o on o.cliente_id = c.id and ${SOLD}
where c.ativo
group by c.id
having coalesce(max(o.data_pedido), '-infinity') < current_date - ${Number(days)}
order by ultimo_pedido nulls first`;
  if (/estoque/.test(asked))
    return `select codigo, nome, categoria, estoque_disponivel
from produtos
where ativo
order by estoque_disponivel
limit 100`;
  if (!/vend|pedid|fatura|ticket|client|produt|categoria|cidade/.test(asked)) return null;

  const group = groups.find(({ words }) => words.test(asked));
  const measure = measures.find(({ words }) => words.test(asked))!;
  // Of an order with many lines, only what stands in the lines may be added up.
  const byLines = group?.joins === ITEMS || measure.name === 'quantidade';
  // With the lines joined, an order of three lines is three rows: hence distinct orders, line
  // totals, and an average that divides one by the other.
  const value =
    byLines && measure.name === 'vendas'
      ? NET_OF_LINES
      : byLines && measure.name === 'pedidos'
        ? 'count(distinct o.id)'
        : byLines && measure.name === 'ticket_medio'
          ? `round(${NET_OF_LINES} / count(distinct o.id), 2)`
          : measure.sql;
  const joins = byLines && group?.joins !== ITEMS ? `${group?.joins ?? ''} ${ITEMS}`.trim() : group?.joins;
  const most = /(?:top|os|as|primeir[oa]s) (\d{1,3})\b/.exec(asked)?.[1];
  // Grouped by status, drafts and cancelled orders are rows of their own, so SOLD is left out.
  const conditions = [...(group?.name === 'status' ? [] : [SOLD]), ...periodIn(asked)];
  // "vendas por mes em 2024" selects the month and the net sum, with SOLD and the year as
  // conditions, ordered by month; groups that are no times run from the largest value down. Absent
  // parts are false or undefined and are filtered out.
  return [
    `select ${group ? `${group.sql} as ${group.name}, ` : ''}${value} as ${measure.name}`,
    'from pedidos o',
    joins,
    conditions.length > 0 && `where ${conditions.join('\n  and ')}`,
    group && 'group by 1',
    group && (group.inTime ? 'order by 1' : 'order by 2 desc'),
    most && group && `limit ${Number(most)}`,
  ]
    .filter(Boolean)
    .join('\n');
}
