import { ClienteRoute } from '@/access/components/ClienteRoute';
import type { AppRoute } from '@/kit/page/appRoute';

export const b2bRoutes: readonly AppRoute[] = [
  { path: '/b2b', guard: ClienteRoute, modulo: 'b2b' },
  { path: '/b2b/carrinho', guard: ClienteRoute, modulo: 'b2b' },
  { path: '/b2b/pedidos', guard: ClienteRoute, modulo: 'b2b' },
];
