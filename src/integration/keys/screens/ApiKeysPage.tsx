/*
 * Lays out the page for API keys: the dialog for a new key among the page's actions, a card that
 * leads to `/external-db`, and tabs for the key list, the access log and the documentation. The
 * page holds no state and hands no data to these components, so a new key can't reach the list
 * through it.
 */
import { IconDatabaseImport } from '@tabler/icons-react';
import { ListCard } from '@/kit/lists/ListCard';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { AppPage } from '@/shell/components/AppPage';
import { ApiAccessLog } from '../components/ApiAccessLog';
import { ApiDocsCard } from '../components/ApiDocsCard';
import { ApiKeyList } from '../components/ApiKeyList';
import { CreateApiKeyDialog } from '../components/CreateApiKeyDialog';

export function ApiKeysPage() {
  return (
    <AppPage
      narrow
      title="API Pública"
      subtitle="Gerencie chaves de acesso para integrações externas"
      actions={<CreateApiKeyDialog />}
    >
      <ListCard
        title="Fontes de Dados"
        subtitle="Importe de bancos de dados, arquivos, APIs e webhooks"
        leading={<IconDatabaseImport size={22} aria-hidden />}
        to="/external-db"
      />

      <AddressTabs
        label="API Pública"
        tabs={[
          { id: 'keys', label: 'Chaves', content: <ApiKeyList /> },
          { id: 'logs', label: 'Logs de Acesso', content: <ApiAccessLog /> },
          { id: 'docs', label: 'Documentação', content: <ApiDocsCard /> },
        ]}
      />
    </AppPage>
  );
}
