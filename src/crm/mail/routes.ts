/*
 * Puts the e-mail page at /crm/emails behind ProtectedRoute; the dynamic import loads its code
 * separately.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const mail = part(() => import('./pages'));

export const crmMailRoutes: readonly AppRoute[] = [
  { path: '/crm/emails', guard: ProtectedRoute, modulo: 'crm', screen: mail('CrmEmailsPage') },
];
