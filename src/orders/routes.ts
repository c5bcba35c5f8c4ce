import { AdminRoute } from '@/access/components/AdminRoute';
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';
import { AprovacaoPedidosPage } from './backoffice/approval/screens/AprovacaoPedidosPage';
import { PedidosPage } from './backoffice/list/screens/PedidosPage';
import { CentralPendenciasPage } from './backoffice/tickets/screens/CentralPendenciasPage';
import { PainelGerencialPendenciasPage } from './backoffice/tickets/screens/PainelGerencialPendenciasPage';

const erp = part(() => import('./backoffice/erp/screens/ExportacaoErpPage'));

export const ordersRoutes: readonly AppRoute[] = [
  { path: '/pedidos', guard: ProtectedRoute, screen: PedidosPage },
  { path: '/operacoes', guard: ProtectedRoute, screen: CentralPendenciasPage },
  { path: '/operacoes/gerencial', guard: ProtectedRoute, screen: PainelGerencialPendenciasPage },
  { path: '/aprovacao-pedidos', guard: ProtectedRoute, screen: AprovacaoPedidosPage },
  { path: '/exportacao-erp', guard: AdminRoute, screen: erp('ExportacaoErpPage') },
];
