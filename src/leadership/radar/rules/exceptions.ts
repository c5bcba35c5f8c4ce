import type { VendedorId } from '@/shared/ids';

/** Orders that count in both radars. */
export const RADAR_STATUSES = ['confirmed', 'completed', 'sent', 'pending', 'approved', 'delivered'];

export const severityConfig = {
  critico: { label: 'Crítico', tone: 'danger' },
  alerta: { label: 'Alerta', tone: 'orange' },
  atencao: { label: 'Atenção', tone: 'warning' },
} as const;
export type Severity = keyof typeof severityConfig;

/** From the worst down: the first limit that a figure passes gives the severity; below all of them nothing is wrong. */
export type Limits = readonly (readonly [Severity, number])[];
export const severityAbove = (limits: Limits, value: number): Severity | null =>
  limits.find(([, limit]) => value > limit)?.[0] ?? null;

export type ExceptionPerson = { id: VendedorId; nome: string; codigo: string };
export type ExceptionCustomer = { id: string; nome: string; codigo: string | null };

export type RadarException<Type extends string = string> = {
  /** One customer may stand in two portfolios: then he is listed once for each, under the same id. */
  id: string;
  tipo: Type;
  severidade: Severity;
  impactoFinanceiro?: number;
  vendedor?: ExceptionPerson;
  cliente?: ExceptionCustomer;
  detalhes: Record<string, number | string | string[]>;
  descricao: string;
  acao: string;
};

const RANK: Record<Severity, number> = { critico: 0, alerta: 1, atencao: 2 };

export const bySeverity = (a: RadarException, b: RadarException) =>
  RANK[a.severidade] - RANK[b.severidade] || (b.impactoFinanceiro ?? 0) - (a.impactoFinanceiro ?? 0);

export function countSeverities(exceptions: readonly RadarException[]) {
  const count = { critico: 0, alerta: 0, atencao: 0 };
  for (const { severidade } of exceptions) count[severidade]++;
  return { criticos: count.critico, alertas: count.alerta, atencao: count.atencao };
}
