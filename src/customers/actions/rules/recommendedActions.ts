/**
 * Ranks, groups and counts recommended actions, and gives their statuses and priorities a tone and
 * a label. It works on plain values without fetching anything. The three status lists carry the
 * meaning of a status, and the figures are built on them. Sorting goes through one weight per
 * priority, and grouping depends on that sorting having been done first.
 */
export const actionPriorityTone: Record<string, string> = {
  critico: 'danger',
  alto: 'orange',
  medio: 'warning',
  baixo: 'info',
};

/**
 * The higher number is the more urgent.
 */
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

/**
 * Seven stored statuses appear as three words, split in the same way as the three lists below.
 */
export const actionStatusLabel: Record<string, string> = {
  sugerida: 'Pendente',
  aceita: 'Pendente',
  em_execucao: 'Pendente',
  convertida: 'Convertida',
  concluida: 'Convertida',
  dispensada: 'Dispensada',
  rejeitada: 'Dispensada',
};

/**
 * A status belongs in one of these three lists only; in two of them it would count twice in the
 * total of actionFigures.
 */
export const pendingActionStatuses = ['sugerida', 'aceita', 'em_execucao'] as const;
export const convertedActionStatuses = ['convertida', 'concluida'] as const;
export const dismissedActionStatuses = ['dispensada', 'rejeitada'] as const;

/**
 * The wider parameter type lets any string be tested, where includes on a literal tuple accepts
 * only its own members.
 */
export const isAmong = (statuses: readonly string[], status: string) => statuses.includes(status);

/** Equal priorities keep their order, newest first. */
export const mostUrgent = <Action extends { prioridade: string | null }>(
  actions: readonly Action[],
  count: number,
) => [...actions].sort((a, b) => weightOf(b.prioridade) - weightOf(a.prioridade)).slice(0, count);

/**
 * A null or unknown priority weighs 0 and so sorts after 'baixo' with 1.
 */
const weightOf = (prioridade: string | null) => actionPriorityWeight[prioridade ?? ''] ?? 0;

type Action = {
  status: string;
  prioridade: string | null;
  prazo_execucao: string | null;
  valor_realizado: number | null;
  evento: { tipo_evento: string } | null;
};

/** The most urgent first; of equal ones the earliest due, and at last those without a deadline. */
export const byUrgency = (a: Action, b: Action) =>
  weightOf(b.prioridade) - weightOf(a.prioridade) ||
  (a.prazo_execucao ?? '9999').localeCompare(b.prazo_execucao ?? '9999');

/** By what caused them, the group with the most urgent action first. */
export function groupByEvent<A extends Action>(actions: readonly A[]): [type: string, actions: A[]][] {
  // A Map keeps the order of insertion. As the actions arrive sorted, the group met first holds
  // the most urgent one, and each group is in order as well.
  const groups = new Map<string, A[]>();
  // Sorts a copy, since sort would otherwise rearrange the caller's array.
  for (const action of [...actions].sort(byUrgency)) {
    const type = action.evento?.tipo_evento ?? 'outras';
    const group = groups.get(type);
    if (group) group.push(action);
    else groups.set(type, [action]);
  }
  return [...groups];
}

/** Over all actions that were decided or wait for it. */
export function actionFigures(actions: readonly Action[]) {
  const count = (statuses: readonly string[]) =>
    actions.filter(({ status }) => statuses.includes(status)).length;
  const pending = count(pendingActionStatuses);
  const converted = count(convertedActionStatuses);
  // A status outside the three lists is left out of the total. With 3 pending, 1 converted and 2
  // dismissed, 1 of 6 gives 17; an empty total gives 0 instead of NaN.
  const all = pending + converted + count(dismissedActionStatuses);
  return {
    pending,
    converted,
    conversion: all > 0 ? Math.round((converted / all) * 100) : 0,
    earned: actions
      .filter(({ status }) => isAmong(convertedActionStatuses, status))
      .reduce((sum, { valor_realizado }) => sum + (valor_realizado ?? 0), 0),
  };
}
