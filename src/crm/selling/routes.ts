import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';

export const crmSellingRoutes: readonly AppRoute[] = [
  { path: '/crm/reports', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/proposals', guard: ProtectedRoute, modulo: 'crm' },
  { path: '/crm/playbooks', guard: ProtectedRoute, modulo: 'crm' },
];
