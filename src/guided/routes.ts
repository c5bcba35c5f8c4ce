import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';

export const guidedRoutes: readonly AppRoute[] = [{ path: '/acoes', guard: ProtectedRoute }];
