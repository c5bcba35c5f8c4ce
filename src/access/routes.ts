import type { AppRoute } from '@/kit/page/appRoute';
import { ProtectedRoute } from './components/ProtectedRoute';
import { VendedoresPage } from './people/screens/VendedoresPage';
import { AguardandoAprovacaoPage } from './screens/AguardandoAprovacaoPage';
import { AuthPage } from './screens/AuthPage';
import { NotFoundPage } from './screens/NotFoundPage';

export const accessRoutes: readonly AppRoute[] = [
  { path: '/auth', screen: AuthPage },
  { path: '/aguardando-aprovacao', screen: AguardandoAprovacaoPage },
  { path: '/vendedores', guard: ProtectedRoute, screen: VendedoresPage },
  { path: '*', screen: NotFoundPage },
];
