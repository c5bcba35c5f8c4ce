/*
 * Ties five storefront addresses under `/loja/:slug` to screens named by their exports in
 * `./pages`, a module reached through a dynamic import so that this list needs no static one.
 */
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const pages = part(() => import('./pages'));

/** Opened by shoppers, in the app of the visitors. */
export const storefrontRoutes: readonly AppRoute[] = [
  { path: '/loja/:slug', screen: pages('LojaPage') },
  { path: '/loja/:slug/carrinho', screen: pages('LojaCartPage') },
  { path: '/loja/:slug/checkout', screen: pages('LojaCheckoutPage') },
  { path: '/loja/:slug/pedido/:pedidoId', screen: pages('LojaOrderPage') },
  { path: '/loja/:slug/meus-pedidos', screen: pages('LojaOrdersPage') },
];
