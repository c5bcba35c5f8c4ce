/*
 * Describes the backend's health report and turns its figures into labels, tones and a percentage
 * text. The functions are pure, so the thresholds can be tested without rendering. An undefined
 * tone means that there is nothing to judge.
 */
import { formatPercentPoint } from '@/shared/numbers';
/** The backend's report about one customer. */
export type ClienteSaude = {
  error?: string;
  status: 'saudavel' | 'atencao' | 'risco' | 'oportunidade' | 'perdido';
  score: number;
  alertas: { severidade: string; mensagem: string }[];
  cliente: {
    nome_fantasia: string | null;
    razao_social: string;
    codigo: string;
    cidade: string | null;
    uf: string | null;
    limite_credito: number | null;
    saldo_devedor: number | null;
  };
  compra: {
    recencia_dias: number | null;
    frequencia_media_dias: number | null;
    ticket_medio: number;
    qtd_pedidos: number;
    positivado_mes: boolean;
  };
  faturamento: {
    mes_atual: number;
    mes_anterior: number;
    media_3m: number;
    ytd: number;
    mesmo_mes_ano_anterior: number;
    serie_mensal: { mes: string; faturamento: number }[];
  };
  mix: {
    skus_ativos_90d: number;
    categorias_90d: number;
    itens_abandonados: { produto_id: string; nome: string | null; dias_sem_comprar: number }[];
  };
  risco: { titulos_vencidos_valor: number; titulos_vencidos_qtd: number; max_atraso_dias: number };
  /**
   * `conversao` is a fraction, where 0.5 stands for half.
   */
  relacionamento: { visitas_mes: number; visitas_com_pedido: number; conversao: number };
};

/**
 * Narrower than the status styles, which also use `info` and `neutral`.
 */
type Tone = 'success' | 'warning' | 'danger';

export const clienteSaudeStatusStyles = {
  saudavel: { label: 'Saudável', tone: 'success' },
  atencao: { label: 'Atenção', tone: 'warning' },
  risco: { label: 'Risco', tone: 'danger' },
  oportunidade: { label: 'Oportunidade', tone: 'info' },
  perdido: { label: 'Perdido', tone: 'neutral' },
} as const;

/** Stored without its accent. */
export const severityLabel = (severity: string) => (severity === 'media' ? 'MÉDIA' : severity.toUpperCase());

/** Half as long again as usual without an order is too long; without a rhythm, two months are. */
export function recencyTone({
  recencia_dias: days,
  frequencia_media_dias: usual,
}: ClienteSaude['compra']): Tone | undefined {
  if (days === null || days === undefined) return undefined;
  // Zero or null skips this test. With a usual 50 days the limit is 75, so 70 days pass here but
  // still warn below for exceeding 60.
  if (usual && days > 1.5 * usual) return 'danger';
  return days > 60 ? 'warning' : 'success';
}

export function skuTone(count: number): Tone {
  // Ten or more is a success, three to nine a warning, fewer a danger.
  if (count >= 10) return 'success';
  return count >= 3 ? 'warning' : 'danger';
}

export function delayTone(days: number): Tone {
  if (days > 30) return 'danger';
  return days > 0 ? 'warning' : 'success';
}

export function conversionTone({ conversao, visitas_mes }: ClienteSaude['relacionamento']): Tone | undefined {
  // Checked before the visits, so the warning is left for a low rate with at least one visit.
  if (conversao >= 0.5) return 'success';
  return visitas_mes > 0 ? 'warning' : undefined;
}

/** "+10.0%"; null against nothing. */
export function changeText(current: number, base: number | null): string | null {
  // Catches zero as well as null, which would otherwise divide by zero.
  if (!base) return null;
  const change = ((current - base) / base) * 100;
  // Only the plus has to be added, as a negative number brings its own sign: 90 against 100 gives
  // "-10.0%".
  return `${change > 0 ? '+' : ''}${formatPercentPoint(change)}`;
}
