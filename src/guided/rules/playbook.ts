/*
 * Holds the playbook categories with their labels and the small rules for showing a run: how steps
 * are sorted, whether a run is still open and how far it has come. The functions are pure, so a
 * list and a run view can share them.
 */
import type { Row } from '@/backend/types';

export const playbookCategorias = [
  { value: 'reativacao', label: 'Reativação' },
  { value: 'recuperacao_faturamento', label: 'Recuperação de Faturamento' },
  { value: 'expansao_mix', label: 'Expansão de Mix' },
  { value: 'upsell', label: 'Upsell' },
  { value: 'cross_sell', label: 'Cross-sell' },
  { value: 'segunda_compra', label: 'Segunda Compra' },
  { value: 'recuperacao_ruptura', label: 'Recuperação de Ruptura' },
  { value: 'campanha_sazonal', label: 'Campanha Sazonal' },
  { value: 'defesa_margem', label: 'Defesa de Margem' },
  { value: 'recuperacao_concorrente', label: 'Recuperação de Concorrente' },
] as const;

/**
 * A category missing from the list is shown by its raw value.
 */
export const playbookCategoriaLabel = (value: string) =>
  playbookCategorias.find((category) => category.value === value)?.label ?? value;

type Step = Row<'playbook_etapas'>;

/** Two steps may carry the same number; the editor and the run show them in the same order all the same. */
export const inOrder = (steps: readonly Step[]) =>
  [...steps].sort((a, b) => a.ordem - b.ordem || (a.id < b.id ? -1 : 1));

export type Run = Row<'lead_execucoes'>;

/**
 * Every status but the two closing ones counts as active.
 */
export const isActive = (run: Run | null | undefined): run is Run =>
  Boolean(run && run.status !== 'concluido' && run.status !== 'perdido');

/**
 * With etapa_atual 3, position 2 is done, 3 is current and 4 is coming; without a run all are
 * coming.
 */
export const stepState = (run: Run | null | undefined, position: number) => {
  if (!run) return 'coming';
  if (position < run.etapa_atual) return 'done';
  return position === run.etapa_atual ? 'current' : 'coming';
};
