/*
 * Registers the /admin path behind AdminRoute, with its screen loaded through a dynamic import.
 */
import { AdminRoute } from '@/access/components/AdminRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const console = part(() => import('./screens/AdminPage'));

export const adminRoutes: readonly AppRoute[] = [
  { path: '/admin', guard: AdminRoute, screen: console('AdminPage') },
];
