/*
 * Puts the trade settings on one page as three tabs, each with a component of its own; the page
 * itself holds no state and passes the fixed tab list to AddressTabs.
 */
import { AddressTabs } from '@/kit/page/AddressTabs';
import { AtividadesTab } from '../components/AtividadesTab';
import { ParametrosTab } from '../components/ParametrosTab';
import { PromotoresTab } from '../components/PromotoresTab';
import { TradeLayout } from '../components/TradeLayout';

const tabs = [
  { id: 'parametros', label: 'Parâmetros', content: <ParametrosTab /> },
  { id: 'atividades', label: 'Atividades', content: <AtividadesTab /> },
  { id: 'promotores', label: 'Promotores', content: <PromotoresTab /> },
];

export const TradeConfiguracoesPage = () => (
  <TradeLayout title="Configurações" back="/trade">
    <AddressTabs label="Configurações do trade" tabs={tabs} />
  </TradeLayout>
);
