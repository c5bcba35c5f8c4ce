import { pickPlaybookForMotivo } from '@/guided/rules/pickPlaybook';

type Playbook = NonNullable<Parameters<typeof pickPlaybookForMotivo>[1]>[number];

/** Too weak a sign in the middle of a talk: the usual playbook serves there. */
const WEAK_SIGNS = /(?<!dias )sem pedido|diminui|recente/g;

/** What to talk about with this customer: the first lead for which there is a playbook. */
export function suggestedSale<L extends { motivo: string | null }, P extends Playbook>(
  leads: readonly L[],
  playbooks: readonly P[],
): { lead: L; playbook: P } | null {
  for (const lead of leads) {
    const reason = (lead.motivo ?? '').toLowerCase().replace(WEAK_SIGNS, ' ');
    const playbook = pickPlaybookForMotivo(reason, playbooks) ?? playbooks.find(({ ativo }) => ativo);
    if (playbook) return { lead, playbook };
  }
  return null;
}
