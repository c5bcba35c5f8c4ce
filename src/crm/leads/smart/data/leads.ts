/*
 * Reads and writes the stored leads of a company, the credit of their customers and the settings
 * for generating leads. The full list and the single lead select the same COLUMNS, so both yield
 * the type CrmLead. Writes name the tables they touch under changes, in the same terms that
 * queries use under reads. The company id can be empty: queries by company then stay disabled, and
 * writes that need it throw.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { changeRows, deleteRow, updateRow, upsertRow } from '@/backend/rowWrites';
import type { Row, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '@/crm/core/data/catalogs';
import { fetchInChunks } from '@/shared/chunks';
import { countOf } from '@/shared/text';
import type { GeneratedLead, LeadsConfig } from '../rules/generation';

/**
 * CrmLead is derived from this text, so a column dropped here also vanishes from the type.
 * Conversion into deals relies on razao_social for the title and on the seller's user_id for the
 * assignment.
 */
const COLUMNS =
  '*, cliente:clientes(id, codigo, razao_social, nome_fantasia, cidade, uf, telefone), vendedor:vendedores(id, nome, user_id)';

/** All of the company, the best first: filters and counts look through this one list. */
export function useCrmLeads() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-leads', companyId],
    reads: ['crm_leads', 'clientes', 'vendedores'],
    enabled: companyId !== '',
    // Pages are fetched side by side, so they need one total order: without the id, leads of equal
    // score could show up on two pages or on none.
    queryFn: () =>
      fetchAllPages(
        (first, last) =>
          supabase
            .from('crm_leads')
            .select(COLUMNS)
            .eq('company_id', companyId)
            .order('score', { ascending: false })
            .order('id')
            .range(first, last),
        { parallel: true },
      ),
  });
}
export type CrmLead = NonNullable<ReturnType<typeof useCrmLeads>['data']>[number];

/** Null where it was deleted or has become a deal. */
export const useCrmLead = (id: string) =>
  useQuery({
    queryKey: ['crm-lead-detail', id],
    staleTime: 0,
    reads: ['crm_leads', 'clientes', 'vendedores'],
    // With maybeSingle a missing row is null instead of an error.
    queryFn: async (): Promise<CrmLead | null> =>
      dataOrThrow(await supabase.from('crm_leads').select(COLUMNS).eq('id', id).maybeSingle()),
  });

export const useCustomerCredit = (clienteId: string) =>
  useQuery({
    queryKey: ['crm-lead-credit', clienteId],
    reads: ['clientes', 'boletos'],
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('crm_credito_clientes').select('*').eq('cliente_id', clienteId).maybeSingle(),
      ),
  });

const changes = ['crm_leads'] as const;

export const useUpdateCrmLead = () =>
  useWrite({
    write: ({ id, data }: { id: string; data: Update<'crm_leads'> }) => updateRow('crm_leads', id, data),
    success: 'Lead atualizado!',
    failure: 'Erro ao atualizar lead',
    changes,
  });

export const useDeleteCrmLead = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_leads', id),
    success: 'Lead removido!',
    failure: 'Erro ao remover lead',
    changes,
  });

/** What cannot be deleted does not keep the others. */
export const useDeleteCrmLeads = () =>
  useWrite({
    write: async (ids: readonly string[]) => {
      // A part that fails is logged and counts as nothing deleted, so the remaining parts still
      // run.
      const deleted = await fetchInChunks(ids, (part) =>
        changeRows(supabase.from('crm_leads').delete().in('id', part).select('id'), 'any').catch((error) => {
          console.error('Erro ao deletar leads:', error);
          return [];
        }),
      );
      // Only rows really removed come back: 5 ids with 3 rows returned give 3 deleted and 2
      // failed. An id that was already gone counts as failed too.
      return { deleted: deleted.length, failed: ids.length - deleted.length };
    },
    failure: 'Erro ao deletar leads',
    changes,
  });

export function useSaveGeneratedLeads() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: async (leads: readonly GeneratedLead[], ids) => {
      if (!company_id) throw new Error('Empresa não encontrada');
      // Taken once, so all leads of one save carry the same time.
      const generated_at = new Date().toISOString();
      // Each id is drawn from the lead's place in the list, so a repeat matches the earlier rows
      // only if the leads come in the same order.
      const rows = leads.map((lead, place) => ({
        id: ids(String(place)),
        company_id,
        cliente_id: lead.cliente_id,
        modo: 'automatico',
        score: lead.score,
        score_explicacao: lead.score_explicacao,
        motivo: lead.motivo,
        tipo: lead.tipo,
        sugestoes_produtos: lead.sugestoes_produtos,
        valor_sugerido: lead.valor_sugerido,
        parametros_geracao: { generated_at },
      }));
      // Sent again after a lost answer, they are the same leads.
      return dataOrThrow(await supabase.from('crm_leads').upsert(rows, { onConflict: 'id' }).select('id'));
    },
    success: (rows) => `${countOf(rows.length, 'lead salvo', 'leads salvos')} com sucesso!`,
    failure: 'Erro ao salvar leads',
    changes,
  });
}

export function useCrmLeadsConfig() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-leads-config', companyId],
    reads: ['crm_leads_config'],
    enabled: companyId !== '',
    // Null for a company that has no settings stored yet.
    queryFn: async (): Promise<Row<'crm_leads_config'> | null> =>
      dataOrThrow(
        await supabase.from('crm_leads_config').select('*').eq('company_id', companyId).maybeSingle(),
      ),
  });
}

export function useSaveCrmLeadsConfig() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: (config: Partial<LeadsConfig>) => {
      if (!company_id) throw new Error('Empresa não encontrada');
      // The company is the conflict key, so saving again updates its one row. It is spread in
      // last, so a company_id inside config cannot redirect the write.
      return upsertRow('crm_leads_config', { ...config, company_id }, 'company_id');
    },
    success: 'Configurações salvas!',
    failure: 'Erro ao salvar configurações',
    changes: ['crm_leads_config'],
  });
}
