/** What a shop bought of one product in one order, in single units. */
export type Purchase = { produto_id: string; order: number; daysAgo: number; units: number };
export type ShelfReading = { units: number; daysAgo: number };

export type ReplenishmentRules = {
  /** The last orders, or the orders of the last days, tell what a shop consumes. */
  modo_historico: string;
  num_pedidos_historico: number;
  dias_historico: number;
  peso_recencia: boolean;
  percentual_estoque_seguranca: number;
  lead_time_padrao: number;
  /** Days between two visits. */
  visitInterval: number;
  daysUntilForgotten: number;
};

export type Need = {
  kind: 'recorrente' | 'reativacao' | 'ruptura';
  risk: 'critico' | 'medio' | 'baixo' | null;
  units: number;
  perDay: number;
  coveredDays: number;
  daysLeft: number;
  reason: string;
};

/** A count says little about a shelf that was filled and emptied since. */
const OLDEST_READING_DAYS = 30;
const LONGEST_COVER_DAYS = 60;
const SHORTEST_SPAN_DAYS = 7;

const days = (count: number) => (count === 1 ? '1 dia' : `${count} dias`);

/** The orders from which the consumption is read; `order` 1 is the newest. */
function countedPurchases(purchases: readonly Purchase[], rules: ReplenishmentRules) {
  return purchases.filter(({ order, daysAgo }) =>
    rules.modo_historico === 'dias' ? daysAgo <= rules.dias_historico : order <= rules.num_pedidos_historico,
  );
}

/** What a shop needs of each product that it buys, until it can be served again; what is not due is left out. */
export function replenishment(
  purchases: readonly Purchase[],
  readings: ReadonlyMap<string, ShelfReading>,
  rules: ReplenishmentRules,
): Map<string, Need> {
  const counted = countedPurchases(purchases, rules);
  const span = Math.max(SHORTEST_SPAN_DAYS, ...counted.map(({ daysAgo }) => daysAgo));
  const needs = new Map<string, Need>();
  for (const id of new Set(purchases.map(({ produto_id }) => produto_id))) {
    const all = purchases.filter(({ produto_id }) => produto_id === id);
    const recent = counted.filter(({ produto_id }) => produto_id === id);
    const need =
      recent.length > 0
        ? needOf(recent, span, readings.get(id), rules)
        : forgotten(all, rules.daysUntilForgotten);
    if (need) needs.set(id, need);
  }
  return needs;
}

function needOf(
  recent: readonly Purchase[],
  span: number,
  reading: ShelfReading | undefined,
  rules: ReplenishmentRules,
): Need | null {
  const weightOf = ({ daysAgo }: Purchase) => (rules.peso_recencia ? 2 - daysAgo / span : 1);
  const times = new Set(recent.map(({ order }) => order)).size;
  const weights = recent.reduce((sum, each) => sum + weightOf(each), 0);
  const usual =
    (recent.reduce((sum, each) => sum + each.units * weightOf(each), 0) / weights) * (recent.length / times);
  const interval = span / times;
  const perDay = usual / interval;
  const sinceLast = Math.min(...recent.map(({ daysAgo }) => daysAgo));
  const coveredDays = Math.min(
    LONGEST_COVER_DAYS,
    Math.max(interval, rules.visitInterval) + rules.lead_time_padrao,
  );
  const wanted = perDay * coveredDays * (1 + rules.percentual_estoque_seguranca / 100);
  const about = { perDay, coveredDays };

  if (reading && reading.daysAgo <= OLDEST_READING_DAYS) {
    const delivered = recent
      .filter(({ daysAgo }) => daysAgo < reading.daysAgo)
      .reduce((sum, { units }) => sum + units, 0);
    const onShelf = Math.max(0, reading.units + delivered - perDay * reading.daysAgo);
    const daysLeft = onShelf / perDay;
    const untilDelivery = rules.visitInterval + rules.lead_time_padrao;
    const share = daysLeft / untilDelivery;
    if (share >= 1 || wanted - onShelf < 1) return null;
    return {
      ...about,
      kind: share < 0.3 ? 'ruptura' : 'recorrente',
      risk: share < 0.3 ? 'critico' : share < 0.6 ? 'medio' : 'baixo',
      units: wanted - onShelf,
      daysLeft,
      reason:
        daysLeft < 1
          ? 'Deve estar em falta na prateleira'
          : `A prateleira dura cerca de ${days(Math.round(daysLeft))}`,
    };
  }

  const daysLeft = Math.max(0, interval - sinceLast);
  // There will be another visit before it runs out.
  if (daysLeft > rules.visitInterval) return null;
  const isForgotten = sinceLast > Math.max(rules.daysUntilForgotten, times > 1 ? 1.5 * interval : 0);
  return {
    ...about,
    kind: isForgotten ? 'reativacao' : 'recorrente',
    risk: null,
    units: wanted,
    daysLeft,
    reason: isForgotten
      ? `Não compra há ${days(sinceLast)}`
      : times > 1
        ? `Compra a cada ${days(Math.round(interval))}, a última há ${days(sinceLast)}`
        : `Última compra há ${days(sinceLast)}`,
  };
}

/** Bought more than once, but not in the orders that count any more. */
function forgotten(all: readonly Purchase[], daysUntilForgotten: number): Need | null {
  const times = new Set(all.map(({ order }) => order)).size;
  const sinceLast = Math.min(...all.map(({ daysAgo }) => daysAgo));
  if (times < 2 || sinceLast <= daysUntilForgotten) return null;
  return {
    kind: 'reativacao',
    risk: null,
    units: all.reduce((sum, { units }) => sum + units, 0) / times,
    perDay: 0,
    coveredDays: 0,
    daysLeft: 0,
    reason: `Comprou ${times} vezes, a última há ${days(sinceLast)}`,
  };
}

/** Whole boxes, unless less than half a box is needed: nobody takes thirty to sell five. */
export const inPackages = (units: number, box: number) =>
  box > 1 && units >= box / 2 ? Math.round(units / box) * box : Math.max(1, Math.ceil(units - 1e-9));
