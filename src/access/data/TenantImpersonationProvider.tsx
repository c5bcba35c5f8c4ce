import { createContext, type ReactNode, useContext } from 'react';
import { supabase } from '@/backend/client';
import { countUnsentWork } from '@/offline/outbox/countUnsentWork';
import { forgetEnteredCompany } from '@/offline/store/cleaning';
import { enterCompany, enteredCompany, leaveCompany } from '@/shared/enteredCompany';
import type { Tenant } from '../rules/tenant';

export type TenantImpersonationState =
  { active: true; tenant: Tenant; tenantId: string } | { active: false; tenant: null; tenantId: null };

const LONGEST_GOODBYE_MS = 3_000;

const NO_IMPERSONATION: TenantImpersonationState = { active: false, tenant: null, tenantId: null };

export type TenantImpersonation = {
  impersonation: TenantImpersonationState;
  /** With the pass that the console got for this company; opens its administration. */
  startImpersonation: (tenant: Tenant, pass: string) => void;
  stopImpersonation: () => Promise<void>;
};

const TenantImpersonationContext = createContext<TenantImpersonation>({
  impersonation: NO_IMPERSONATION,
  startImpersonation: () => {},
  stopImpersonation: async () => {},
});

export const useTenantImpersonation = () => useContext(TenantImpersonationContext);

async function stopImpersonation() {
  // Without an answer it still ends, together with the console's day: nobody waits for that.
  await supabase.rpc('leave_entered_company').abortSignal(AbortSignal.timeout(LONGEST_GOODBYE_MS));
  // What has not reached the company yet waits for the next time it is entered.
  if ((await countUnsentWork().catch(() => 1)) === 0) await forgetEnteredCompany();
  leaveCompany('/super-admin');
}

const value: TenantImpersonation = {
  impersonation: enteredCompany
    ? {
        active: true,
        tenant: enteredCompany.company as Tenant,
        tenantId: enteredCompany.company.id,
      }
    : NO_IMPERSONATION,
  startImpersonation: (tenant, pass) => enterCompany(tenant, pass, '/admin'),
  stopImpersonation,
};

/** Lets a platform operator work inside a company. The backend goes on seeing the operator. */
export const TenantImpersonationProvider = ({ children }: { children: ReactNode }) => (
  <TenantImpersonationContext value={value}>{children}</TenantImpersonationContext>
);
