import { installAutoPagination } from '@/backend/autoPagination';
import { publicClient } from '@/backend/publicClient';
import { readShopEarly } from '@/shop/storefront/data/shopRows';

installAutoPagination(publicClient);

// This small script runs long before the page is drawn: the shop's screens and rows come side by side.
const [, shop] = /^\/loja\/([\w-]+)(?:\/carrinho|\/checkout)?\/?$/.exec(location.pathname) ?? [];
if (shop) {
  readShopEarly(shop);
  void import('@/shop/storefront/pages');
}

const start = () => void import('./start');
if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', start);
else start();
