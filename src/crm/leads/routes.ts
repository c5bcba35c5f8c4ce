/*
 * Declares the CRM routes for leads, campaigns and RD Station webhooks, each behind
 * ProtectedRoute.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

/**
 * Screens load through a dynamic import; the names passed below must be exports of ./pages.
 */
const leads = part(() => import('./pages'));

export const crmLeadsRoutes: readonly AppRoute[] = [
  {
    path: '/crm/integracoes/rdstation',
    guard: ProtectedRoute,
    modulo: 'crm',
    screen: leads('RdStationWebhooksPage'),
  },
  { path: '/crm/leads', guard: ProtectedRoute, modulo: 'crm', screen: leads('CrmLeadsPage') },
  { path: '/crm/campaigns', guard: ProtectedRoute, modulo: 'crm', screen: leads('CrmCampaignsPage') },
];
