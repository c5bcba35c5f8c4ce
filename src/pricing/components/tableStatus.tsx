/*
 * Shows a price table's status as a pill with its Portuguese label and a tone.
 */
import { StatusPill } from '@/kit/marks/StatusPill';

const statuses: Record<string, { label: string; tone: string }> = {
  RASCUNHO: { label: 'Rascunho', tone: 'neutral' },
  EM_APROVACAO: { label: 'Em Aprovação', tone: 'warning' },
  APROVADO: { label: 'Aprovado', tone: 'info' },
  PUBLICADO: { label: 'Publicado', tone: 'success' },
  EXPIRADO: { label: 'Expirado', tone: 'danger' },
};

export function PricingTabelaStatusBadge({ status }: { status: string }) {
  // A status missing from the map still renders, with its raw text in the neutral tone.
  const { label, tone } = statuses[status] ?? { label: status, tone: 'neutral' };
  return <StatusPill label={label} tone={tone} />;
}
