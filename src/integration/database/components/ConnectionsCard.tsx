/*
 * Lists the saved connections to the outside database and lets the user create, edit, activate,
 * delete and test them. The stored configs come from a hook used here, while the test outcome
 * lives in the database object passed in from above. Because that outcome belongs to the
 * connection it was obtained with, the card calls database.forget after a save, an activation or
 * the deletion of the active config. A banner above the list shows the outcome of the last test
 * or, before one, the active connection.
 */
import { ActionIcon, Alert, Badge, Button, Code, Group, Text } from '@mantine/core';
import {
  IconClock,
  IconDatabase,
  IconPencil,
  IconPlugConnected,
  IconPlus,
  IconTrash,
} from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { ExternalDbConfigDialog } from '../../components/ExternalDbConfigDialog';
import { type ExternalDbConfig, useExternalDbConfigs } from '../../data/externalDbConfigs';
import { scheduleBadge } from '../../rules/schedule';
import { ClearButtons } from './ClearButtons';
import type { OutsideDatabase } from './useOutsideDatabase';
import type { SyncPanel } from './useSyncPanel';

export function ConnectionsCard({ database, sync }: { database: OutsideDatabase; sync: SyncPanel }) {
  const connections = useExternalDbConfigs();
  const { query, activeConfig } = connections;
  // Null means that the dialog creates a new config; otherwise it holds the one to edit.
  const [editing, setEditing] = useState<ExternalDbConfig | null>(null);
  // Kept apart from editing, because null there already stands for a new config and can't also
  // mean closed.
  const [isOpen, setIsOpen] = useState(false);
  const edit = (config: ExternalDbConfig | null) => {
    setEditing(config);
    setIsOpen(true);
  };
  return (
    <Section
      title="Configuração do Banco"
      description="Configure os dados de conexão com o banco de dados externo"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
          Nova Configuração
        </Button>
      }
    >
      <ConnectionState database={database} active={activeConfig} />
      <QueryState
        query={query}
        empty={{
          icon: IconDatabase,
          title: 'Nenhuma configuração cadastrada.',
          text: 'Crie uma nova configuração para conectar ao banco externo.',
        }}
      >
        {(configs) => (
          <DataTable
            label="Conexões"
            rows={configs}
            rowKey={({ id }) => id}
            columns={[
              { key: 'nome', title: 'Nome', isMain: true, cell: ({ nome }) => nome },
              { key: 'host', title: 'Host', cell: ({ host, port }) => `${host}:${port}` },
              { key: 'banco', title: 'Banco', cell: ({ database_name }) => database_name },
              {
                key: 'agendamento',
                title: 'Agendamento',
                // A config for which scheduleBadge gives nothing shows a dash, so the cell is
                // never blank.
                cell: (config) => {
                  const badge = scheduleBadge(config);
                  return badge ? (
                    <Badge variant="light" leftSection={<IconClock size={12} aria-hidden />}>
                      {badge}
                    </Badge>
                  ) : (
                    '—'
                  );
                },
              },
              {
                key: 'status',
                title: 'Status',
                cell: ({ ativo }) => (
                  <StatusPill
                    size="sm"
                    tone={ativo ? 'success' : 'neutral'}
                    label={ativo ? 'Ativo' : 'Inativo'}
                  />
                ),
              },
              {
                key: 'acoes',
                title: 'Ações',
                onPhone: 'wide',
                // The row's actions share this card's connections object, so an activation started
                // in one row also locks the activate buttons of the others.
                cell: (config) => (
                  <ConnectionDeeds
                    config={config}
                    connections={connections}
                    onEdit={edit}
                    onOther={database.forget}
                  />
                ),
              },
            ]}
          />
        )}
      </QueryState>
      <div className={parts.toolbar}>
        <Button
          variant="default"
          leftSection={<IconPlugConnected size={18} aria-hidden />}
          title={activeConfig ? 'Testar conexão com o banco' : 'Ative uma configuração primeiro'}
          disabled={!activeConfig || database.loading}
          onClick={() => void database.runTest()}
        >
          {database.loading ? 'Testando...' : 'Testar Conexão'}
        </Button>
        <ClearButtons connections={connections} sync={sync} />
      </div>
      <ExternalDbConfigDialog
        open={isOpen}
        onOpenChange={setIsOpen}
        config={editing}
        isSaving={connections.isSaving}
        onSave={async (config) => {
          // The order matters: forget runs only once the save has succeeded. If saveConfig
          // rejects, forget is skipped and the rejection goes on to the dialog that called onSave.
          // It runs after any successful save, whether or not the edited config is the active one.
          await connections.saveConfig(config);
          database.forget();
        }}
      />
    </Section>
  );
}

