import type { Row } from '@/backend/types';

type Playbook = Pick<Row<'playbooks'>, 'categoria' | 'ativo'>;

/** The first group with a word in the text decides; words count inside longer ones, and with their accents. */
const reasons = [
  ['reativacao', ['inativ', 'churn', 'não compra', 'sem compra', 'sem pedido', 'dias sem']],
  ['recuperacao_faturamento', ['queda', 'redução', 'caiu', 'diminui']],
  ['expansao_mix', ['mix', 'categor', 'complement']],
  ['segunda_compra', ['primeiro', 'nova', 'segunda compra', 'recente']],
] as const;

/** The playbook for the reason of a lead or deal, out of all of the company, newest first. */
export function pickPlaybookForMotivo<P extends Playbook>(
  text: string | null | undefined,
  playbooks: readonly P[] | undefined,
): P | undefined {
  const reason = (text ?? '').toLowerCase();
  const category = reasons.find(([, words]) => words.some((word) => reason.includes(word)))?.[0];
  return playbooks?.find(({ categoria, ativo }) => (category ? categoria === category : ativo));
}
