/*
 * Reads and saves the percentages by which FLEX is distributed among the roles of a tenant. The
 * read takes active rows only, and the save writes its rows as active, so what was saved is what
 * is read next.
 */
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';

export function useFlexDistribuicaoConfig() {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-distribution-config', tenantId],
    reads: ['flex_distribution_config'],
    // The assertion on tenantId rests on enabled, which holds the query back until there is one.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('flex_distribution_config')
          .select('*')
          .eq('tenant_id', tenantId!)
          .eq('ativo', true)
          .order('cargo'),
      ),
    enabled: !!tenantId,
    // Only the form that edits them reads them.
    refetchOnMount: 'always',
  });
}

/** In one request: with half of the new percentages they would no longer add up to a whole. */
export function useSaveFlexDistribuicao() {
  const { tenantId } = useTenant();
  return useWrite({
    write: async (shares: readonly { cargo: string; percentual: number }[]) => {
      if (!tenantId) throw new Error('Tenant não encontrado');
      // Taken once, so the rows saved together carry the same time.
      const updated_at = new Date().toISOString();
      // The conflict key makes this an update for a role the tenant already has and an insert for
      // a new one. Roles not in shares are left untouched.
      return dataOrThrow(
        await supabase.from('flex_distribution_config').upsert(
          shares.map((share) => ({ ...share, tenant_id: tenantId, ativo: true, updated_at })),
          { onConflict: 'tenant_id,cargo' },
        ),
      );
    },
    success: 'Configuração de distribuição salva!',
    failure: 'Erro ao salvar configuração',
    changes: ['flex_distribution_config'],
  });
}
