/**
 * Describes the customer metrics as they arrive and sorts their figures into labelled, coloured
 * bands. The figures themselves are not computed here; the band functions only compare a finished
 * percentage with fixed limits, and `healthGroups` and `trendOf` attach labels and tones to codes
 * that come with the payload.
 */
export type HealthStatus = 'saudavel' | 'atencao' | 'critico';

export type MetricsCustomer = {
  id: string;
  nome: string;
  totalPedidos: number;
  diasDesdeUltimaCompra: number;
  ltvHistorico: number;
  ltvProjetado: number;
  ticketMedio: number;
  healthScore: number;
  healthStatus: HealthStatus;
  tendencia: string;
};

export type CustomerMetricsPayload = {
  ltvMedioHistorico: number;
  /** Over three years. */
  ltvMedioProjetado: number;
  ltvPorSegmento: { segmento: string; clientes: number; ltv: number }[];
  churnRate: number;
  clientesInativos: number;
  clientesAtivos: number;
  diasMedioInatividade: number;
  /** 100 where the customers of before still buy as much. */
  nrr: number;
  arpu: number;
  arpuVariacao: number;
  frequenciaMediaCompra: number;
  tempoVidaMediaCliente: number;
  ticketMedioGeral: number;
  clientesSaudaveis: number;
  clientesEmRisco: number;
  clientesCriticos: number;
  topClientesPorLTV: MetricsCustomer[];
  allCustomers: MetricsCustomer[];
  nrrEvolution: { mes: string; nrr: number }[];
};

type Band = { label: string; tone: 'success' | 'info' | 'warning' | 'danger' };

/**
 * Lower is better. The limits are tested upwards and each belongs to the better band, so the order
 * of the tests matters: 5 is `Excelente`, 5.1 `Bom`, 20 still `Atenção` and 20.1 `Crítico`.
 */
export function churnBand(rate: number): Band & { advice: string } {
  if (rate <= 5) {
    return {
      label: 'Excelente',
      tone: 'success',
      advice: 'Sua taxa de churn está excelente! Mantenha as estratégias de retenção atuais.',
    };
  }
  if (rate <= 10) {
    return {
      label: 'Bom',
      tone: 'info',
      advice: 'Taxa de churn dentro do esperado. Considere programas de fidelização para manter.',
    };
  }
  if (rate <= 20) {
    return {
      label: 'Atenção',
      tone: 'warning',
      advice: 'Atenção necessária! Analise os motivos de evasão e crie ações de reconquista.',
    };
  }
  return {
    label: 'Crítico',
    tone: 'danger',
    advice: 'Taxa de churn crítica! Priorize ações imediatas de retenção e reativação.',
  };
}

/**
 * Higher is better, so the tests run downwards, and a limit again belongs to the better band: 100
 * is `Saudável`, 99.9 `Atenção`, 89.9 `Crítico`.
 */
export function nrrBand(nrr: number): Band {
  if (nrr >= 110) return { label: 'Excelente', tone: 'success' };
  if (nrr >= 100) return { label: 'Saudável', tone: 'info' };
  return nrr >= 90 ? { label: 'Atenção', tone: 'warning' } : { label: 'Crítico', tone: 'danger' };
}

/**
 * `id` matches a customer's `healthStatus`, while `count` names the payload field with the size of
 * the group. The two don't follow the same wording: `atencao` is counted in `clientesEmRisco`.
 */
export const healthGroups = [
  { id: 'saudavel', label: 'Saudáveis', tone: 'success', count: 'clientesSaudaveis' },
  { id: 'atencao', label: 'Atenção', tone: 'warning', count: 'clientesEmRisco' },
  { id: 'critico', label: 'Críticos', tone: 'danger', count: 'clientesCriticos' },
] as const;

/**
 * Any text other than the two tested here is shown as stable, an unknown one included.
 */
export const trendOf = (tendencia: string) =>
  tendencia === 'crescendo'
    ? ({ label: 'Crescendo', tone: 'success' } as const)
    : tendencia === 'caindo'
      ? ({ label: 'Caindo', tone: 'danger' } as const)
      : ({ label: 'Estável', tone: 'warning' } as const);
