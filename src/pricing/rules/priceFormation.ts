import { formatPercentPoint } from '@/shared/numbers';
/** Percentages are numbers from 0 to 100, amounts are in BRL. */

export type PolicyCosts = { comissao_pct: number; rebate_pct: number; verba_pct: number };
export type TaxRates = { icms_pct: number; pis_pct: number; cofins_pct: number; ipi_pct: number | null };

/** Halves go up, also below zero: −0.125 becomes −0.12. Amounts on documents round away from zero instead. */
export function roundTo(value: number, places: number): number {
  const factor = 10 ** places;
  return Math.round(value * factor) / factor || 0;
}

/** The share of a price that selling it costs, as a new table keeps it. */
export const exactSellingCostPct = (policy: PolicyCosts, collectionFeePct: number) =>
  policy.comissao_pct + policy.rebate_pct + policy.verba_pct + collectionFeePct;

export const sumSellingCostPct = (policy: PolicyCosts, collectionFeePct: number) =>
  roundTo(exactSellingCostPct(policy, collectionFeePct), 2);

/** The share of a price that goes into taxes, as a new table keeps it. */
export const exactTaxPct = (rule: TaxRates) =>
  rule.icms_pct + rule.pis_pct + rule.cofins_pct + (rule.ipi_pct ?? 0);

export const sumTaxPct = (rule: TaxRates) =>
  roundTo(exactTaxPct({ ...rule, ipi_pct: Math.max(0, rule.ipi_pct ?? 0) }), 2);

type PriceBasis = { ctu: number; dvPct: number; impPct: number; mcMinPct: number; mcAlvoPct: number };

/** The price that leaves the wanted margin; 0 where costs and margin would take all of it. */
function priceFor(ctu: number, takenPct: number): number {
  const left = 1 - takenPct / 100;
  return left > 0 ? ctu / left : 0;
}

export const exactTargetPrices = ({ ctu, dvPct, impPct, mcMinPct, mcAlvoPct }: PriceBasis) => ({
  precoMin: priceFor(ctu, dvPct + impPct + mcMinPct),
  precoAlvo: priceFor(ctu, dvPct + impPct + mcAlvoPct),
});

export function computeTargetPrices(basis: PriceBasis) {
  const { precoMin, precoAlvo } = exactTargetPrices(basis);
  return { precoMin: roundTo(precoMin, 2), precoAlvo: roundTo(precoAlvo, 2) };
}

/** What a price leaves after its costs; `price` is the one really charged. */
export function exactContributionMargin(price: number, ctu: number, dvPct: number, impPct: number) {
  const mcValor = price * (1 - (dvPct + impPct) / 100) - ctu;
  return { mcValor, mcPct: price > 0 ? (mcValor / price) * 100 : 0 };
}

export function computeContributionMargin(price: number, ctu: number, dvPct: number, impPct: number) {
  const { mcValor, mcPct } = exactContributionMargin(price, ctu, dvPct, impPct);
  return { mcValor: roundTo(mcValor, 2), mcPct: roundTo(mcPct, 2) };
}

export type WaterfallStep = {
  label: string;
  valor: number;
  tipo: 'entrada' | 'saida' | 'subtotal';
  percentual?: number;
};

/** The way from the list price to what stays in the pocket. Each line is rounded on its own. */
export function buildPriceWaterfall(
  listPrice: number,
  descontoPct: number,
  rebatePct: number,
  verbaPct: number,
  comissaoPct: number,
  taxaCobrancaPct: number,
  impostosPct: number,
  ctu: number,
): WaterfallStep[] {
  const discount = (listPrice * descontoPct) / 100;
  const invoice = listPrice - discount;
  const rebate = (invoice * rebatePct) / 100;
  const verba = (invoice * verbaPct) / 100;
  const net = invoice - rebate - verba;
  const commission = (net * comissaoPct) / 100;
  const fee = (net * taxaCobrancaPct) / 100;
  const taxes = (net * impostosPct) / 100;
  const pocket = net - commission - fee - taxes - ctu;
  const out = (label: string, amount: number, percentual?: number): WaterfallStep => ({
    label,
    valor: roundTo(-amount, 2),
    tipo: 'saida',
    ...(percentual !== undefined && { percentual }),
  });
  const subtotal = (label: string, amount: number): WaterfallStep => ({
    label,
    valor: roundTo(amount, 2),
    tipo: 'subtotal',
  });
  return [
    { label: 'Preço Tabela (List Price)', valor: roundTo(listPrice, 2), tipo: 'entrada' },
    out('Desconto', discount, descontoPct),
    subtotal('Invoice Price', invoice),
    out('Rebate', rebate, rebatePct),
    out('Verba', verba, verbaPct),
    subtotal('Net Price', net),
    out('Comissão', commission, comissaoPct),
    out('Taxa Cobrança', fee, taxaCobrancaPct),
    out('Impostos', taxes, impostosPct),
    out('Custo (CTU)', ctu),
    { ...subtotal('Pocket Margin', pocket), percentual: net > 0 ? roundTo((pocket / net) * 100, 1) : 0 },
  ];
}

export type GovernanceResult = {
  status: 'BLOQUEADO' | 'REQUER_APROVACAO' | 'LIBERADO';
  motivo: string | null;
};

/** What blocks a price is told before what only needs a manager, and the margin before the discount. */
export function evaluateMarginGovernance(
  marginPct: number,
  minPct: number,
  targetPct: number,
  discountPct: number,
  limitWithoutApprovalPct: number,
  limitWithApprovalPct: number,
): GovernanceResult {
  const margin = `Margem de contribuição (${formatPercentPoint(marginPct)})`;
  const discount = `Desconto (${formatPercentPoint(discountPct)})`;
  if (marginPct < minPct)
    return { status: 'BLOQUEADO', motivo: `${margin} abaixo do mínimo permitido (${minPct}%)` };
  if (discountPct > limitWithApprovalPct)
    return {
      status: 'BLOQUEADO',
      motivo: `${discount} acima do máximo permitido (${limitWithApprovalPct}%)`,
    };
  if (marginPct < targetPct)
    return { status: 'REQUER_APROVACAO', motivo: `${margin} abaixo do alvo (${targetPct}%)` };
  if (discountPct > limitWithoutApprovalPct)
    return {
      status: 'REQUER_APROVACAO',
      motivo: `${discount} acima do limite sem aprovação (${limitWithoutApprovalPct}%)`,
    };
  return { status: 'LIBERADO', motivo: null };
}
