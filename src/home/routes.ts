/*
 * Puts the home screen at the root path, with ProtectedRoute as its guard.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { HomePage } from './screens/HomePage';

export const homeRoutes: readonly AppRoute[] = [{ path: '/', guard: ProtectedRoute, screen: HomePage }];
