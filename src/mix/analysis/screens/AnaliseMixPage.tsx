/*
 * Shows the mix analysis in two tabs, one for the monthly indicators and one for the coverage by
 * customer. The settings are read first, and QueryState hands them to the function that decides
 * what to draw: the tabs while moduloAtivo is set, otherwise a card saying that the module is off,
 * with a hint on where to turn it on. The indicators tab gets the loaded settings as a prop, while
 * the coverage tab takes none.
 */
import { IconChartDonut, IconChartPie, IconUsers } from '@tabler/icons-react';
import { AdminHint } from '@/access/components/AdminHint';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { useMixComercialConfig } from '@/mix/data/mixSettings';
import { AppPage } from '@/shell/components/AppPage';
import { CoberturaMixTab } from '../components/CoberturaMixTab';
import { MixKpisTab } from '../components/MixKpisTab';

/** How good what is sold is: by month, and by customer. */
export function AnaliseMixPage() {
  // Both tabs wait for this answer: neither is created while the settings load or while the module
  // is off.
  const config = useMixComercialConfig();
  return (
    <AppPage title="Análise de Mix" subtitle="Indicadores de qualidade de venda" back="/">
      <QueryState query={config}>
        {(settings) =>
          settings.moduloAtivo ? (
            <AddressTabs
              label="Análise de Mix"
              tabs={[
                {
                  id: 'kpis',
                  label: 'KPIs & Distribuição',
                  icon: IconChartPie,
                  content: <MixKpisTab settings={settings} />,
                },
                { id: 'cobertura', label: 'Cobertura de Mix', icon: IconUsers, content: <CoberturaMixTab /> },
              ]}
            />
          ) : (
            <MessageCard
              icon={IconChartDonut}
              tone="warning"
              title="Mix Comercial desativado"
              text={
                <>
                  O módulo de Mix Comercial está desativado.{' '}
                  <AdminHint
                    ask="Solicite a um administrador que o ative nas configurações."
                    deed="Ativar o Mix Comercial"
                    to="/admin?section=mix-comercial"
                  />
                </>
              }
            />
          )
        }
      </QueryState>
    </AppPage>
  );
}
