/*
 * Registers the stock screen at /estoque behind ProtectedRoute; its module is imported
 * dynamically, apart from the route table.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const stock = part(() => import('./screens/EstoquePage'));

export const catalogRoutes: readonly AppRoute[] = [
  { path: '/estoque', guard: ProtectedRoute, modulo: 'estoque', screen: stock('EstoquePage') },
];
