/*
 * Maps the customer paths to their screens, each behind a guard. The dynamic imports sit inside
 * functions, so a page's code is not fetched by loading this list. Screens are picked by export
 * name, which must change here when the export is renamed.
 */
import { AdminRoute } from '@/access/components/AdminRoute';
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const portfolio = part(() => import('./portfolio/screens/ClientesPage'), { ofTheDay: true });
const health = part(() => import('./health/screens/ClienteSaudePage'));
const prospects = part(() => import('./prospects/screens/ProspeccaoPage'));
const approval = part(() => import('./prospects/screens/AprovacaoProspeccaoPage'));

export const customersRoutes: readonly AppRoute[] = [
  { path: '/clientes', guard: ProtectedRoute, screen: portfolio('ClientesPage') },
  { path: '/clientes/prospeccao', guard: ProtectedRoute, screen: prospects('ProspeccaoPage') },
  { path: '/clientes/:id/saude', guard: ProtectedRoute, screen: health('ClienteSaudePage') },
  {
    path: '/admin/aprovacoes-prospeccao',
    guard: AdminRoute,
    screen: approval('AprovacaoProspeccaoPage'),
  },
];