type StateProps = { database: OutsideDatabase; active: ExternalDbConfig | null };

/**
 * Picks one banner at most, and the order of the checks decides which: a failed test first, then
 * the details of a successful one, then the plain line for the active connection.
 */
function ConnectionState({ database: { test, error }, active }: StateProps) {
  if (test.status === 'error')
    return (
      <Alert color="red" title="Falha na conexão" role="alert">
        {error || 'Verifique a connection string configurada'}
      </Alert>
    );
  // Filled by a test that reached the server; the database name and server time shown come from
  // its answer and not from the stored config.
  if (test.info)
    return (
      <Alert color="green" title="Conexão estabelecida!" role="status">
        <Code>
          DB: {test.info.database} · {test.info.server_time}
        </Code>
      </Alert>
    );
  // The plain line is for the idle state only. While a test is under way, or when no config is
  // active, nothing is shown, so the text never stands beside a test that is still running.
  if (!active || test.status !== 'idle') return null;
  return (
    <Text c="var(--success)">
      Conexão ativa: <b>{active.nome}</b> ({active.host}:{active.port}/{active.database_name})
    </Text>
  );
}

type DeedsProps = {
  config: ExternalDbConfig;
  connections: ReturnType<typeof useExternalDbConfigs>;
  onEdit: (config: ExternalDbConfig) => void;
  /** Once the one in use is another, or none. */
  onOther: () => void;
};

/**
 * Holds one row's buttons. Activation and deletion are handed an onSuccess callback, so onOther is
 * not called when the write fails.
 */
function ConnectionDeeds({ config, connections, onEdit, onOther }: DeedsProps) {
  // isActivating is true for any row's activation and disables the button in all of them, which
  // keeps two activations from overlapping; activatingId tells which single row reads
  // "Ativando...".
  const { setActiveConfig, deleteConfig, isActivating, activatingId } = connections;
  async function askToDelete() {
    const isSure = await confirmDeletion({ title: 'Excluir configuração?', message: config.nome });
    // Deleting an inactive config leaves the connection in use untouched, so the test outcome
    // still holds and onOther is skipped. Only the loss of the active one calls it.
    if (isSure) deleteConfig(config.id, { onSuccess: () => config.ativo && onOther() });
  }
  return (
    <Group gap="xs" wrap="nowrap" className={parts.line}>
      <Button
        size="xs"
        variant={config.ativo ? 'filled' : 'default'}
        color={config.ativo ? 'green' : undefined}
        title={config.ativo ? 'Configuração ativa' : 'Ativar esta conexão (desativa as outras)'}
        disabled={config.ativo || isActivating}
        onClick={() => setActiveConfig(config.id, { onSuccess: onOther })}
      >
        {config.ativo ? 'Ativo' : activatingId === config.id ? 'Ativando...' : 'Ativar'}
      </Button>
      <ActionIcon variant="subtle" aria-label={`Editar ${config.nome}`} onClick={() => onEdit(config)}>
        <IconPencil size={18} aria-hidden />
      </ActionIcon>
      <ActionIcon variant="subtle" color="red" aria-label={`Excluir ${config.nome}`} onClick={askToDelete}>
        <IconTrash size={18} aria-hidden />
      </ActionIcon>
    </Group>
  );
}
