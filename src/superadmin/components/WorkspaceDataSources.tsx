/*
 * Gathers the ways of bringing outside data into one company under a set of tabs, passing the
 * tenant id down to the panels that need it. The database tab stacks its cards in working order:
 * the connection, the saved queries, the sync of tables, then the schedule. Those queries are also
 * offered as sources when a table is mapped in the sync card, which links the two. The file tab
 * holds just a note saying where the import is done. No state is kept here, so the panels share
 * nothing through this component except the id.
 */
import { Stack, Text } from '@mantine/core';
import { IconApi, IconDatabase, IconFileSpreadsheet, IconHistory, IconWebhook } from '@tabler/icons-react';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { Section } from '@/kit/page/Section';
import { WorkspaceApiSourcesPanel } from './WorkspaceApiSourcesPanel';
import { WorkspaceCustomSqlCard } from './WorkspaceCustomSqlCard';
import { WorkspaceExternalDbCard } from './WorkspaceExternalDbCard';
import { WorkspaceScheduleCard } from './WorkspaceScheduleCard';
import { WorkspaceSyncCard } from './WorkspaceSyncCard';
import { WorkspaceSyncLogsCard } from './WorkspaceSyncLogsCard';
import { WorkspaceWebhooksPanel } from './WorkspaceWebhooksPanel';

/**
 * The id is required, so a caller has to have a company chosen before rendering this.
 */
type Props = { tenantId: string };

/** What fills one company's tables from outside. */
export const WorkspaceDataSources = ({ tenantId }: Props) => (
  <Section
    plain
    title="Fontes de Dados"
    description="Gerencie conexões com bancos de dados, arquivos e APIs para importar dados"
  >
    <AddressTabs
      label="Fontes de Dados"
      param="fonte"
      tabs={[
        {
          id: 'database',
          label: 'Banco de Dados',
          icon: IconDatabase,
          content: (
            <Stack gap="lg">
              <WorkspaceExternalDbCard tenantId={tenantId} />
              <WorkspaceCustomSqlCard tenantId={tenantId} />
              <WorkspaceSyncCard tenantId={tenantId} />
              <WorkspaceScheduleCard tenantId={tenantId} />
            </Stack>
          ),
        },
        {
          id: 'files',
          label: 'Arquivos',
          icon: IconFileSpreadsheet,
          content: (
            <Section
              title="Importar Arquivos CSV/TXT"
              description="Faça upload de arquivos CSV com mapeamento de campos para importar dados diretamente"
            >
              <Text c="dimmed">
                A importação de arquivos CSV está disponível no painel administrativo do tenant via modo de
                impersonação.
              </Text>
            </Section>
          ),
        },
        {
          id: 'api',
          label: 'APIs',
          icon: IconApi,
          content: <WorkspaceApiSourcesPanel tenantId={tenantId} />,
        },
        {
          id: 'webhooks',
          label: 'Webhooks',
          icon: IconWebhook,
          content: <WorkspaceWebhooksPanel tenantId={tenantId} />,
        },
        {
          id: 'logs',
          label: 'Sincronização',
          icon: IconHistory,
          content: <WorkspaceSyncLogsCard tenantId={tenantId} />,
        },
      ]}
    />
  </Section>
);
