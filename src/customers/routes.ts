import { AdminRoute } from '@/access/components/AdminRoute';
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';
import { ClienteSaudePage } from './health/screens/ClienteSaudePage';
import { ClientesPage } from './portfolio/screens/ClientesPage';
import { ProspeccaoPage } from './prospects/screens/ProspeccaoPage';

const approval = part(() => import('./prospects/screens/AprovacaoProspeccaoPage'));

export const customersRoutes: readonly AppRoute[] = [
  { path: '/clientes', guard: ProtectedRoute, screen: ClientesPage },
  { path: '/clientes/prospeccao', guard: ProtectedRoute, screen: ProspeccaoPage },
  { path: '/clientes/:id/saude', guard: ProtectedRoute, screen: ClienteSaudePage },
  {
    path: '/admin/aprovacoes-prospeccao',
    guard: AdminRoute,
    screen: approval('AprovacaoProspeccaoPage'),
  },
];
