/*
 * Generates price tables, moves them from draft to publication and notes what was done to them. A
 * generation reads policy, tax rule and costs first, then inserts the table row, then its items in
 * batches, since the items need the id of the table. A move to approval writes two rows, the
 * status and the request that `approvals.ts` later decides, and takes the first back if the second
 * fails. The audit log is a separate write that callers start themselves.
 */
import { fetchCurrentUserId } from '@/access/data/currentUser';
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { newTableItem } from '../rules/tableItems';
import { latestCosts } from '../rules/unitCost';
import { inBatches, useProgress } from './inBatches';
import { fetchActiveCosts, tenantOrThrow } from './unitCosts';

export type PricingAuditEntry = {
  action: string;
  details?: string;
  user_name?: string | null;
  timestamp: string;
};

/**
 * The log column is retyped as a list of entries. The query below merely casts to this type, so
 * nothing checks the shape at run time.
 */
export type PricingTabela = Omit<Row<'pricing_tabelas'>, 'log_auditoria'> & {
  log_auditoria: PricingAuditEntry[] | null;
};

export function usePricingTabelas() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['pricing-tabelas', tenantId],
    reads: ['pricing_tabelas'],
    enabled: Boolean(tenantId),
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('pricing_tabelas')
          .select('*')
          .order('created_at', { ascending: false })
          .order('id'),
      ) as PricingTabela[],
  });
}

type Generation = {
  nome: string;
  canal: string;
  politica_id: string;
  regra_fiscal_id: string;
  vigencia_inicio: string;
  vigencia_fim: string | null;
  taxa_cobranca_pct: number;
};

/**
 * The cast on `from` names one table so that the types resolve for a generic `T`; the table read
 * is still the one passed in. `single` makes a missing row an error, so an unknown id stops a
 * generation before anything is written.
 */
const fetchOne = async <T extends 'pricing_politica_comercial' | 'pricing_regras_fiscais'>(
  table: T,
  id: string,
) =>
  dataOrThrow(
    await supabase
      .from(table as 'pricing_regras_fiscais')
      .select('*')
      .eq('id', id)
      .single(),
  ) as unknown as Row<T>;

/** A draft with the prices of every product whose cost is known. Started again after a failure, it goes on. */
export function useGeneratePricingTabela() {
  const tenantId = useTenantId();
  const { progress, tracked } = useProgress();
  const generate = useWrite({
    // Policy, rule and fee are taken out because they only feed the item prices. What remains in
    // `head`, that is name, channel and validity, goes into the table row as it stands.
    write: ({ politica_id, regra_fiscal_id, taxa_cobranca_pct: feePct, ...head }: Generation, ids) =>
      tracked(async (onProgress) => {
        const tenant_id = tenantOrThrow(tenantId);
        const [policy, rule, costs] = await Promise.all([
          fetchOne('pricing_politica_comercial', politica_id),
          fetchOne('pricing_regras_fiscais', regra_fiscal_id),
          fetchActiveCosts(tenant_id),
        ]);
        // Checked before the insert, so that no empty draft is left behind when there is nothing
        // to price.
        if (costs.length === 0) throw new Error('Nenhum CTU ativo encontrado');
        const tabela = await insertRow('pricing_tabelas', {
          id: ids(),
          tenant_id,
          ...head,
          escopo: 'CANAL',
          status: 'RASCUNHO',
          versao: 1,
        });
        // The map holds one cost per product, which gives one item per product. Two items for the
        // same product in one batch would make Postgres refuse the whole upsert.
        const items = [...latestCosts(costs).values()].map((cost) => ({
          tenant_id,
          tabela_id: tabela.id,
          ...newTableItem(cost, { policy, rule, feePct }),
        }));
        // 250 items go out as 100, 100 and 50, with progress told at 0, 100, 200 and 250. The
        // conflict target is table plus product, so a batch sent again for the same table
        // overwrites its rows instead of adding second ones.
        await inBatches(
          items,
          async (batch) =>
            dataOrThrow(
              await supabase
                .from('pricing_tabelas_itens')
                .upsert(batch, { onConflict: 'tabela_id,produto_id' })
                .select('id'),
            ),
          onProgress,
        );
        return { tabela, itensCount: items.length };
      }),
    success: ({ tabela, itensCount }) => `Tabela "${tabela.nome}" criada com ${itensCount} produtos`,
    failure: 'Erro ao gerar tabela',
    changes: ['pricing_tabelas', 'pricing_tabelas_itens'],
  });
  return { ...generate, progress };
}

