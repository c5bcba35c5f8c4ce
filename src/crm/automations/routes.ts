/*
 * Maps the automations path to its page behind `ProtectedRoute`, with the page code reached
 * through a dynamic import.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const automations = part(() => import('./pages'));

export const crmAutomationsRoutes: readonly AppRoute[] = [
  {
    path: '/crm/automations',
    guard: ProtectedRoute,
    modulo: 'crm',
    screen: automations('CrmAutomationsPage'),
  },
];
