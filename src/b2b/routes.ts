/*
 * Ties the three portal addresses to their screens, all behind the same guard and module. The
 * screens come by name from one dynamically imported module.
 */
import { ClienteRoute } from '@/access/components/ClienteRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const pages = part(() => import('./pages'));

export const b2bRoutes: readonly AppRoute[] = [
  { path: '/b2b', guard: ClienteRoute, modulo: 'b2b', screen: pages('B2BCatalogPage') },
  { path: '/b2b/carrinho', guard: ClienteRoute, modulo: 'b2b', screen: pages('B2BCartPage') },
  { path: '/b2b/pedidos', guard: ClienteRoute, modulo: 'b2b', screen: pages('B2BOrdersPage') },
];
