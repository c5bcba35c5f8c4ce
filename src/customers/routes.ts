import { AdminRoute } from '@/access/components/AdminRoute';
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';
import { ClientesPage } from './portfolio/screens/ClientesPage';

const health = part(() => import('./health/screens/ClienteSaudePage'));
const prospects = part(() => import('./prospects/screens/ProspeccaoPage'));
const approval = part(() => import('./prospects/screens/AprovacaoProspeccaoPage'));

export const customersRoutes: readonly AppRoute[] = [
  { path: '/clientes', guard: ProtectedRoute, screen: ClientesPage },
  { path: '/clientes/prospeccao', guard: ProtectedRoute, screen: prospects('ProspeccaoPage') },
  { path: '/clientes/:id/saude', guard: ProtectedRoute, screen: health('ClienteSaudePage') },
  {
    path: '/admin/aprovacoes-prospeccao',
    guard: AdminRoute,
    screen: approval('AprovacaoProspeccaoPage'),
  },
];
