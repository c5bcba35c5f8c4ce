/*
 * Lists the two addresses of the budget, both behind `ProtectedRoute`, with screens taken by name
 * from one dynamically imported module.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const flex = part(() => import('./pages'));

export const flexRoutes: readonly AppRoute[] = [
  { path: '/flex', guard: ProtectedRoute, screen: flex('FlexPage') },
  { path: '/flex/transferencias', guard: ProtectedRoute, screen: flex('FlexTransferenciasPage') },
];
