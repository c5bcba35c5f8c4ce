import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { SettingsPage } from './screens/SettingsPage';

export const shellRoutes: readonly AppRoute[] = [
  { path: '/configuracoes', guard: ProtectedRoute, screen: SettingsPage },
];
