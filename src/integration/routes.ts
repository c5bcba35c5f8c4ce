/*
 * Ties two addresses to their screens, both behind `AdminRoute`; the screens come from `./pages`
 * through a dynamic import.
 */
import { AdminRoute } from '@/access/components/AdminRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const pages = part(() => import('./pages'));

export const integrationRoutes: readonly AppRoute[] = [
  { path: '/external-db', guard: AdminRoute, screen: pages('DataSourcesPage') },
  { path: '/api-keys', guard: AdminRoute, screen: pages('ApiKeysPage') },
];
