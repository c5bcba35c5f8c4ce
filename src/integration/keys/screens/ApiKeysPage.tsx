import { Button } from '@mantine/core';
import { IconDatabaseImport } from '@tabler/icons-react';
import { Link } from 'react-router';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { useHasScreen } from '@/kit/page/ScreenLink';
import { AppPage } from '@/shell/components/AppPage';
import { ApiAccessLog } from '../components/ApiAccessLog';
import { ApiDocsCard } from '../components/ApiDocsCard';
import { ApiKeyList } from '../components/ApiKeyList';
import { CreateApiKeyDialog } from '../components/CreateApiKeyDialog';

export function ApiKeysPage() {
  const hasScreen = useHasScreen();
  return (
    <AppPage
      narrow
      title="API Pública"
      subtitle="Gerencie chaves de acesso para integrações externas"
      actions={
        <>
          {hasScreen('/external-db') && (
            <Button
              component={Link}
              to="/external-db"
              variant="subtle"
              leftSection={<IconDatabaseImport size={18} aria-hidden />}
            >
              Fontes de Dados
            </Button>
          )}
          <CreateApiKeyDialog />
        </>
      }
    >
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
