import { createContext, type ReactNode, useContext } from 'react';
import { countUnsentWork } from '@/offline/outbox/countUnsentWork';
import { forgetEnteredCompany } from '@/offline/store/cleaning';
import { enterCompany, enteredCompany, leaveCompany } from '@/shared/enteredCompany';
import type { Tenant } from '../rules/tenant';
import { endCompanyPass } from './endCompanyPass';

export type TenantImpersonationState =
  { active: true; tenant: Tenant; tenantId: string } | { active: false; tenant: null; tenantId: null };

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
  await endCompanyPass();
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
