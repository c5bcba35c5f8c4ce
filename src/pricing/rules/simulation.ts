/*
 * Picks the tax rule that applies to a sale and works out the full result of one offered price.
 * Settings and customer lead to a rule; that rule, the policy, the unit cost and the collection
 * fee then go into simulatePrice, which leaves the arithmetic to priceFormation and gathers the
 * answers in one object. Nothing is stored between calls, and percentages are in points, so 20
 * means 20 percent.
 */
import { brazilianToday, isAtivoNaData } from '@/shared/validity';
import {
  buildPriceWaterfall,
  computeContributionMargin,
  computeTargetPrices,
  evaluateMarginGovernance,
  type PolicyCosts,
  sumSellingCostPct,
  sumTaxPct,
  type TaxRates,
} from './priceFormation';

export type Policy = PolicyCosts & {
  mc_min_pct: number;
  mc_alvo_pct: number;
  desconto_max_sem_aprovacao_pct: number;
  desconto_max_com_aprovacao_pct: number;
};

type Settings = { taxa_cobranca_pct: number | null; uf_origem_padrao: string | null } | null;

export const collectionFeeOf = (settings: Settings | undefined) => settings?.taxa_cobranca_pct ?? 0;

type FiscalWay = {
  uf_origem: string;
  uf_destino: string;
  vigencia_inicio?: string | null;
  vigencia_fim?: string | null;
};

/** Of the rules in force, the one for the way from the company to the customer, who stands in its own state while nobody is named; the first where none fits. */
export function fiscalRuleFor<Rule extends FiscalWay>(
  all: readonly Rule[],
  settings: Settings,
  customer: { uf: string | null } | null,
  today = brazilianToday(),
): Rule | undefined {
  // Validity is checked before the way, so the fallback below is the first rule in force, not
  // simply the first in the list.
  const rules = all.filter(({ vigencia_inicio, vigencia_fim }) =>
    isAtivoNaData({ data_inicio: vigencia_inicio, data_fim: vigencia_fim }, today),
  );
  const home = settings?.uf_origem_padrao;
  // A named customer whose state is null matches no destination and gets the fallback, not the
  // home state.
  const destination = customer ? customer.uf : home;
  const fitting =
    home && rules.find(({ uf_origem, uf_destino }) => uf_origem === home && uf_destino === destination);
  // With no rule in force this is undefined, which callers have to handle.
  return fitting || rules[0];
}

type Offer = { price: number; discountPct: number; extraRebatePct: number };

/** Everything that follows from one price. The extra rebate is a line of the waterfall, the policy's own a cost. */
export function simulatePrice(
  { price, discountPct, extraRebatePct }: Offer,
  { ctu, policy, rule, feePct }: { ctu: number; policy: Policy; rule: TaxRates; feePct: number },
) {
  const dvPct = sumSellingCostPct(policy, feePct);
  const impPct = sumTaxPct(rule);
  const precoLiquido = price * (1 - discountPct / 100);
  const margin = computeContributionMargin(precoLiquido, ctu, dvPct, impPct);
  // Takes the list price and the discount separately, because the waterfall shows the discount as
  // a step of its own. It gets the extra rebate in place of the policy's rebate_pct, so its last
  // step, pocketMargin, can differ from mcValor.
  const waterfall = buildPriceWaterfall(
    price,
    discountPct,
    extraRebatePct,
    policy.verba_pct,
    policy.comissao_pct,
    feePct,
    impPct,
    ctu,
  );
  const { mc_min_pct: mcMinPct, mc_alvo_pct: mcAlvoPct } = policy;
  return {
    ctu,
    dvPct,
    impPct,
    precoLiquido,
    ...margin,
    waterfall,
    pocketMargin: waterfall.at(-1)!.valor,
    governanca: evaluateMarginGovernance(
      margin.mcPct,
      mcMinPct,
      mcAlvoPct,
      discountPct,
      policy.desconto_max_sem_aprovacao_pct,
      policy.desconto_max_com_aprovacao_pct,
    ),
    ...computeTargetPrices({ ctu, dvPct, impPct, mcMinPct, mcAlvoPct }),
    mcMinPct,
    mcAlvoPct,
  };
}

export type Simulation = ReturnType<typeof simulatePrice>;
