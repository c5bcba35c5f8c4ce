import type { AppRoute } from '@/kit/page/appRoute';

/** Opened by people who may become customers, in the app of the visitors. */
export const salesMaterialRoutes: readonly AppRoute[] = [{ path: '/demo' }, { path: '/proposta-comercial' }];
