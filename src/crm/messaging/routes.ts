import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';

export const crmMessagingRoutes: readonly AppRoute[] = [
  { path: '/crm/inbox', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/activities', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/tags', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/quick-replies', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/settings', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/tickets', guard: ProtectedRoute, modulo: 'crm' },
];
