import type { AppRoute } from '@/kit/page/appRoute';

export const superadminRoutes: readonly AppRoute[] = [{ path: '/super-admin' }];
