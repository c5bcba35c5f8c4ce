import type { AppRoute } from '@/kit/page/appRoute';

/** Opened by shoppers, in the app of the visitors. */
export const storefrontRoutes: readonly AppRoute[] = [
  { path: '/loja/:slug' },
  { path: '/loja/:slug/carrinho' },
  { path: '/loja/:slug/checkout' },
  { path: '/loja/:slug/pedido/:pedidoId' },
  { path: '/loja/:slug/meus-pedidos' },
];
