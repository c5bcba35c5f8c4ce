/*
 * Builds the data sources page as a frame with one tab for each way data comes in, plus custom
 * fields, the queue and the run history. The database tab is put together on each render because
 * it depends on two hooks. The remaining tabs are a constant list appended after it, and each
 * brings its own content component.
 */
import {
  IconApi,
  IconDatabase,
  IconFileSpreadsheet,
  IconForms,
  IconHistory,
  IconListCheck,
  IconWebhook,
} from '@tabler/icons-react';
import { CamposPersonalizadosAdmin } from '@/customers/customFields/components/CamposPersonalizadosAdmin';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { PageFrame } from '@/kit/page/PageFrame';
import { Section } from '@/kit/page/Section';
import { EnteredCompanyBanner } from '@/shell/components/EnteredCompanyBanner';
import { ApiSourcesTab } from '../api/components/ApiSourcesTab';
import { DatabaseTab } from '../database/components/DatabaseTab';
import { useOutsideDatabase } from '../database/components/useOutsideDatabase';
import { useSyncPanel } from '../database/components/useSyncPanel';
import { FilesTab } from '../files/components/FilesTab';
import { SyncHistoryTab } from '../runs/components/SyncHistoryTab';
import { SyncQueueTab } from '../runs/components/SyncQueueTab';
import { WebhooksTab } from '../webhooks/components/WebhooksTab';

/** Everything that fills the company's tables from outside. */
export function DataSourcesPage() {
  // Both hooks run in the page and reach DatabaseTab as props, so their state belongs to the page
  // and not to the tab's content.
  const database = useOutsideDatabase();
  const sync = useSyncPanel();
  // The database tab comes first, and the spread keeps the order of the constant below. An entry
  // that needs values from the page has to be built here, as this one is.
  return (
    <PageFrame
      title="Fontes de Dados"
      subtitle="Gerencie conexões com bancos de dados, arquivos e APIs para importar dados"
      back="/api-keys"
    >
      <EnteredCompanyBanner />
      <AddressTabs
        label="Fontes de Dados"
        tabs={[
          {
            id: 'database',
            label: 'Banco de Dados',
            icon: IconDatabase,
            content: <DatabaseTab database={database} sync={sync} />,
          },
          ...tabs,
        ]}
      />
    </PageFrame>
  );
}

/**
 * Declared after the component that uses it, which works because the page reads it on render, when
 * the module has been evaluated in full. The elements are created once and reused between renders,
 * so they can't take props from the page. Give each entry an id of its own, different from
 * 'database' as well, since that one joins the same list.
 */
const tabs = [
  {
    id: 'campos-custom',
    label: 'Campos Personalizados',
    icon: IconForms,
    content: <CamposPersonalizadosAdmin />,
  },
  { id: 'files', label: 'Arquivos', icon: IconFileSpreadsheet, content: <FilesTab /> },
  {
    id: 'api',
    label: 'APIs',
    icon: IconApi,
    content: (
      <Section
        title="Fontes de API REST"
        description="Configure endpoints REST para consumir dados de APIs externas"
      >
        <ApiSourcesTab />
      </Section>
    ),
  },
  {
    id: 'webhooks',
    label: 'Webhooks',
    icon: IconWebhook,
    content: (
      <Section title="Webhooks">
        <WebhooksTab />
      </Section>
    ),
  },
  {
    id: 'queue',
    label: 'Fila',
    icon: IconListCheck,
    content: (
      <Section
        title="Fila de Sincronização"
        description="Acompanhe os jobs de sincronização na fila com controle de concorrência"
      >
        <SyncQueueTab />
      </Section>
    ),
  },
  {
    id: 'logs',
    label: 'Sincronização',
    icon: IconHistory,
    content: (
      <Section
        title="Logs de Sincronização"
        description="Histórico detalhado de todas as sincronizações realizadas"
      >
        <SyncHistoryTab />
      </Section>
    ),
  },
];
