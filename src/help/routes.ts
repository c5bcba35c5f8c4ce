import type { AppRoute } from '@/kit/page/appRoute';

export const helpRoutes: readonly AppRoute[] = [{ path: '/demo' }, { path: '/proposta-comercial' }];
