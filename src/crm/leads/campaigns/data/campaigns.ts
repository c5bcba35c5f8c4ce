/*
 * Reads and writes campaign templates and campaign sends for the current company. The writes go
 * through useWrite, which receives their notices and the tables they change. Starting a campaign
 * takes two steps: its row is stored first, then a backend function is called with nothing but the
 * row's id. The list of sends polls while one is being sent.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '@/crm/core/data/catalogs';
import { changedColumns } from '@/shared/changedColumns';

export type CampaignTemplate = Row<'crm_campaign_templates'>;

const REFRESH_MS = 2_000;

/** While one is under way, its figures move on by themselves. */
export function useCampaignSends() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-campaign-sends', companyId],
    reads: ['crm_campaign_sends', 'crm_campaign_templates'],
    enabled: companyId !== '',
    // Asked again after each fetch: one row with 'sending' keeps a two-second rhythm, and false
    // ends it once none is left. Before the first data arrives, the optional chaining also leads
    // to false.
    refetchInterval: ({ state }) =>
      state.data?.some(({ status }) => status === 'sending') ? REFRESH_MS : false,
    // The second order settles rows created at the same instant, so they do not swap places
    // between polls.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_campaign_sends')
          .select('*, template:crm_campaign_templates(name)')
          .eq('company_id', companyId)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}

export type TemplateColumns = Pick<CampaignTemplate, 'name' | 'content' | 'category' | 'available_variables'>;

/**
 * A null stored means a new template. It decides between insert and update as well as which
 * success text appears.
 */
type SavedTemplate = { id: string; stored: CampaignTemplate | null; columns: TemplateColumns };

export function useSaveCampaignTemplate() {
  const company_id = useCrmCompanyId();
  const created_by = useAuth().user?.id ?? null;
  return useWrite({
    // An update sends the columns that differ from the stored row plus a new updated_at. An insert
    // takes the id chosen by the dialog and adds the company.
    write: ({ id, stored, columns }: SavedTemplate) => {
      const row = { ...columns, created_by, is_active: true };
      return stored
        ? updateRow('crm_campaign_templates', id, {
            ...changedColumns(stored, row),
            updated_at: new Date().toISOString(),
          })
        : insertRow('crm_campaign_templates', { ...row, id, company_id });
    },
    success: (_, { stored }) =>
      stored ? 'Template atualizado com sucesso!' : 'Template criado com sucesso!',
    failureTitle: 'Erro ao salvar template',
    changes: ['crm_campaign_templates'],
  });
}

export const useDeleteCampaignTemplate = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_campaign_templates', id),
    success: 'Template excluído com sucesso!',
    failureTitle: 'Erro ao excluir template',
    changes: ['crm_campaign_templates'],
  });

export type Campaign = {
  id: string;
  template_id: string;
  name: string;
  target_type: 'contacts' | 'leads';
  target_ids: string[];
};

/** Started again after a failure or a lost answer, it is the same campaign: nobody gets it twice. */
export function useStartCampaign() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: async (campaign: Campaign) => {
      // The company id can be an empty string; stopping here keeps a campaign without a company
      // from being written.
      if (!company_id) throw new Error('Empresa não encontrada');
      const row = { ...campaign, company_id, total_recipients: campaign.target_ids.length };
      // With ignoreDuplicates, a second attempt under the same id leaves the existing row as it is
      // and reports no error, so it can go on to the call below.
      const { error } = await supabase
        .from('crm_campaign_sends')
        .upsert(row, { onConflict: 'id', ignoreDuplicates: true });
      // Supabase returns errors instead of throwing them. Without this the function would be
      // called for a row that was not stored.
      if (error) throw error;
      await callFunction('send-campaign', { campaign_send_id: campaign.id });
    },
    success: (_, { target_ids }) => ({
      title: 'Campanha iniciada!',
      description: `Enviando mensagens para ${target_ids.length} destinatário${target_ids.length === 1 ? '' : 's'}`,
    }),
    failureTitle: 'Erro ao enviar campanha',
    changes: ['crm_campaign_sends', 'crm_conversations', 'crm_messages'],
  });
}