type StatusChange = {
  tabela_id: string;
  tabela_nome: string;
  new_status: 'EM_APROVACAO' | 'APROVADO' | 'PUBLICADO';
  justificativa?: string;
};

/**
 * Without a `moment` the spread adds nothing: 'PUBLICADO' with 'publicado_em' sends the status and
 * a time, 'RASCUNHO' sends the status alone and leaves earlier times as they are.
 */
const setStatus = (id: string, status: string, moment?: 'aprovado_em' | 'publicado_em') =>
  updateRow('pricing_tabelas', id, { status, ...(moment && { [moment]: new Date().toISOString() }) });

/**
 * Sending for approval stamps no time on the table; the request carries it as `solicitado_em`.
 */
const momentOf = { EM_APROVACAO: undefined, APROVADO: 'aprovado_em', PUBLICADO: 'publicado_em' } as const;

export function useUpdatePricingTabelaStatus() {
  const tenantId = useTenantId();
  return useWrite({
    write: async ({ tabela_id, tabela_nome, new_status, justificativa }: StatusChange, ids) => {
      // Asked for before the status moves, so that a failure here leaves the table untouched.
      const solicitado_por = await fetchCurrentUserId();
      await setStatus(tabela_id, new_status, momentOf[new_status]);
      // Approval and publication end here; only a table sent for approval opens a request.
      if (new_status !== 'EM_APROVACAO') return;
      try {
        // A missing tenant throws inside the `try` as well, so it too sends the table back to
        // draft.
        await insertRow('pricing_aprovacoes', {
          id: ids(),
          tenant_id: tenantOrThrow(tenantId),
          tipo: 'TABELA_PRECO',
          referencia_id: tabela_id,
          referencia_tipo: tabela_nome,
          status: 'PENDENTE',
          dados_antes: { status: 'RASCUNHO' },
          dados_depois: { status: 'EM_APROVACAO' },
          justificativa: justificativa ?? null,
          solicitado_por,
          solicitado_em: new Date().toISOString(),
        });
      } catch (error) {
        // Waiting for an approval that nobody was asked for, the table could not be sent again.
        await setStatus(tabela_id, 'RASCUNHO').catch(console.error);
        // The first error is the one passed on. If setting the status back fails too, that goes
        // only to the console.
        throw error;
      }
    },
    success: 'Status atualizado com sucesso',
    failure: 'Erro ao atualizar status',
    changes: ['pricing_tabelas', 'pricing_aprovacoes'],
  });
}

/** Its failure is nobody's business: the change that it notes stands. */
export const useAddPricingAuditLog = () =>
  useWrite({
    write: async ({ tabela_id, ...entry }: Omit<PricingAuditEntry, 'timestamp'> & { tabela_id: string }) => {
      const { error } = await supabase.rpc('registrar_auditoria_pricing', {
        p_tabela_id: tabela_id,
        p_registro: { ...entry, timestamp: new Date().toISOString() },
      });
      // Supabase returns the error instead of throwing it. Since it is only logged here, the write
      // still counts as done for whoever awaits it.
      if (error) console.error('Erro ao adicionar log de auditoria:', error.message);
    },
    failure: null,
    changes: ['pricing_tabelas', 'registrar_auditoria_pricing'],
  });
