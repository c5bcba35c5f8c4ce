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
import { parseJsonLeniently } from '@/shared/json';
import { tabText } from '@/shared/textStorage';
import type { Tenant } from '../rules/tenant';
import { useAuth } from './AuthProvider';

const IMPERSONATION_KEY = 'super_admin_impersonating_tenant';

export type TenantImpersonationState =
  { active: true; tenant: Tenant; tenantId: string } | { active: false; tenant: null; tenantId: null };

const NO_IMPERSONATION: TenantImpersonationState = { active: false, tenant: null, tenantId: null };

export type TenantImpersonation = {
  impersonation: TenantImpersonationState;
  startImpersonation: (tenant: Tenant) => void;
  stopImpersonation: () => void;
};

const TenantImpersonationContext = createContext<TenantImpersonation>({
  impersonation: NO_IMPERSONATION,
  startImpersonation: () => {},
  stopImpersonation: () => {},
});

export const useTenantImpersonation = () => useContext(TenantImpersonationContext);

const impersonationOf = (tenant: Tenant): TenantImpersonationState => ({
  active: true,
  tenant,
  tenantId: tenant.id,
});

function storedImpersonation(): TenantImpersonationState {
  const stored = parseJsonLeniently<Tenant>(tabText.read(IMPERSONATION_KEY));
  return stored?.id ? impersonationOf(stored) : NO_IMPERSONATION;
}

/** Lets a platform operator work inside a company. The backend goes on seeing the operator. */
export function TenantImpersonationProvider({ children }: { children: ReactNode }) {
  const [impersonation, setImpersonation] = useState(storedImpersonation);

  // Straight to the storage: a refusal must reach the console, which would else open the wrong company's pages.
  const startImpersonation = useCallback((tenant: Tenant) => {
    sessionStorage.setItem(IMPERSONATION_KEY, JSON.stringify(tenant));
    setImpersonation(impersonationOf(tenant));
  }, []);
  const stopImpersonation = useCallback(() => {
    sessionStorage.removeItem(IMPERSONATION_KEY);
    setImpersonation(NO_IMPERSONATION);
  }, []);

  // Whoever signs in next on this tab would else work in a company that is not theirs.
  const userId = useAuth().user?.id;
  const operatorId = useRef(userId);
  useEffect(() => {
    if (operatorId.current && operatorId.current !== userId) {
      tabText.remove(IMPERSONATION_KEY);
      setImpersonation(NO_IMPERSONATION);
    }
    operatorId.current = userId;
  }, [userId]);

  const value = useMemo(
    () => ({ impersonation, startImpersonation, stopImpersonation }),
    [impersonation, startImpersonation, stopImpersonation],
  );
  return <TenantImpersonationContext value={value}>{children}</TenantImpersonationContext>;
}
