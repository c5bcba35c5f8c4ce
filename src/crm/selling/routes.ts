/*
 * Maps three CRM addresses to screens, each behind ProtectedRoute and under the module 'crm'.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

/**
 * The import sits inside a function, so the pages module is not loaded together with this list.
 */
const selling = part(() => import('./pages'));

export const crmSellingRoutes: readonly AppRoute[] = [
  { path: '/crm/reports', guard: ProtectedRoute, modulo: 'crm', screen: selling('CrmReportsPage') },
  { path: '/crm/proposals', guard: ProtectedRoute, modulo: 'crm', screen: selling('CrmProposalsPage') },
  { path: '/crm/playbooks', guard: ProtectedRoute, modulo: 'crm', screen: selling('CrmPlaybooksPage') },
];
