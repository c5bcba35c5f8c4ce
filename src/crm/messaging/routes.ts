/*
 * Lists the addresses of the CRM messaging pages, each behind the same guard and under the module
 * "crm".
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

/**
 * The import stands inside a function, so the pages load when part calls it. The names given below
 * must match the exports of that module.
 */
const messaging = part(() => import('./pages'));

export const crmMessagingRoutes: readonly AppRoute[] = [
  { path: '/crm/inbox', guard: ProtectedRoute, modulo: 'crm', screen: messaging('CrmInboxPage') },
  { path: '/crm/activities', guard: ProtectedRoute, modulo: 'crm', screen: messaging('CrmActivitiesPage') },
  { path: '/crm/tags', guard: ProtectedRoute, modulo: 'crm', screen: messaging('CrmTagsPage') },
  {
    path: '/crm/quick-replies',
    guard: ProtectedRoute,
    modulo: 'crm',
    screen: messaging('CrmQuickRepliesPage'),
  },
  { path: '/crm/settings', guard: ProtectedRoute, modulo: 'crm', screen: messaging('CrmSettingsPage') },
  { path: '/crm/tickets', guard: ProtectedRoute, modulo: 'crm', screen: messaging('CrmTicketsPage') },
];
