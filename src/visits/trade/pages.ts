export { TradeClientePage } from '@/visits/trade/screens/TradeClientePage';
export { TradeClientesPage } from '@/visits/trade/screens/TradeClientesPage';
export { TradeConfiguracoesPage } from '@/visits/trade/screens/TradeConfiguracoesPage';
export { TradeHubPage } from '@/visits/trade/screens/TradeHubPage';
export { TradeVisitaPage } from '@/visits/trade/screens/TradeVisitaPage';
export { TradeVisitasPage } from '@/visits/trade/screens/TradeVisitasPage';
