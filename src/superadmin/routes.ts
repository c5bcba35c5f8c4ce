import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const pages = part(() => import('./pages'));

/** Open to everybody: the master password is asked for on the page, and checked with each request. */
export const superadminRoutes: readonly AppRoute[] = [
  { path: '/super-admin', screen: pages('SuperAdminPage') },
];
