import { formatMoney } from '../../../src/shared/money';

/** One customer as `private.lead_facts` tells him. */
export type LeadFacts = {
  id: string;
  codigo: string;
  nome: string;
  cidade: string | null;
  uf: string | null;
  vendedores: string[];
  ultima_compra: string | Date | null;
  /** Since the last purchase; null without one. */
  dias: number | null;
  /** Within a year. */
  pedidos: number;
  /** Days between two orders, where there are enough of them. */
  ritmo: number | null;
  ticket: number;
  /** 0 for the smallest ticket of the company, 1 for the largest. */
  ticket_rank: number;
  /** Sales of the last 60 days, and of the 60 before. */
  recente: number;
  anterior: number;
  status_credito: string;
  disponivel: number;
  limite: number;
  atraso_dias: number;
};

export type Weights = {
  peso_recencia: number;
  peso_frequencia: number;
  peso_ticket: number;
  peso_credito: number;
};
export const usualWeights: Weights = {
  peso_recencia: 30,
  peso_frequencia: 20,
  peso_ticket: 20,
  peso_credito: 30,
};

const creditShare: Record<string, number> = { OK: 1, ALERTA: 0.5 };

/** An order each month is as frequent as it gets. */
const FULL_FREQUENCY = 12;

/** The points of each part; their sum is the score, so that nobody finds a point that no part explains. */
export function scoreOf(facts: LeadFacts, weights: Weights) {
  const points = (weight: number, share: number) => Math.round(weight * Math.min(1, Math.max(0, share)));
  const parts = {
    recencia: points(weights.peso_recencia, facts.dias === null ? 0 : 1 - facts.dias / 365),
    frequencia: points(weights.peso_frequencia, facts.pedidos / FULL_FREQUENCY),
    ticket: points(weights.peso_ticket, facts.ticket_rank),
    credito: points(weights.peso_credito, creditShare[facts.status_credito] ?? 0),
  };
  const score = Math.min(
    100,
    Object.values(parts).reduce((sum, part) => sum + part, 0),
  );
  return { score, parts };
}

export type Reason = { tipo: string; motivo: string };

export const fallOf = ({ recente, anterior }: LeadFacts) =>
  anterior > 0 ? Math.round((1 - recente / anterior) * 100) : 0;

const WORTH_A_CALL_PERCENT = 30;

/** Why to call a customer, the weightiest reason first; null where all goes its usual way. */
export function reasonOf(facts: LeadFacts, days: number): Reason | null {
  const { dias, ritmo, status_credito, atraso_dias } = facts;
  if (status_credito === 'BLOQUEADO') {
    const late = atraso_dias > 0 ? `, ${atraso_dias} dias em atraso` : '';
    return { tipo: 'regularizar_credito', motivo: `Crédito bloqueado${late}` };
  }
  if (dias === null) return { tipo: 'primeira_compra', motivo: 'Ainda não fez o primeiro pedido' };
  if (dias >= days) {
    const before = ritmo ? `, antes comprava a cada ${ritmo} dias` : '';
    return { tipo: 'reativacao', motivo: `Sem compra há ${dias} dias${before}` };
  }
  const fall = fallOf(facts);
  if (fall >= WORTH_A_CALL_PERCENT)
    return { tipo: 'recuperacao', motivo: `Queda de ${fall}% nas compras dos últimos 60 dias` };
  if (ritmo && dias > ritmo * 1.5)
    return { tipo: 'reposicao', motivo: `Compra a cada ${ritmo} dias e está há ${dias} dias sem pedido` };
  return null;
}

/** For customers whom somebody asked for although nothing is amiss. */
export const figuresOf = ({ dias, ticket }: LeadFacts) =>
  `Última compra há ${dias} dias, ticket médio de ${formatMoney(ticket)}`;

/** The usual order, as far as the credit reaches; with one in alert, only a share of what is left. */
export function suggestedValue(facts: LeadFacts, alertPercent: number): number {
  const { status_credito, ticket, limite, disponivel } = facts;
  if (status_credito === 'BLOQUEADO') return 0;
  const share = status_credito === 'ALERTA' ? alertPercent / 100 : 1;
  const most = limite > 0 ? disponivel * share : Number.POSITIVE_INFINITY;
  return Math.round(Math.min(ticket, most) * 100) / 100;
}
