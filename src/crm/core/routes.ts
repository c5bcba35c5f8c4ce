/*
 * Ties four CRM addresses to their screens, each behind `ProtectedRoute` and the `crm` module.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

/**
 * The screens share one dynamic import, handed over as a function so that `part` decides when it
 * runs.
 */
const crm = part(() => import('./pages'));

export const crmCoreRoutes: readonly AppRoute[] = [
  { path: '/crm', guard: ProtectedRoute, modulo: 'crm', screen: crm('CrmDashboardPage') },
  { path: '/crm/contacts', guard: ProtectedRoute, modulo: 'crm', screen: crm('CrmContactsPage') },
  { path: '/crm/accounts', guard: ProtectedRoute, modulo: 'crm', screen: crm('CrmAccountsPage') },
  { path: '/crm/pipeline', guard: ProtectedRoute, modulo: 'crm', screen: crm('CrmPipelinePage') },
];
