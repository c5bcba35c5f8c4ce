import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const salesMaterial = part(() => import('./salesMaterial/pages'));

/** Opened by people who may become customers, in the app of the visitors. */
export const salesMaterialRoutes: readonly AppRoute[] = [
  { path: '/demo', screen: salesMaterial('CommercialPresentationPage') },
  { path: '/proposta-comercial', screen: salesMaterial('CommercialProposalPage') },
];
