import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { EstoquePage } from './screens/EstoquePage';

export const catalogRoutes: readonly AppRoute[] = [
  { path: '/estoque', guard: ProtectedRoute, modulo: 'estoque', screen: EstoquePage },
];
