export const actionPriorityTone: Record<string, string> = {
  critico: 'danger',
  alto: 'orange',
  medio: 'warning',
  baixo: 'info',
};

export const actionPriorityWeight: Record<string, number> = { critico: 4, alto: 3, medio: 2, baixo: 1 };

export const actionStatusTone: Record<string, string> = {
  sugerida: 'purple',
  aceita: 'info',
  em_execucao: 'warning',
  convertida: 'success',
  concluida: 'success',
  dispensada: 'neutral',
  rejeitada: 'neutral',
};

export const actionStatusLabel: Record<string, string> = {
  sugerida: 'Pendente',
  aceita: 'Pendente',
  em_execucao: 'Pendente',
  convertida: 'Convertida',
  concluida: 'Convertida',
  dispensada: 'Dispensada',
  rejeitada: 'Dispensada',
};

/** Equal priorities keep their order, newest first. */
export const mostUrgent = <Action extends { prioridade: string | null }>(
  actions: readonly Action[],
  count: number,
) => [...actions].sort((a, b) => weightOf(b.prioridade) - weightOf(a.prioridade)).slice(0, count);

const weightOf = (prioridade: string | null) => actionPriorityWeight[prioridade ?? ''] ?? 0;
