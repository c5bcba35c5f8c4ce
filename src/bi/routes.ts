import type { AppRoute } from '@/kit/page/appRoute';
import { BiLoginGuard } from './components/BiLoginGuard';

export const biRoutes: readonly AppRoute[] = [{ path: '/bi', guard: BiLoginGuard, modulo: 'bi' }];
