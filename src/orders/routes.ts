/*
 * Ties the order paths to a guard and a screen, where each screen is picked by its export name
 * from a dynamically imported module. The import calls sit inside functions, so loading this table
 * doesn't itself load the screens. The export path is guarded by AdminRoute, the others by
 * ProtectedRoute.
 */
import { AdminRoute } from '@/access/components/AdminRoute';
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const list = part(() => import('./backoffice/list/screens/PedidosPage'), { ofTheDay: true });
const tickets = part(() => import('./backoffice/tickets/pages'));
const approval = part(() => import('./backoffice/approval/screens/AprovacaoPedidosPage'));
const erp = part(() => import('./backoffice/erp/screens/ExportacaoErpPage'));

export const ordersRoutes: readonly AppRoute[] = [
  { path: '/pedidos', guard: ProtectedRoute, screen: list('PedidosPage') },
  { path: '/operacoes', guard: ProtectedRoute, screen: tickets('CentralPendenciasPage') },
  { path: '/operacoes/gerencial', guard: ProtectedRoute, screen: tickets('PainelGerencialPendenciasPage') },
  { path: '/aprovacao-pedidos', guard: ProtectedRoute, screen: approval('AprovacaoPedidosPage') },
  { path: '/exportacao-erp', guard: AdminRoute, screen: erp('ExportacaoErpPage') },
];
