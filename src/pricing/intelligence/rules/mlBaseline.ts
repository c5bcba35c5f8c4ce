const DAY_MS = 86_400_000;
/** Who has bought lately, but not for this long, counts as at risk. */
const AWAY_DAYS = 60;
const LOOKED_BACK_DAYS = 90;
const RECOVERY_DAYS = 30;

/** The oldest order that the baseline needs. */
export const BASELINE_DAYS = LOOKED_BACK_DAYS + RECOVERY_DAYS;

export const daysBefore = (days: number, now: Date) => new Date(now.getTime() - days * DAY_MS).toISOString();

type SuggestedLine = { aceitou_sugestao: boolean | null; created_at: string };

/** Lines whose answer was not recorded count as suggested, but not as accepted. */
export function acceptanceWithin(lines: readonly SuggestedLine[], days: number, now: Date) {
  const since = now.getTime() - days * DAY_MS;
  const recent = lines.filter(({ created_at }) => Date.parse(created_at) >= since);
  const accepted = recent.filter(({ aceitou_sugestao }) => aceitou_sugestao === true).length;
  return { total: recent.length, rate: recent.length > 0 ? accepted / recent.length : 0 };
}

type Order = { cliente_id: string | null; data_pedido: string };

/** The customers whose last order before `moment` lies too far back; those long gone are not looked at. */
function flaggedAt(moment: number, orders: readonly Order[]): Set<string> {
  const last = new Map<string, number>();
  for (const { cliente_id, data_pedido } of orders) {
    const at = Date.parse(data_pedido);
    if (!cliente_id || at > moment || at < moment - LOOKED_BACK_DAYS * DAY_MS) continue;
    last.set(cliente_id, Math.max(at, last.get(cliente_id) ?? 0));
  }
  return new Set([...last].filter(([, at]) => moment - at > AWAY_DAYS * DAY_MS).map(([id]) => id));
}

/**
 * How many the rule warns of today, and how often it was wrong: of those it would have warned of a month ago, who has
 * bought again since.
 */
export function churnRule(orders: readonly Order[], now: Date) {
  const monthAgo = now.getTime() - RECOVERY_DAYS * DAY_MS;
  const flaggedThen = flaggedAt(monthAgo, orders);
  const backAgain = new Set(
    orders
      .filter(
        ({ cliente_id, data_pedido }) =>
          flaggedThen.has(cliente_id ?? '') && Date.parse(data_pedido) > monthAgo,
      )
      .map(({ cliente_id }) => cliente_id),
  );
  return {
    flagged: flaggedAt(now.getTime(), orders).size,
    recovered: backAgain.size,
    falsePositive: flaggedThen.size > 0 ? backAgain.size / flaggedThen.size : 0,
  };
}

/** 0.6 is written "60.0%". */
export const formatRatioPercent = (ratio: number) => `${(ratio * 100).toFixed(1)}%`;
