import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { OfflineSyncReportsPage } from './screens/OfflineSyncReportsPage';

export const offlineRoutes: readonly AppRoute[] = [
  { path: '/configuracoes/sincronizacao-offline', guard: ProtectedRoute, screen: OfflineSyncReportsPage },
];
