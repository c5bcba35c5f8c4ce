/*
 * Reads promoters, finds the one behind the current login and saves them. useCurrentPromotor is
 * the base: useTradeRole combines its answer with the tenant role to tell who acts as an
 * administrator and whose visits the user may change.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { useTenant } from '@/access/data/TenantProvider';
import { isTenantAdminRole } from '@/access/rules/tenant';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

export type Promotor = Row<'promotores'>;

/** The promoter who signs in with this login; null for everybody else. */
export function useCurrentPromotor() {
  const { user } = useAuth();
  return useQuery({
    queryKey: ['current-promotor', user?.id],
    reads: ['promotores'],
    queryFn: async (): Promise<Promotor | null> => {
      // No active row gives null and not an error; more than one is an error.
      const answer = await supabase
        .from('promotores')
        .select('*')
        .eq('user_id', user!.id)
        .eq('ativo', true)
        .maybeSingle();
      return dataOrThrow(answer) as Promotor | null;
    },
    enabled: user !== null,
  });
}

/** An administrator who is a promoter, too, works as a promoter. */
export function useTradeRole() {
  const promotor = useCurrentPromotor();
  const { tenantRole } = useTenant();
  const administers = isTenantAdminRole(tenantRole);
  // data is undefined until the query has answered, so isAdmin stays false until it is known that
  // the login has no promoter. A user who is both gets isAdmin false but may still change the
  // visits of others; a visit without a promoter is left to administrators.
  return {
    promotor,
    isAdmin: promotor.data === null && administers,
    /** Visits are changed by who made them, and by administrators. */
    mayChange: (promotorId: string | null) =>
      administers || (promotorId !== null && promotorId === promotor.data?.id),
  };
}

export const usePromotores = () =>
  useQuery({
    queryKey: ['promotores'],
    reads: ['promotores'],
    queryFn: async () => dataOrThrow(await supabase.from('promotores').select('*').order('nome').order('id')),
  });

type PromotorFields = Pick<Promotor, 'codigo' | 'nome' | 'email'>;

export function useSavePromotor() {
  const { withTenant } = useTenant();
  return useWrite({
    // The id decides: with one, the fields are written to that row; without one, a row is inserted
    // under a new id and the current tenant. The id is taken out of the fields first, so an update
    // doesn't carry it.
    write: ({ id, ...fields }: PromotorFields & { id?: string }, newId) =>
      id
        ? updateRow('promotores', id, fields)
        : insertRow(
            'promotores',
            withTenant({ ...fields, id: newId() }) as PromotorFields & { id: string; tenant_id: string },
          ),
    success: 'Promotor salvo',
    changes: ['promotores'],
  });
}
