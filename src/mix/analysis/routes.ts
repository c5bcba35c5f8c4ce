/*
 * Registers the mix analysis page under its path, behind ProtectedRoute, with its code loaded by a
 * dynamic import.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

const mix = part(() => import('./pages'));

export const mixAnalysisRoutes: readonly AppRoute[] = [
  { path: '/analise-mix', guard: ProtectedRoute, modulo: 'mix_comercial', screen: mix('AnaliseMixPage') },
];
