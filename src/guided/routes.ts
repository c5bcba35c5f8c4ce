/*
 * Puts the page of actions at /acoes behind ProtectedRoute and loads its code through a dynamic
 * import.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const actions = part(() => import('@/customers/actions/screens/MinhasAcoesPage'), { ofTheDay: true });

export const guidedRoutes: readonly AppRoute[] = [
  { path: '/acoes', guard: ProtectedRoute, screen: actions('MinhasAcoesPage') },
];
