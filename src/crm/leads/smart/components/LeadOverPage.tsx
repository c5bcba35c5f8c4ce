import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { QueryState } from '@/kit/lists/QueryState';
import { useCrmLead } from '../data/leads';
import { LeadDetailDialog } from './LeadDetailDialog';

type Props = { leadId: string; onClose: () => void };

/** One lead where its list is not at hand, as beside a talk with its customer. */
export function LeadOverPage({ leadId, onClose }: Props) {
  const lead = useCrmLead(leadId);
  if (lead.data) return <LeadDetailDialog lead={lead.data} onClose={onClose} />;
  return (
    <ViewDialog opened onClose={onClose} title={lead.data === null ? 'Lead não encontrado' : 'Lead'}>
      <QueryState query={lead}>{() => 'Ele foi excluído ou já virou oportunidade.'}</QueryState>
    </ViewDialog>
  );
}
