/*
 * Lists the paths of the access area with their screens; only the `/vendedores` entry carries a
 * guard, and `*` stands for paths that no other entry matches.
 */
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';
import { ProtectedRoute } from './components/ProtectedRoute';
import { AguardandoAprovacaoPage } from './screens/AguardandoAprovacaoPage';
import { AuthPage } from './screens/AuthPage';
import { NotFoundPage } from './screens/NotFoundPage';

/**
 * Imported dynamically, so this page can load apart from the screens imported directly above.
 */
const people = part(() => import('./people/screens/VendedoresPage'));

export const accessRoutes: readonly AppRoute[] = [
  { path: '/auth', screen: AuthPage },
  { path: '/aguardando-aprovacao', screen: AguardandoAprovacaoPage },
  { path: '/vendedores', guard: ProtectedRoute, screen: people('VendedoresPage') },
  { path: '*', screen: NotFoundPage },
];
