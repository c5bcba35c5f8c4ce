/*
 * Works out the dashboard's figures from data already loaded: shopSummary from the orders,
 * bestMargins from the goods on sale. Both are pure calculations that leave the arrays they are
 * given unchanged.
 */
import { groupBy } from '@/shared/groupBy';

type Line = { nome_produto: string; quantidade: number; subtotal: number };
type Order = {
  total: number;
  status: string | null;
  cliente_nome: string;
  cliente_telefone: string;
  vitrine_itens_pedido: readonly Line[];
};

const sumOf = <Item>(items: readonly Item[], amountOf: (item: Item) => number) =>
  items.reduce((sum, item) => sum + amountOf(item), 0);

/** The shop's orders in a few figures; they come newest first. What was called off counts nowhere. */
export function shopSummary(orders: readonly Order[]) {
  // An order whose status is null still counts; only 'cancelado' is dropped.
  const counted = orders.filter(({ status }) => status !== 'cancelado');
  // The phone number identifies a customer, so orders under two names with one number are one
  // customer. The name shown is that of the first order in the group, the newest one as long as
  // the orders arrive newest first.
  const customers = [...groupBy(counted, ({ cliente_telefone }) => cliente_telefone)].map(
    ([telefone, theirs]) => ({
      telefone,
      nome: theirs[0]!.cliente_nome,
      count: theirs.length,
      total: sumOf(theirs, ({ total }) => total),
    }),
  );
  // Items are grouped by product name, so two products of the same name share one row.
  const sold = groupBy(
    counted.flatMap((order) => order.vitrine_itens_pedido),
    ({ nome_produto }) => nome_produto,
  );
  // Called-off orders are already gone, so one valid and one cancelled order do not make a
  // returning customer. One returning among four customers gives a rate of 25.
  const returning = customers.filter(({ count }) => count >= 2).length;
  const revenue = sumOf(counted, ({ total }) => total);
  return {
    totalPedidos: counted.length,
    faturamento: revenue,
    ticketMedio: counted.length > 0 ? revenue / counted.length : 0,
    clientesUnicos: customers.length,
    clientesRecorrentes: returning,
    taxaRecorrencia: customers.length > 0 ? (returning / customers.length) * 100 : 0,
    topClientes: customers.sort((one, other) => other.total - one.total).slice(0, 5),
    maisVendidos: [...sold]
      .map(([nome, lines]) => ({
        nome,
        qtd: sumOf(lines, ({ quantidade }) => quantidade),
        receita: sumOf(lines, ({ subtotal }) => subtotal),
      }))
      .sort((one, other) => other.receita - one.receita)
      .slice(0, 10),
  };
}

/**
 * A price of 50 with a cost of 30 gives a margin of 40, since 20 is 40% of 50. A cost of 60 gives
 * -20 and stays in the list; a missing or zero price or cost leaves the product out.
 */
type Priced = { id: string; nome: string; venda: number | null; custo: number | null };

/** The best ten of what is on sale with a price and a cost, by their share of the price. */
export const bestMargins = (goods: readonly Priced[]) =>
  goods
    .flatMap(({ id, nome, venda, custo }) =>
      venda && custo && venda > 0 && custo > 0
        ? [{ id, nome, venda, custo, margem: ((venda - custo) / venda) * 100 }]
        : [],
    )
    .sort((one, other) => other.margem - one.margem)
    .slice(0, 10);
