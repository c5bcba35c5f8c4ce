/*
 * Maps the addresses of the visits area to guarded screens. Each screen is picked by name from one
 * of four parts, whose modules are brought in by dynamic import, so a renamed export has to be
 * renamed here as well.
 */
import { AdminRoute } from '@/access/components/AdminRoute';
import { ProtectedRoute } from '@/access/components/ProtectedRoute';
import type { AppRoute } from '@/kit/page/appRoute';
import { part } from '@/kit/page/part';

/**
 * The import sits inside a function, so this module can be evaluated without loading the screens;
 * loading begins when that function is called.
 */
const today = part(() => import('./screens/RoteiroPage'));
const territories = part(() => import('./territories/pages'));
const trade = part(() => import('./trade/pages'));
const planning = part(() => import('./plans/pages'));

/**
 * '/roteirizacao/novo' and '/roteirizacao/:id' share one screen, which tells them apart by the
 * missing id. React Router ranks a fixed segment above a parameter, so 'novo' isn't read as an id.
 */
export const visitsRoutes: readonly AppRoute[] = [
  { path: '/roteiro', guard: ProtectedRoute, screen: today('RoteiroPage') },
  {
    path: '/roteirizacao',
    guard: ProtectedRoute,
    modulo: 'roteirizacao',
    screen: planning('RoteirizacaoPage'),
  },
  {
    path: '/roteirizacao/novo',
    guard: ProtectedRoute,
    modulo: 'roteirizacao',
    screen: planning('RoteiroEditorPage'),
  },
  {
    path: '/roteirizacao/:id',
    guard: ProtectedRoute,
    modulo: 'roteirizacao',
    screen: planning('RoteiroEditorPage'),
  },
  { path: '/rezoneamento', guard: ProtectedRoute, screen: territories('RezoneamentoPage') },
  { path: '/rezoneamento/visual', guard: ProtectedRoute, screen: territories('RezoneamentoVisualPage') },
  { path: '/trade', guard: ProtectedRoute, modulo: 'trade_marketing', screen: trade('TradeHubPage') },
  {
    path: '/trade/clientes',
    guard: ProtectedRoute,
    modulo: 'trade_marketing',
    screen: trade('TradeClientesPage'),
  },
  {
    path: '/trade/clientes/:id',
    guard: ProtectedRoute,
    modulo: 'trade_marketing',
    screen: trade('TradeClientePage'),
  },
  {
    path: '/trade/clientes/:id/visitas',
    guard: ProtectedRoute,
    modulo: 'trade_marketing',
    screen: trade('TradeVisitasPage'),
  },
  {
    path: '/trade/clientes/:id/visita/:visitaId',
    guard: ProtectedRoute,
    modulo: 'trade_marketing',
    screen: trade('TradeVisitaPage'),
  },
  {
    path: '/trade/configuracoes',
    guard: AdminRoute,
    modulo: 'trade_marketing',
    screen: trade('TradeConfiguracoesPage'),
  },
];
