/*
 * Puts the pricing screens together as one page, handing a fixed list of tabs to AddressTabs
 * inside the common page frame. Each tab's component does its own work and gets no props from
 * here.
 */
import {
  IconCalculator,
  IconChecklist,
  IconLayoutDashboard,
  IconReceiptTax,
  IconTags,
} from '@tabler/icons-react';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { AppPage } from '@/shell/components/AppPage';
import { PriceSimulatorTab } from '../components/PriceSimulatorTab';
import { PricingAprovacoesTab } from '../components/PricingAprovacoesTab';
import { PricingDashboardTab } from '../components/PricingDashboardTab';
import { PricingFiscalTab } from '../components/PricingFiscalTab';
import { PricingTabelasTab } from '../components/PricingTabelasTab';

/**
 * Built once outside the component, so the list keeps its identity between renders. An element
 * here is only a description; its component mounts when React renders it.
 */
const tabs = [
  { id: 'dashboard', label: 'Dashboard', icon: IconLayoutDashboard, content: <PricingDashboardTab /> },
  { id: 'simulador', label: 'Simulador', icon: IconCalculator, content: <PriceSimulatorTab /> },
  { id: 'tabelas', label: 'Tabelas', icon: IconTags, content: <PricingTabelasTab /> },
  { id: 'fiscal', label: 'Fiscal', icon: IconReceiptTax, content: <PricingFiscalTab /> },
  { id: 'aprovacoes', label: 'Aprovações', icon: IconChecklist, content: <PricingAprovacoesTab /> },
];

export const PricingEnginePage = () => (
  <AppPage title="Pricing Engine" subtitle="Gestão de custos, margens e tabelas de preço" back="/">
    <AddressTabs label="Pricing Engine" tabs={tabs} />
  </AppPage>
);
