/*
 * Forms the items of a price table, reprices them when a cost changes, and derives the figures
 * shown for them. An item carries rounded prices for display and, in componentes_json, the exact
 * basis they came from: selling cost, taxes, margins and cost. Repricing and hand edits read that
 * basis and not the current policy, so an item keeps the terms it was created under. The functions
 * return new objects and leave their input as it was.
 */
import { formatPercentPoint } from '@/shared/numbers';
import {
  exactContributionMargin,
  exactSellingCostPct,
  exactTargetPrices,
  exactTaxPct,
  roundTo,
  type TaxRates,
} from './priceFormation';
import type { Policy } from './simulation';
import { costParts, type UnitCost } from './unitCost';

/** From what an item's prices were formed, kept with it. */
export type PriceItemComponents = {
  cmu?: number | null;
  clu?: number | null;
  csu?: number | null;
  custo_perda?: number | null;
  custo_estoque?: number | null;
  custo_prazo?: number | null;
  ctu?: number | null;
  /**
   * This and the percentages below may be absent; repricing and hand edits then count them as 0.
   */
  dv_pct?: number;
  imp_pct?: number;
  mc_min_pct?: number;
  mc_alvo_pct?: number;
  preco_min?: number;
  preco_alvo?: number;
  preco_max?: null;
};

/**
 * Rounding happens only here, at the end, so that the exact prices can still go into the
 * components.
 */
const roundedPrices = ({ precoMin, precoAlvo }: { precoMin: number; precoAlvo: number }) => ({
  preco_min: roundTo(precoMin, 2),
  preco_alvo: roundTo(precoAlvo, 2),
});

/** One product of a new table. */
export function newTableItem(
  cost: UnitCost,
  { policy, rule, feePct }: { policy: Policy; rule: TaxRates; feePct: number },
) {
  const ctu = cost.ctu ?? 0;
  const dvPct = exactSellingCostPct(policy, feePct);
  const impPct = exactTaxPct(rule);
  const { mc_min_pct, mc_alvo_pct } = policy;
  const exact = exactTargetPrices({ ctu, dvPct, impPct, mcMinPct: mc_min_pct, mcAlvoPct: mc_alvo_pct });
  // A snapshot of the cost parts and terms, which later calculations use instead of looking up
  // policy or tax rule again.
  const componentes_json: PriceItemComponents = {
    ...Object.fromEntries(costParts.map((part) => [part, cost[part]])),
    ctu,
    dv_pct: dvPct,
    imp_pct: impPct,
    mc_min_pct,
    mc_alvo_pct,
    preco_min: exact.precoMin,
    preco_alvo: exact.precoAlvo,
    preco_max: null,
  };
  return {
    produto_id: cost.produto_id,
    ...roundedPrices(exact),
    mc_min_pct,
    mc_alvo_pct,
    ctu_snapshot: ctu,
    componentes_json,
  };
}

/** The same item at today's cost, under the conditions it was made with. A price typed by hand is replaced. */
export function repricedItem(
  item: { id: string; componentes_json: PriceItemComponents | null },
  cost: UnitCost,
) {
  // An item without components is repriced with every percentage at 0.
  const basis = item.componentes_json ?? {};
  const exact = exactTargetPrices({
    ctu: cost.ctu,
    dvPct: basis.dv_pct ?? 0,
    impPct: basis.imp_pct ?? 0,
    mcMinPct: basis.mc_min_pct ?? 0,
    mcAlvoPct: basis.mc_alvo_pct ?? 0,
  });
  // The margins come from the basis as well, so a margin left by a typed price goes back to the
  // agreed one together with the price. Spreading basis first keeps its terms, while the new cost
  // and prices overwrite the old.
  return {
    id: item.id,
    ctu_snapshot: cost.ctu,
    ...roundedPrices(exact),
    mc_min_pct: basis.mc_min_pct ?? 0,
    mc_alvo_pct: basis.mc_alvo_pct ?? 0,
    componentes_json: {
      ...basis,
      cmu: cost.cmu,
      clu: cost.clu,
      csu: cost.csu,
      ctu: cost.ctu,
      preco_min: exact.precoMin,
      preco_alvo: exact.precoAlvo,
    },
  };
}

export type EditedPrice = 'preco_min' | 'preco_alvo';

/** A price typed by hand, with the margin that it leaves. */
export function editedPrice(
  item: { ctu_snapshot: number | null; componentes_json: PriceItemComponents | null },
  field: EditedPrice,
  price: number,
) {
  const { dv_pct = 0, imp_pct = 0 } = item.componentes_json ?? {};
  const { mcPct } = exactContributionMargin(price, item.ctu_snapshot ?? 0, dv_pct, imp_pct);
  // Only the edited price and its margin are returned, so merging the result leaves the other pair
  // alone. The components are not touched, which is why a later repricing can return to the
  // original terms.
  return field === 'preco_min'
    ? { preco_min: price, mc_min_pct: mcPct }
    : { preco_alvo: price, mc_alvo_pct: mcPct };
}

/** What whoever approves a table sees first. */
export function summaryOf(items: readonly { preco_alvo: number | null; mc_alvo_pct: number | null }[]) {
  // The infinities make the first item set both extremes. The means divide by the number of items,
  // so the summary needs at least one.
  let [price, margin, lowest, highest] = [0, 0, Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY];
  for (const item of items) {
    const target = item.preco_alvo ?? 0;
    price += target;
    margin += item.mc_alvo_pct ?? 0;
    lowest = Math.min(lowest, target);
    highest = Math.max(highest, target);
  }
  const count = items.length;
  return { count, meanPrice: price / count, meanMargin: margin / count, lowest, highest };
}

/** "4.5%": margins are written as the policies' limits are told. */
export const marginText = (margin: number | null | undefined) => formatPercentPoint(margin ?? 0);

/**
 * A missing margin is neutral, not zero: null gives neutral, -1 danger, 0 to just under 10
 * warning, and 10 or more success. The 10 is fixed here and does not follow a policy's own limits.
 */
export function marginTone(margin: number | null | undefined) {
  if (margin === null || margin === undefined) return 'neutral';
  if (margin < 0) return 'danger';
  return margin < 10 ? 'warning' : 'success';
}
