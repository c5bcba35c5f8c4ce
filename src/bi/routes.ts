/*
 * Registers the /bi route behind its login guard and imports its page through a dynamic import.
 */
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';
import { BiLoginGuard } from './components/BiLoginGuard';

const bi = part(() => import('./pages'));

export const biRoutes: readonly AppRoute[] = [
  { path: '/bi', guard: BiLoginGuard, modulo: 'bi', screen: bi('BiPage') },
];
