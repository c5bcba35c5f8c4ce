import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { isNetworkErrorMessage } from '@/backend/network';
import { changeRows, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '@/crm/core/data/catalogs';
import {
  fetchCustomer,
  resolveCrmAccountForCliente,
  resolveCrmAccounts,
} from '@/crm/core/pipeline/data/customerContact';
import { chunksOf, fetchInChunks } from '@/shared/chunks';
import { addDays, todayKey } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import type { RepeatableIds } from '@/shared/repeatableIds';
import { saveFile } from '@/shared/saveFile';
import { dealNotes, leadsCsv, leadsFileName } from '../rules/leads';
import type { CrmLead } from './leads';

const DAYS_TO_CLOSE = 7;

type Target = { company_id: string; stage_id: string | null; assigned_to: string | null };

/** Where all deals of one run begin. */
async function firstStage(company_id: string) {
  const [stage] = dataOrThrow(
    await supabase
      .from('crm_pipeline_stages')
      .select('id')
      .eq('company_id', company_id)
      .order('position')
      .order('id')
      .limit(1),
  );
  return stage?.id ?? null;
}

/** With the observations as its form holds them; otherwise the deal gets those that the lead has stored. */
type Chosen = { lead: CrmLead; observations?: string };

/**
 * A deal takes its lead's own id: whoever repeats the step, now or later, from here or another device, finds the
 * deal that is there, and campaigns still know whom they chose.
 */
async function writeDeals(chosen: readonly Chosen[], target: Target, ids: RepeatableIds) {
  const leadIds = chosen.map(({ lead }) => lead.id);
  const known = new Set(
    dataOrThrow(await supabase.from('crm_opportunities').select('id').in('id', leadIds)).map(({ id }) => id),
  );
  const fresh = chosen.filter(({ lead }) => !known.has(lead.id));
  if (fresh.length > 0) {
    const customerIds = [...new Set(fresh.map(({ lead }) => lead.cliente_id))];
    const customers = dataOrThrow(await supabase.from('clientes').select('*').in('id', customerIds));
    if (customers.length < customerIds.length) throw new Error('Cliente não encontrado');
    const parties = await resolveCrmAccounts(target.company_id, customers, ids, {
      origem: 'lead_inteligente',
    });
    const rows = fresh.map(({ lead, observations }) => ({
      ...parties.get(lead.cliente_id),
      id: lead.id,
      company_id: target.company_id,
      stage_id: target.stage_id,
      assigned_to: lead.vendedor?.user_id ?? target.assigned_to,
      title: `🤖 Lead Automático: ${lead.cliente?.razao_social ?? 'Novo cliente'}`,
      value: 0,
      expected_close_date: addDays(todayKey(), DAYS_TO_CLOSE),
      probability: 50,
      status: 'open',
      notes: dealNotes(lead, observations ?? lead.observacoes),
    }));
    // One that another device has made meanwhile stays as people left it there.
    dataOrThrow(
      await supabase.from('crm_opportunities').upsert(rows, { ignoreDuplicates: true }).select('id'),
    );
  }
  // The deals are there; a lead that stayed finds its own when it is turned again.
  await changeRows(supabase.from('crm_leads').delete().in('id', leadIds).select('id'), 'any').catch((error) =>
    console.error('Erro ao remover leads convertidos:', error),
  );
}

const LEADS_PER_REQUEST = 100;

/**
 * Many at once. What the backend refuses is halved until the leads at fault stand alone: they stay, and do not keep
 * the others. Answers those that failed, with the reason.
 */
export async function dealsFromLeads(chosen: readonly Chosen[], target: Target, ids: RepeatableIds) {
  const failed: { lead: CrmLead; error: Error }[] = [];
  const parts = chunksOf(chosen, LEADS_PER_REQUEST);
  while (parts.length > 0) {
    const part = parts.shift()!;
    const write = () => writeDeals(part, target, ids);
    try {
      // A lost answer says nothing about the deals: asked again, the backend tells which are there.
      await write().catch((reason: Error) => {
        if (!isNetworkErrorMessage(reason.message)) throw reason;
        return write();
      });
    } catch (reason) {
      const error = reason as Error;
      // Without a line, smaller parts would fail as well, each after a long wait.
      if (part.length > 1 && !isNetworkErrorMessage(error.message)) {
        parts.unshift(...chunksOf(part, Math.ceil(part.length / 2)));
      } else {
        for (const { lead } of part) failed.push({ lead, error });
      }
    }
  }
  return failed;
}

const SAVED = [
  'crm_leads',
  'crm_opportunities',
  'crm_opportunity_comments',
  'crm_accounts',
  'crm_contacts',
] as const;

export function useConvertLead() {
  const company_id = useCrmCompanyId();
  const assigned_to = useAuth().user?.id ?? null;
  return useWrite({
    write: async (chosen: Chosen, ids) => {
      const target = { company_id, assigned_to, stage_id: await firstStage(company_id) };
      const [failure] = await dealsFromLeads([chosen], target, ids);
      if (failure) throw failure.error;
    },
    success: 'Oportunidade criada com sucesso!',
    failure: 'Erro ao criar oportunidade',
    changes: SAVED,
  });
}

export function useConvertLeads() {
  const company_id = useCrmCompanyId();
  const assigned_to = useAuth().user?.id ?? null;
  return useWrite({
    write: async (leads: readonly CrmLead[], ids) => {
      const target = { company_id, assigned_to, stage_id: await firstStage(company_id) };
      const chosen = leads.map((lead) => ({ lead }));
      const failed = await dealsFromLeads(chosen, target, ids);
      for (const { lead, error } of failed)
        console.error('Erro ao criar oportunidade para lead:', lead.id, error);
      return { created: leads.length - failed.length, failed: failed.map(({ lead }) => lead) };
    },
    failure: 'Erro ao criar oportunidades',
    changes: SAVED,
  });
}

/** The person of the CRM who stands for the lead's customer. */
export function useLeadContact() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: async ({ cliente_id }: Pick<CrmLead, 'cliente_id'>, ids) => {
      const customer = await fetchCustomer(cliente_id);
      return (await resolveCrmAccountForCliente(company_id, customer, null, ids, 'lead_inteligente'))
        .contact_id;
    },
    failure: 'Erro ao abrir conversa',
    changes: ['crm_accounts', 'crm_contacts'],
  });
}

