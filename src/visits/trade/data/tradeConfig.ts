/*
 * Reads and saves the tenant's row of trade settings, and reads and writes the activities that
 * promoters can choose from. A settings save names trade_config under changes, the same table that
 * the settings query lists under reads. Of the activities, the active ones are read, in the order
 * of ordem.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { tableWrites } from '@/access/data/tableWrites';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { retireRow, upsertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import type { TradeConfig } from '../rules/blocks';

export function useTradeConfig() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['trade-config', tenantId],
    reads: ['trade_config'],
    // A tenant without a row gets null and not an error, so callers have to cope with missing
    // settings.
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('trade_config').select('*').eq('tenant_id', tenantId!).maybeSingle(),
      ) as TradeConfig | null,
    enabled: tenantId !== null,
  });
}

export function useSaveTradeConfig() {
  const tenantId = useTenantId();
  return useWrite({
    write: async (fields: Partial<Omit<TradeConfig, 'tenant_id'>>) => {
      if (!tenantId) throw new Error('Sem tenant');
      // tenant_id comes after the fields and so wins over them. It is also named as the key of the
      // upsert, so a first save and later ones take the same path.
      return upsertRow('trade_config', { ...fields, tenant_id: tenantId }, 'tenant_id');
    },
    success: 'Configuração salva',
    changes: ['trade_config'],
  });
}

/** What promoters can record for a block. */
export const useOperacoesPromotor = () =>
  useQuery({
    queryKey: ['operacoes-promotor'],
    reads: ['operacoes_promotor'],
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('operacoes_promotor').select('*').eq('ativo', true).order('ordem').order('id'),
      ),
  });

/** Visits keep what was done at the shelf: an activity of theirs is only offered no more. */
export const operacaoWrites = tableWrites(
  'operacoes_promotor',
  {
    create: { success: 'Atividade criada', failure: 'Erro ao criar atividade' },
    update: { success: 'Atividade atualizada', failure: 'Erro ao atualizar atividade' },
    remove: { success: 'Atividade excluída', failure: 'Erro ao excluir atividade' },
  },
  retireRow,
);
