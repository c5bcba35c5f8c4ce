import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import { MinhasAcoesPage } from '@/customers/actions/screens/MinhasAcoesPage';
import type { AppRoute } from '@/kit/page/appRoute';

export const guidedRoutes: readonly AppRoute[] = [
  { path: '/acoes', guard: ProtectedRoute, screen: MinhasAcoesPage },
];
