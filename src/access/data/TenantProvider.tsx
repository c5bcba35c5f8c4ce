/*
 * Finds the company of the signed-in user and shares it with the helpers that stamp and filter
 * rows by it. A copy saved on the device is shown first, then the server's answer replaces it and
 * renews the copy. If no company is found, the lookup is repeated by a timer, after a failure, and
 * when the connection returns. Refs carry the newest user and outcome to these callbacks, while
 * state carries the result to the screens. During an impersonation `useTenant` lays the entered
 * company over the user's own.
 */
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { dataOrThrow, supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { getConnectionState, subscribeConnectionState } from '@/offline/connection/monitor';
import { getOfflineUserSnapshot, patchOfflineContext } from '@/offline/store/offlineContext';
import type { Tenant } from '../rules/tenant';
import { useAuth } from './AuthProvider';
import { useTenantImpersonation } from './TenantImpersonationProvider';

/**
 * Set only when there is no company to show: offline without a saved copy, no usable membership in
 * the answer, or a read that threw.
 */
type MotivoSemTenant = 'offline-sem-copia' | 'sem-vinculo' | 'falha-rede';

export type TenantContextValue = {
  tenant: Tenant | null;
  tenantId: string | null;
  /** "owner", "admin" or "user". */
  tenantRole: string | null;
  /**
   * True only until the first result. On a later change of user it stays false, and
   * `isSettledForUser` shows that the result is still the previous user's.
   */
  loading: boolean;
  /** False from a change of user until the new user's company has been looked up. */
  isSettledForUser: boolean;
  hasTenant: boolean;
  motivoSemTenant: MotivoSemTenant | null;
  refetch: () => Promise<void>;
  /** Stamps a new row with the company. */
  withTenant: <Row extends object>(row: Row) => Omit<Row, 'tenant_id'> & { tenant_id: string | null };
  tenantFilter: () => { tenant_id?: string };
};

const TenantContext = createContext<TenantContextValue | null>(null);

type Membership = { tenant: Tenant; tenantRole: string | null };
/**
 * `userId` records for whom the result was found, which lets the provider notice that it belongs
 * to somebody else. With no user, membership and motive are both null.
 */
type Found = { userId: string | null; membership: Membership | null; motivo: MotivoSemTenant | null };

const RETRY_AFTER_MS = 4000;
/** Without a company nothing can be read or saved: a server that has failed is asked until it answers. */
const ASK_AGAIN_MS = 20_000;
const TENANT_COLUMNS =
  'id, name, slug, razao_social, cnpj, logo_url, plano, ativo, max_usuarios, max_vendedores, modulos_permitidos, created_at, updated_at';

/**
 * Looks at active memberships only. Several active rows make `maybeSingle` answer with an error
 * instead of picking one, and a row whose company is not returned counts as no membership.
 */
async function fetchMembership(userId: string): Promise<Membership | null> {
  const row = dataOrThrow(
    await withNetworkTimeout(
      supabase
        .from('tenant_members')
        .select(`role, tenant_id, tenants (${TENANT_COLUMNS})`)
        .eq('user_id', userId)
        .eq('ativo', true)
        .maybeSingle(),
    ),
  ) as { role: string | null; tenants: Tenant | null } | null;
  return row?.tenants ? { tenant: row.tenants, tenantRole: row.role } : null;
}

const savedMembership = (userId: string) =>
  (getOfflineUserSnapshot(userId)?.tenant ?? null) as Membership | null;

/** The user's company: read online and kept on the device, so that a lost signal never takes it away. */
async function findMembership(userId: string): Promise<Omit<Found, 'userId'>> {
  // A saved copy cancels the motive. A failed read with a copy therefore gives the company and
  // null, and does not count as a failure for the repeated attempts.
  const savedOr = (motivo: MotivoSemTenant) => {
    const membership = savedMembership(userId);
    return { membership, motivo: membership ? null : motivo };
  };
  if (!getConnectionState().isEffectivelyOnline) return savedOr('offline-sem-copia');
  try {
    const membership = await fetchMembership(userId);
    if (!membership) return savedOr('sem-vinculo');
    // Only a membership that was found is saved, so an empty or failed answer never overwrites the
    // copy.
    patchOfflineContext(userId, { tenant: membership });
    return { membership, motivo: null };
  } catch (error) {
    console.error('Erro ao buscar tenant:', error);
    return savedOr('falha-rede');
  }
}

export function TenantProvider({ children }: { children: ReactNode }) {
  const { user, loading: authLoading } = useAuth();
  const [found, setFound] = useState<Found | null>(null);
  // The retries ask for the newest values, which the rendered state of their own moment cannot give.
  const currentUserId = useRef<string | null>(null);
  const hasTenantNow = useRef(false);
  // Keeps the retries from starting a second read while one is still running.
  const readsInFlight = useRef(0);
  const hasFailed = useRef(false);

  // Takes the user from the ref and not from the closure, which keeps this function's identity
  // stable and lets timers call it for whoever is signed in by then.
  const refetch = useCallback(async () => {
    const userId = currentUserId.current;
    const apply = (next: Omit<Found, 'userId'>) => {
      if (!next.membership && next.motivo) console.warn(`[tenant] sem tenant (${next.motivo})`);
      hasTenantNow.current = next.membership !== null;
      hasFailed.current = next.motivo === 'falha-rede';
      setFound({ userId, ...next });
    };
    // With nobody signed in this still stores a result, because `loading` would otherwise stay
    // true.
    if (!userId) {
      apply({ membership: null, motivo: null });
      return;
    }
    // The company is known from last time: nobody waits for a weak signal to tell it again.
    const saved = savedMembership(userId);
    // The copy fills the gap only when the current result belongs to another user or is absent; a
    // result already held for this user stays until the new answer arrives.
    if (saved)
      setFound((current) =>
        current?.userId === userId ? current : { userId, membership: saved, motivo: null },
      );
    readsInFlight.current += 1;
    const next = await findMembership(userId);
    readsInFlight.current -= 1;
    // A slow answer for somebody who has left must not put the next person into the wrong company.
    if (currentUserId.current === userId) apply(next);
  }, []);

  useEffect(() => {
    if (authLoading) return;
    // The effect also runs when the same person gets a new user object, and the known company
    // stands then. For a different person the flag is reset, or the retries would take the
    // previous user's company for theirs.
    if (currentUserId.current !== (user?.id ?? null)) hasTenantNow.current = false;
    currentUserId.current = user?.id ?? null;
    void refetch();
    if (!user) return;

    const retryWhenMissing = () => {
      if (!hasTenantNow.current && readsInFlight.current === 0) void refetch();
    };
    const timer = setTimeout(retryWhenMissing, RETRY_AFTER_MS);
    // Works only after a failed read without a copy. If each read throws quickly, the server is
    // asked about every 20 seconds; a company found, or an answer without one, clears `hasFailed`
    // and the ticks do nothing.
    const untilAnswered = setInterval(() => hasFailed.current && retryWhenMissing(), ASK_AGAIN_MS);
    // Null means that no state has been reported yet, so a first report of being online does not
    // count as a reconnection.
    let wasOnline: boolean | null = null;
    const unsubscribe = subscribeConnectionState(({ isEffectivelyOnline }) => {
      if (wasOnline === false && isEffectivelyOnline) retryWhenMissing();
      wasOnline = isEffectivelyOnline;
    });
    return () => {
      clearTimeout(timer);
      clearInterval(untilAnswered);
      unsubscribe();
    };
  }, [user, authLoading, refetch]);

  const userId = user?.id ?? null;
  const value = useMemo<TenantContextValue>(() => {
    const tenant = found?.membership?.tenant ?? null;
    // After a change from user A to user B, `found` still holds A's result and this is false until
    // B's saved copy or answer is stored.
    const isSettledForUser = found !== null && found.userId === userId;
    return {
      tenant,
      tenantId: tenant?.id ?? null,
      tenantRole: found?.membership?.tenantRole ?? null,
      loading: found === null,
      isSettledForUser,
      hasTenant: tenant !== null,
      motivoSemTenant: found?.motivo ?? null,
      refetch,
      withTenant: (row) => {
        // The company still shown is the previous user's: a row written now would land there.
        if (tenant && !isSettledForUser) {
          throw new Error(
            'A empresa do usuário ainda está sendo identificada. Tente novamente em instantes.',
          );
        }
        // The company comes after the spread, so it replaces any `tenant_id` the row brought
        // along. Without a company the row gets null.
        return { ...row, tenant_id: tenant?.id ?? null };
      },
      tenantFilter: () => (tenant ? { tenant_id: tenant.id } : {}),
    };
  }, [found, userId, refetch]);

  return <TenantContext value={value}>{children}</TenantContext>;
}

/**
 * Both contexts are needed: the own company must have its provider, while the impersonation falls
 * back to an inactive default.
 */
export function useTenant(): TenantContextValue {
  const own = useContext(TenantContext);
  const { impersonation } = useTenantImpersonation();
  if (!own) throw new Error('useTenant must be used within a TenantProvider');
  return useMemo(() => {
    if (!impersonation.active) return own;
    const { tenant, tenantId } = impersonation;
    // The entered company counts as settled at once and with the role "owner", since it does not
    // come from the lookup. `loading` and `refetch` remain those of the user's own company.
    return {
      ...own,
      tenant,
      tenantId,
      tenantRole: 'owner',
      isSettledForUser: true,
      hasTenant: true,
      motivoSemTenant: null,
      withTenant: (row) => ({ ...row, tenant_id: tenantId }),
      tenantFilter: () => (tenantId ? { tenant_id: tenantId } : {}),
    };
  }, [own, impersonation]);
}

export const useTenantId = () => useTenant().tenantId;
