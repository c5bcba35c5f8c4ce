/*
 * Declares the one offline page, with its path, its guard and a screen taken from a dynamically
 * imported module.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const reports = part(() => import('./screens/OfflineSyncReportsPage'));

export const offlineRoutes: readonly AppRoute[] = [
  {
    path: '/configuracoes/sincronizacao-offline',
    guard: ProtectedRoute,
    screen: reports('OfflineSyncReportsPage'),
  },
];
