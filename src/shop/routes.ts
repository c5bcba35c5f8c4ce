import { AdminRoute } from '@/access/components/AdminRoute';
import { ClienteRoute } from '@/access/components/ClienteRoute';
import type { AppRoute } from '@/kit/page/appRoute';

export const shopRoutes: readonly AppRoute[] = [
  { path: '/admin/vitrines', guard: AdminRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/setup', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/produtos', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/produtos-externos', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/pedidos', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/markup', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/promocoes', guard: ClienteRoute, modulo: 'vitrine_digital' },
  { path: '/b2b/vitrine/configuracoes', guard: ClienteRoute, modulo: 'vitrine_digital' },
];
