/*
 * Finds, starts and updates the run of a playbook for a guided sale, and records its interactions
 * and the objections raised. A sale is identified in a fixed order: by its action, else its lead,
 * else its customer together with the playbook. The query key and the lookup each spell out that
 * order and have to agree, or a run would be cached under the wrong subject. Starting a run and
 * ticking an objection both insert first and treat a duplicate as work already done, instead of
 * looking beforehand, which would leave a gap between two users.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows, insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import type { GuidedSale } from '@/calls/guidedSale';
import type { Run } from '../rules/playbook';

/** What a run is about; null where there is nothing that it could be found by again. */
export function subjectOf({ actionId, leadId, clienteId, playbookId }: GuidedSale): string | null {
  // The action wins even when a lead or customer is given too: actionId 'a' with leadId 'b' gives
  // 'action:a'. The prefix keeps equal ids of different kinds apart in the query key.
  if (actionId) return `action:${actionId}`;
  if (leadId) return `lead:${leadId}`;
  // The playbook is part of this key alone, because findRun filters by playbook only for a
  // customer.
  return clienteId ? `cliente:${clienteId}:playbook:${playbookId}` : null;
}

/** An action and a lead have one run, whatever its playbook; a customer shows the newest of this playbook. */
async function findRun({ actionId, leadId, clienteId, playbookId }: GuidedSale): Promise<Run | null> {
  // Nothing is sent yet; the request goes out when one of the branches below awaits it with its
  // filter.
  const runs = supabase.from('lead_execucoes').select('*');
  // Two matching rows would make maybeSingle fail, so this relies on there being at most one run
  // for an action; the same holds for a lead below.
  if (actionId) return dataOrThrow(await runs.eq('recommend_action_id', actionId).maybeSingle());
  if (leadId) return dataOrThrow(await runs.eq('lead_id', leadId).maybeSingle());
  // A customer can have several runs of one playbook, hence a list cut to one row instead of
  // maybeSingle. The order by id decides between runs created at the same instant.
  const newest = runs
    .eq('playbook_id', playbookId)
    .eq('cliente_id', clienteId as string)
    .order('created_at', { ascending: false })
    .order('id')
    .limit(1);
  return dataOrThrow(await newest)[0] ?? null;
}

export const useRun = (sale: GuidedSale) =>
  useQuery({
    queryKey: ['execucao-for-entity', subjectOf(sale)],
    reads: ['lead_execucoes'],
    enabled: subjectOf(sale) !== null,
    queryFn: () => findRun(sale),
  });

async function startRun(sale: GuidedSale, tenantId: string | null, id: string): Promise<Run> {
  if (!tenantId) throw new Error('Empresa não identificada');
  const { playbookId, actionId, leadId, clienteId, vendedorId } = sale;
  // References that the sale lacks are left out of the insert altogether instead of being sent as
  // empty values. The run starts at step 1, the number from which stepState counts.
  const started = await supabase
    .from('lead_execucoes')
    .insert({
      id,
      tenant_id: tenantId,
      playbook_id: playbookId,
      status: 'em_andamento',
      etapa_atual: 1,
      ...(actionId && { recommend_action_id: actionId }),
      ...(leadId && { lead_id: leadId }),
      ...(clienteId && { cliente_id: clienteId }),
      ...(vendedorId && { vendedor_id: vendedorId }),
    })
    .select()
    .single();
  // A lost answer, or a colleague who was quicker: the run is there, and goes on where it stands.
  const earlier = started.error?.code === '23505' ? await findRun(sale) : null;
  // The existing run is returned as if it had just been started. If the code was another one, or
  // no run is found for this sale, the first answer decides and its error is thrown.
  return earlier ?? dataOrThrow(started);
}

export function useStartLeadExecucao() {
  const tenantId = useTenantId();
  return useWrite({
    write: (sale: GuidedSale, ids) => startRun(sale, tenantId, ids()),
    success: 'Execução de playbook iniciada',
    failure: 'Erro ao iniciar playbook',
    changes: ['lead_execucoes'],
  });
}

export const useUpdateLeadExecucao = () =>
  useWrite({
    write: ({ id, ...columns }: Update<'lead_execucoes'> & { id: string }) =>
      updateRow('lead_execucoes', id, columns),
    failure: 'Erro ao atualizar a execução',
    changes: ['lead_execucoes'],
  });

export const useCreateLeadExecucaoInteracao = () =>
  useWrite({
    write: (interaction: Omit<Insert<'lead_execucao_interacoes'>, 'id'>, ids) =>
      insertRow('lead_execucao_interacoes', { ...interaction, id: ids() }),
    success: 'Interação registrada',
    failure: 'Erro ao registrar interação',
    changes: ['lead_execucao_interacoes'],
  });

/** The objections that the customer raised. */
export const useRunObjections = (runId: string | undefined) =>
  useQuery({
    queryKey: ['execucao-objecoes', runId],
    reads: ['lead_execucao_objecoes'],
    enabled: Boolean(runId),
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('lead_execucao_objecoes')
          .select('objecao_id')
          .eq('execucao_id', runId as string)
          .order('id'),
      ).map(({ objecao_id }) => objecao_id),
  });

/**
 * Here isRaised is the state wanted, not a switch to flip, so sending the same tick twice ends in
 * the same place.
 */
type Tick = { run: Pick<Run, 'id' | 'tenant_id'>; objectionId: string; isRaised: boolean };

export const useTickObjection = () =>
  useWrite({
    write: async ({ run, objectionId, isRaised }: Tick) => {
      const ticks = supabase.from('lead_execucao_objecoes');
      // Run and objection together identify a tick; the delete matches on both, so ticks of other
      // runs stay.
      const row = { execucao_id: run.id, objecao_id: objectionId };
      if (!isRaised) {
        await changeRows(ticks.delete().match(row).select('id'), 'any');
        return;
      }
      // The tenant is taken from the run itself, so the tick belongs to the same company as its
      // run.
      const answer = await ticks.insert({ ...row, tenant_id: run.tenant_id });
      // Ticked already, by a colleague or by the try whose answer was lost.
      if (answer.error?.code !== '23505') dataOrThrow(answer);
    },
    failure: 'Erro ao registrar objeção',
    changes: ['lead_execucao_objecoes'],
  });
