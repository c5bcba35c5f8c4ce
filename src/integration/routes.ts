import { AdminRoute } from '@/access/components/AdminRoute';
import type { AppRoute } from '@/kit/page/appRoute';

export const integrationRoutes: readonly AppRoute[] = [
  { path: '/external-db', guard: AdminRoute },
  { path: '/api-keys', guard: AdminRoute },
];
