/*
 * Declares the shop's screens as data, pairing a path with a guard, a modulo and a screen picked
 * by name through one shared loader. The single admin path stands behind AdminRoute, the /b2b
 * paths behind ClienteRoute, and all of them carry the same modulo.
 */
import { AdminRoute } from '@/access/components/AdminRoute';
import { ClienteRoute } from '@/access/components/ClienteRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

/**
 * The import sits inside a function, so ./pages is not fetched by merely loading this table; a
 * static import would pull it in at once.
 */
const pages = part(() => import('./pages'));

/**
 * The argument of pages is a plain string, so renaming a page means changing it here too.
 */
export const shopRoutes: readonly AppRoute[] = [
  {
    path: '/admin/vitrines',
    guard: AdminRoute,
    modulo: 'vitrine_digital',
    screen: pages('AdminVitrinesPage'),
  },
  {
    path: '/b2b/vitrine',
    guard: ClienteRoute,
    modulo: 'vitrine_digital',
    screen: pages('VitrineDashboardPage'),
  },
  {
    path: '/b2b/vitrine/setup',
    guard: ClienteRoute,
    modulo: 'vitrine_digital',
    screen: pages('VitrineSetupPage'),
  },
  {
    path: '/b2b/vitrine/produtos',
    guard: ClienteRoute,
    modulo: 'vitrine_digital',
    screen: pages('VitrineProductsPage'),
  },
  {
    path: '/b2b/vitrine/produtos-externos',
    guard: ClienteRoute,
    modulo: 'vitrine_digital',
    screen: pages('VitrineExternalProductsPage'),
  },
  {
    path: '/b2b/vitrine/pedidos',
    guard: ClienteRoute,
    modulo: 'vitrine_digital',
    screen: pages('VitrineOrdersPage'),
  },
  {
    path: '/b2b/vitrine/markup',
    guard: ClienteRoute,
    modulo: 'vitrine_digital',
    screen: pages('VitrineMarkupPage'),
  },
  {
    path: '/b2b/vitrine/promocoes',
    guard: ClienteRoute,
    modulo: 'vitrine_digital',
    screen: pages('VitrinePromotionsPage'),
  },
  {
    path: '/b2b/vitrine/configuracoes',
    guard: ClienteRoute,
    modulo: 'vitrine_digital',
    screen: pages('VitrineSettingsPage'),
  },
];
