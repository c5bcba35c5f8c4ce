/**
 * Turns rows of deals into the dashboard's figures and picks the goal of a month, without reading
 * or storing anything.
 */
type DealFigures = { value: number | null; probability: number | null; status: string };

/**
 * A deal without a value adds nothing; without shareOf it is a plain sum.
 */
const sumOf = (deals: readonly DealFigures[], shareOf: (deal: DealFigures) => number = () => 1) =>
  deals.reduce((sum, deal) => sum + (deal.value ?? 0) * shareOf(deal), 0);

/** A chance that nobody entered counts as an even one. */
const USUAL_PROBABILITY = 50;
/**
 * Inclusive: 70 counts, 69 does not.
 */
const SAFE_PROBABILITY = 70;

/**
 * The rate divides by all deals, open ones included: 1 won of 4 gives '25.0'. A won deal without a
 * value still counts in the average ticket and lowers it.
 */
export function dealFigures(deals: readonly DealFigures[]) {
  const open = deals.filter(({ status }) => status === 'open');
  const won = deals.filter(({ status }) => status === 'won');
  const wonValue = sumOf(won);
  return {
    totalPipeline: sumOf(open),
    openCount: open.length,
    wonValue,
    wonCount: won.length,
    conversionRate: deals.length === 0 ? '0' : ((won.length / deals.length) * 100).toFixed(1),
    avgTicket: won.length === 0 ? 0 : wonValue / won.length,
    weightedValue: sumOf(open, ({ probability }) => (probability || USUAL_PROBABILITY) / 100),
    worstCase: sumOf(open.filter(({ probability }) => (probability ?? 0) >= SAFE_PROBABILITY)),
  };
}

/**
 * The month is compared with the first seven characters of period_start, which must therefore
 * begin like "2025-03".
 */
type Target = { period_type: string; period_start: string; target_value: number; achieved_value: number };

/** The newest goal that was set for a month, with what was won in it. */
export const monthlyGoal = (targets: readonly Target[], month: string) =>
  targets.find(
    ({ period_type, period_start }) => period_type === 'monthly' && period_start.slice(0, 7) === month,
  ) ?? null;
