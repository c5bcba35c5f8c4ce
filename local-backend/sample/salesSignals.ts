/*
 * Compares what each customer bought in the last 30 days with his monthly average over the 90 days
 * before, and picks up to two customers for each kind of signal. A customer picked for one kind is
 * out of reach for the next, so the order of the kinds decides who goes where.
 */
import type { Calendar } from './calendar';
import type { Customers } from './customers';
import type { Orders } from './orders';
import { cents } from './random';

/** How each kind of signal is put into words, and what became of the second one. */
export const signalKinds = {
  risco_churn: { verb: 'Reativar', prioridade: 'critico', outcome: 'aceita' },
  queda_volume: { verb: 'Recuperar volume de', prioridade: 'alto', outcome: 'dispensada' },
  crescimento_anormal: { verb: 'Negociar volume com', prioridade: 'baixo', outcome: 'convertida' },
} as const;

/** Those who stayed away longest, and whose purchases fell and rose most: two of each, with what their orders say. */
export function tellingCustomers(portfolio: Customers['customers'], orders: Orders, calendar: Calendar) {
  const [monthAgo, before] = [calendar.at(-30, 0), calendar.at(-120, 0)];
  const known = portfolio.flatMap((customer) => {
    const bought = orders.filter(
      ({ cliente_id, status }) => cliente_id === customer.id && status !== 'draft' && status !== 'cancelled',
    );
    // Takes in the beginning and leaves out the end, so an order on the border of two periods
    // counts once. Dates are compared as text, which follows time only while they are written in
    // the same form.
    const sum = (since: string, until: string) =>
      bought.reduce(
        (total, { data_pedido, valor_total }) =>
          data_pedido >= since && data_pedido < until ? total + valor_total : total,
        0,
      );
    const last = bought
      .map(({ data_pedido }) => data_pedido)
      .sort()
      .at(-1);
    // The earlier period spans 90 days, hence the division by three: 3000 bought then and 700
    // lately give usual 1000, latest 700 and a change of -30.
    const [latest, usual] = [
      cents(sum(monthAgo, calendar.now.toISOString())),
      cents(sum(before, monthAgo) / 3),
    ];
    // Without purchases in the earlier period there is nothing to compare with, and the division
    // below would have no finite result.
    if (!last || usual === 0) return [];
    const days = Math.floor((calendar.now.getTime() - Date.parse(last)) / 86_400_000);
    return { customer, days, latest, usual, change: Math.round((latest / usual - 1) * 100) };
  });
  const taken = new Set<string>();
  const two = (
    tipo_evento: keyof typeof signalKinds,
    rank: (one: (typeof known)[number]) => number,
    describe: (one: (typeof known)[number]) => string,
  ) => {
    // filter makes a new array, so the sort leaves the order of known alone.
    const most = known
      .filter(({ customer }) => !taken.has(customer.id))
      .sort((one, other) => rank(other) - rank(one))
      .slice(0, 2);
    for (const { customer } of most) taken.add(customer.id);
    return most.map((one) => ({ ...one, tipo_evento, descricao: describe(one) }));
  };
  // Whoever bought nothing lately ranks last for a fall in volume: he has stopped buying, which
  // the first kind describes.
  return [
    ...two(
      'risco_churn',
      ({ days }) => days,
      ({ days }) => `Não compra há ${days} dias.`,
    ),
    ...two(
      'queda_volume',
      ({ change, latest }) => (latest > 0 ? -change : Number.NEGATIVE_INFINITY),
      ({ change }) => `Comprou ${-change}% menos que na média de três meses.`,
    ),
    ...two(
      'crescimento_anormal',
      ({ change }) => change,
      ({ change }) => `Comprou ${change}% mais que na média de três meses: ofereça preço por quantidade.`,
    ),
  ];
}
