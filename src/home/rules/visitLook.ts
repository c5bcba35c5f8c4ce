/**
 * Sorts visit statuses into the few kinds the display tells apart; several statuses share a kind.
 */
const kinds: Record<string, 'completed' | 'missed' | 'no-sale' | 'in-progress'> = {
  realizada: 'completed',
  nao_realizada: 'missed',
  nao_visitou: 'missed',
  sem_venda: 'no-sale',
  venda_sem_sucesso: 'no-sale',
  em_andamento: 'in-progress',
};

/**
 * Null and unlisted statuses become 'pending'.
 */
export const visitStatusKind = (status: string | null) => kinds[status ?? ''] ?? 'pending';