export function useCreateLeadActivity() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: async ({ id, motivo, valor_sugerido, cliente }: CrmLead, ids) => {
      await insertRow('crm_activities', {
        id: ids(),
        company_id,
        title: `Contato: ${cliente?.razao_social ?? 'Cliente'}`,
        type: 'call',
        description: [
          'Lead gerado automaticamente.',
          `Motivo: ${motivo ?? ''}`,
          `Valor sugerido: ${formatMoney(valor_sugerido ?? 0)}`,
        ].join('\n'),
        due_date: new Date().toISOString(),
      });
      await updateRow('crm_leads', id, { status: 'EM_CONTATO' });
    },
    success: 'Atividade criada com sucesso!',
    failure: 'Erro ao criar atividade',
    changes: ['crm_activities', 'crm_leads'],
  });
}

export const useExportLeads = () =>
  useWrite({
    write: async (leads: readonly CrmLead[]) => {
      const customers = [...new Set(leads.map(({ cliente_id }) => cliente_id))];
      const credits = await fetchInChunks(
        customers,
        async (part) =>
          dataOrThrow(
            await supabase
              .from('crm_credito_clientes')
              .select('cliente_id, disponivel')
              .in('cliente_id', part),
          ),
        4,
      );
      const purchases = await fetchInChunks(
        customers,
        async (part) => dataOrThrow(await supabase.rpc('get_clientes_ultima_compra').in('cliente_id', part)),
        4,
      );
      const available = new Map(credits.map((credit) => [credit.cliente_id, credit.disponivel]));
      const last = new Map(purchases.map(({ cliente_id, ultima_compra }) => [cliente_id, ultima_compra]));
      const text = leadsCsv(
        leads.map((lead) => ({
          ...lead,
          disponivel: available.get(lead.cliente_id),
          ultima_compra: last.get(lead.cliente_id),
        })),
      );
      return saveFile(new Blob([text], { type: 'text/csv;charset=utf-8;' }), leadsFileName());
    },
    failure: 'Erro ao exportar leads',
    changes: [],
  });
