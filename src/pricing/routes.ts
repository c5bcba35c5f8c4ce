import { AdminRoute } from '@/access/components/AdminRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const pricing = part(() => import('./pages'));

export const pricingRoutes: readonly AppRoute[] = [
  { path: '/inteligencia-preditiva', guard: AdminRoute, screen: pricing('InteligenciaPreditivaPage') },
  { path: '/ml-credentials', guard: AdminRoute, screen: pricing('MlCredentialsPage') },
  {
    path: '/sales-intelligence',
    guard: AdminRoute,
    modulo: 'sales_intelligence',
    screen: pricing('SalesIntelligencePage'),
  },
  { path: '/pricing', guard: AdminRoute, modulo: 'pricing', screen: pricing('PricingEnginePage') },
];
