import { toNumber } from '@/shared/toNumber';
import type { OwnRow } from '../../rules/ownRow';

export type DiscountTier = OwnRow<'faixas_desconto'>;
export type DiscountPolicy = OwnRow<'politicas_desconto'> & { faixas_desconto?: DiscountTier[] | null };

export type PolicyQuestion = {
  produtoId: string | null;
  grupoId: string | null;
  clienteId: string | null;
  quantidade: number;
};

export type PoliticaDescontoResult = {
  percentualDesconto: number;
  politicaAplicada: DiscountPolicy | null;
  faixaAtingida: DiscountTier | null;
  proximaFaixa: DiscountTier | null;
  qtdParaProxima: number | null;
};

export const NO_POLICY: PoliticaDescontoResult = {
  percentualDesconto: 0,
  politicaAplicada: null,
  faixaAtingida: null,
  proximaFaixa: null,
  qtdParaProxima: null,
};

/**
 * The volume discount of one order line. The policy is chosen before any tier is looked at: one aimed at the
 * customer goes before one aimed at the product, that before one aimed at the group, then by priority. A chosen
 * policy whose tiers are not reached still hides the others.
 */
export function calcPoliticaDesconto(
  policies: readonly DiscountPolicy[],
  question: PolicyQuestion,
): PoliticaDescontoResult {
  const policy = policies.filter((candidate) => isAimedAt(candidate, question)).sort(byPrecedence)[0];
  if (!policy) return NO_POLICY;

  const { reached, next } = tierOf(policy.faixas_desconto ?? [], question.quantidade);
  return {
    percentualDesconto: toNumber(reached?.percentual_desconto),
    politicaAplicada: policy,
    faixaAtingida: reached,
    proximaFaixa: next,
    qtdParaProxima: next ? toNumber(next.quantidade_minima) - question.quantidade : null,
  };
}

function isAimedAt(policy: DiscountPolicy, { produtoId, grupoId, clienteId }: PolicyQuestion): boolean {
  return (
    (!!policy.cliente_id && policy.cliente_id === clienteId) ||
    (!!policy.produto_id && policy.produto_id === produtoId) ||
    (!!policy.grupo_id && policy.grupo_id === grupoId)
  );
}

const targetRank = (policy: DiscountPolicy) => (policy.cliente_id ? 0 : policy.produto_id ? 1 : 2);

const byPrecedence = (a: DiscountPolicy, b: DiscountPolicy) =>
  targetRank(a) - targetRank(b) || (b.prioridade ?? 0) - (a.prioridade ?? 0);

export const tiersInOrder = (tiers: readonly DiscountTier[]) =>
  [...tiers].sort((a, b) => toNumber(a.quantidade_minima) - toNumber(b.quantidade_minima));

function tierOf(unsorted: readonly DiscountTier[], quantity: number) {
  const tiers = tiersInOrder(unsorted);
  for (const [index, tier] of tiers.entries()) {
    if (quantity < toNumber(tier.quantidade_minima)) return { reached: null, next: tier };
    if (quantity <= (toNumber(tier.quantidade_maxima) || Number.POSITIVE_INFINITY)) {
      return { reached: tier, next: tiers[index + 1] ?? null };
    }
  }
  // Above every bound the last tier goes on: buying more never costs the discount.
  return { reached: tiers.at(-1) ?? null, next: null };
}

export type PolicyStatus = { label: string; tone: 'neutral' | 'info' | 'success' };

export function policyStatus(
  policy: Pick<DiscountPolicy, 'ativo' | 'data_inicio' | 'data_fim'>,
  today: string,
): PolicyStatus {
  if (policy.data_fim && policy.data_fim < today) return { label: 'Expirada', tone: 'neutral' };
  if (policy.data_inicio && policy.data_inicio > today) return { label: 'Futura', tone: 'info' };
  return policy.ativo ? { label: 'Ativa', tone: 'success' } : { label: 'Inativa', tone: 'neutral' };
}
