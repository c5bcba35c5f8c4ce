/*
 * Reads, creates, switches and deletes rows of `api_keys`, and reads the newest rows of
 * `api_access_logs`. Both reads take the tenant from its hook, make it part of their query key and
 * wait until it is known. The writes go through `useWrite` and name the table they touch in
 * `changes`, the same name that the key list gives under `reads`. Creation alone needs the user as
 * well, and gives its caller the full key.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { generateApiKey } from '../rules/apiKey';

export type ApiKey = Row<'api_keys'>;
export type ApiKeyColumns = Pick<ApiKey, 'name' | 'permissions' | 'rate_limit' | 'expires_at'>;

const changes = ['api_keys'] as const;

export function useApiKeys() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['api-keys', tenantId],
    reads: ['api_keys'],
    meta: { secret: true },
    // A use of a key moves its time without a word to this screen.
    staleTime: 0,
    enabled: Boolean(tenantId),
    // Not run while the tenant is empty, which is what the cast below rests on. The second order,
    // by `id`, keeps keys with an equal `created_at` in a steady order.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('api_keys')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}

/** Gives the whole key, which is stored nowhere. */
export function useCreateApiKey() {
  const tenantId = useTenantId();
  const { user } = useAuth();
  return useWrite({
    write: async ({ id, columns }: { id: string; columns: ApiKeyColumns }) => {
      // The row needs both, so a missing one throws before a key is generated or inserted.
      if (!user || !tenantId) throw new Error('Não autenticado');
      const { fullKey, hash, prefix } = await generateApiKey();
      // `columns` is spread first, so the fields after it win over any of the same name.
      await insertRow('api_keys', {
        ...columns,
        id,
        tenant_id: tenantId,
        key_hash: hash,
        key_prefix: prefix,
        created_by: user.id,
      });
      // The caller has to take the key from here: it can't be worked out again from the hash and
      // prefix in the row.
      return fullKey;
    },
    success: 'Chave API criada com sucesso!',
    changes,
  });
}

export const useToggleApiKey = () =>
  useWrite({
    // `is_active` is the state to be stored, not the present one to be turned round.
    write: ({ id, is_active }: Pick<ApiKey, 'id' | 'is_active'>) =>
      updateRow('api_keys', id, { is_active, updated_at: new Date().toISOString() }),
    success: 'Status atualizado',
    changes,
  });

export const useDeleteApiKey = () =>
  useWrite({ write: (id: string) => deleteRow('api_keys', id), success: 'Chave removida', changes });

export function useApiAccessLogs() {
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['api-access-logs', tenantId],
    reads: ['api_access_logs'],
    staleTime: 0,
    enabled: Boolean(tenantId),
    // The order is applied before the limit, so these are the newest hundred entries.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('api_access_logs')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .order('created_at', { ascending: false })
          .order('id')
          .limit(100),
      ),
  });
}
