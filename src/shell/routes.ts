/*
 * Registers the settings page behind ProtectedRoute; its import sits in a function, so it loads
 * only when called.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const settings = part(() => import('./screens/SettingsPage'));

export const shellRoutes: readonly AppRoute[] = [
  { path: '/configuracoes', guard: ProtectedRoute, screen: settings('SettingsPage') },
];
