/*
 * Maps two addresses to their screens, both behind `ProtectedRoute`.
 */
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

/**
 * Imported on demand; the names asked for below must be exports of `./pages`.
 */
const reports = part(() => import('./pages'));

export const reportsRoutes: readonly AppRoute[] = [
  { path: '/metas', guard: ProtectedRoute, screen: reports('MetasPage') },
  { path: '/relatorios', guard: ProtectedRoute, screen: reports('RelatoriosPage') },
];
