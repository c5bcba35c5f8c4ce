/*
 * Reads and saves the order rules of the signed-in user. A user without a stored row gets the
 * defaults, both from the backend and from the copy on the device, so readers get a full set of
 * rules either way. Saving looks for the row first, then updates or inserts it.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { updateRow } from '@/backend/rowWrites';
import type { Insert, Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import type { LoginId } from '@/shared/ids';
import type { UserRules } from '../rules/market';
import { readSavedTable } from './catalogFallback';

const defaultRules: UserRules = {
  bloquear_cliente_inadimplente: false,
  permitir_venda_sem_estoque: true,
  exigir_geolocalizacao_pedido: false,
  reservar_estoque_pedido: true,
};

/**
 * Has the shape of a stored row, but the empty `id` marks no record: saving looks the row up again
 * instead of relying on it.
 */
const withDefaults = (userId: LoginId) => ({
  id: '',
  created_at: '',
  updated_at: '',
  vendedor_id: userId,
  ...defaultRules,
});

async function readOwnRules(userId: LoginId) {
  const answer = await supabase.from('configuracoes').select('*').eq('vendedor_id', userId).maybeSingle();
  // Only an answer without a row leads to the defaults; a backend error throws first, so it isn't
  // mistaken for a user who never saved.
  return dataOrThrow(answer) ?? withDefaults(userId);
}

async function readSavedRules(userId: LoginId) {
  const saved = await readSavedTable<Row<'configuracoes'>>('configuracoes');
  return saved.find((row) => row.vendedor_id === userId) ?? withDefaults(userId);
}

/** The signed-in user's own order rules; the column named after the salesperson holds the login's id. */
export function useConfiguracoes() {
  const { user } = useAuth();
  const userId = user?.id;
  return useQuery({
    queryKey: ['configuracoes', userId],
    reads: ['configuracoes'],
    queryFn: () =>
      fetchOrReadSaved(
        () => readOwnRules(userId!),
        () => readSavedRules(userId!),
      ),
    enabled: !!userId,
  });
}

export function useSaveConfiguracoes() {
  const { user } = useAuth();
  const { withTenant } = useTenant();
  return useWrite({
    write: async (flags: Partial<UserRules>) => {
      if (!user) throw new Error('Usuário não autenticado');
      // A function, so that the lookup and the insert each start from a fresh query.
      const rows = () => supabase.from('configuracoes');
      try {
        const existing = dataOrThrow(await rows().select('id').eq('vendedor_id', user.id).maybeSingle()) as {
          id: string;
        } | null;
        // Later spreads win: saving only `permitir_venda_sem_estoque: false` for a new user
        // inserts that flag as `false` and the other three at their defaults.
        const row = withTenant({ vendedor_id: user.id, ...defaultRules, ...flags });
        // An existing row gets just the flags passed in; writing `row` here would reset the others
        // to their defaults.
        if (existing) return await updateRow('configuracoes', existing.id, flags);
        return dataOrThrow(
          await rows()
            .insert(row as Insert<'configuracoes'>)
            .select()
            .single(),
        );
      } catch (error) {
        console.error('Error updating configuracoes:', error);
        throw error;
      }
    },
    success: 'Configurações salvas com sucesso!',
    failure: 'Erro ao salvar configurações',
    changes: ['configuracoes'],
  });
}
