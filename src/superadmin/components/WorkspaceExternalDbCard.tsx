/*
 * Manages the connection settings for a company's external database and tests the connection on
 * request. The record list stores and edits the configurations, with a pair of conversions between
 * the form's shape and the table's columns. The test button is enabled once a configuration is
 * active, and the area below the list shows either the last test's outcome or the active
 * connection.
 */
import { Alert, Button, Text } from '@mantine/core';
import { IconPlugConnected } from '@tabler/icons-react';
import { useState } from 'react';
import { scheduleBadge } from '@/integration/rules/schedule';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordList } from '@/kit/records/RecordList';
import { activeColumn, nameColumn } from '@/kit/records/recordCells';
import { explainFailure } from '@/shared/errors';
import type { RecordField } from '@/shared/recordForm';
import { workspaceExternalDbs } from '../data/workspaceRecords';
import { useTestWorkspaceConnection } from '../data/workspaceSync';

/**
 * This is the form's shape, not the table's: the port is text because it is typed in a text field,
 * and ssl is a switch where the column holds a mode.
 */
const defaults = {
  nome: '',
  host: '',
  port: '5432',
  database_name: '',
  username: '',
  password: '',
  ssl: false,
};

/**
 * A function and not a constant because the password's placeholder depends on whether a stored row
 * is being edited. The port drops everything but digits as it is typed, so '54a32' becomes '5432'.
 */
const fieldsFor = (isStored: boolean): readonly RecordField<typeof defaults>[] => [
  { name: 'nome', label: 'Nome', kind: 'text' },
  { name: 'host', label: 'Host', kind: 'text', half: true },
  { name: 'port', label: 'Porta', kind: 'text', half: true, toForm: (text) => text.replace(/\D/g, '') },
  { name: 'database_name', label: 'Database', kind: 'text' },
  { name: 'username', label: 'Username', kind: 'text', half: true },
  {
    name: 'password',
    label: 'Password',
    kind: 'text',
    type: 'password',
    half: true,
    placeholder: isStored ? 'Deixe vazio para manter' : undefined,
  },
  { name: 'ssl', label: 'SSL', kind: 'switch' },
];

/**
 * Turns the form into columns. The switch itself is taken out of the rest, since only ssl_mode is
 * stored. A port that is blank or '0' gives the number 0, which is falsy, so 5432 is used; '6432'
 * is stored as 6432.
 */
const columnsOf = ({ ssl, port, ...form }: typeof defaults) => ({
  ...form,
  port: Number(port) || Number(defaults.port),
  ssl_mode: ssl ? 'require' : 'disable',
});

/**
 * Editing reverses columnsOf: the port becomes text again and the switch is on for the mode
 * 'require' alone, so any other stored mode appears as off. The stored password is overridden and
 * therefore not brought into the field.
 */
export function WorkspaceExternalDbCard({ tenantId }: { tenantId: string }) {
  const query = workspaceExternalDbs.useAll(tenantId);
  const remove = workspaceExternalDbs.useDelete(tenantId);
  const test = useTestWorkspaceConnection(tenantId);
  const [tested, setTested] = useState<{ isOk: boolean; text: string } | null>(null);
  // The first active row, or undefined while the list loads or none is active; the test button is
  // then disabled and its tooltip asks for one to be activated.
  const active = query.data?.find(({ ativo }) => ativo);

  function testConnection() {
    // Removes the previous outcome first, so an old success is not read as the answer to the test
    // now running.
    setTested(null);
    // Sends no configuration along: the active row found above enables the button but is not
    // passed to the test, which knows only the tenant.
    test.mutate(undefined, {
      onSuccess: (reply) => {
        // The reply counts as good only with both a success flag and a first row. A success with
        // an empty data list is shown as a failure, with the general text if the reply names no
        // error.
        const [found] = reply?.data ?? [];
        setTested(
          reply?.success && found
            ? { isOk: true, text: `DB: ${found.database} · ${found.server_time}` }
            : { isOk: false, text: reply?.error || 'Falha na conexão' },
        );
      },
      // Handles requests that fail outright; a reply that arrives and reports a failure is dealt
      // with in onSuccess.
      onError: (error) => setTested({ isOk: false, text: explainFailure(error) }),
    });
  }

  return (
    <>
      <RecordList
        title="Configuração do Banco"
        description="Configure os dados de conexão com o banco de dados externo"
        newLabel="Nova Configuração"
        query={query}
        nameOf={({ nome }) => nome}
        headActions={
          <Button
            variant="default"
            leftSection={<IconPlugConnected size={18} aria-hidden />}
            title={active ? 'Testar conexão com o banco' : 'Ative uma configuração primeiro'}
            disabled={!active || test.isPending}
            onClick={testConnection}
          >
            {test.isPending ? 'Testando...' : 'Testar Conexão'}
          </Button>
        }
        empty={{
          title:
            'Nenhuma configuração cadastrada. Crie uma nova configuração para conectar ao banco externo.',
        }}
        columns={[
          nameColumn(),
          { key: 'host', title: 'Host', cell: ({ host, port }) => `${host}:${port}` },
          { key: 'banco', title: 'Banco', cell: ({ database_name }) => database_name },
          { key: 'agenda', title: 'Agendamento', cell: (config) => scheduleBadge(config) ?? '—' },
          activeColumn(),
        ]}
        deletion={{
          title: 'Confirmar exclusão',
          message: 'Tem certeza que deseja remover este banco externo?',
          remove: ({ id }) => remove.mutate({ id }),
        }}
        dialog={({ editing, ...state }) => (
          <RecordDialog
            {...state}
            titles={['Nova Configuração de Banco', 'Editar Configuração de Banco']}
            submitLabels={['Salvar', 'Salvar']}
            fields={fieldsFor(!!editing)}
            defaults={defaults}
            stored={
              editing && {
                ...editing,
                port: String(editing.port),
                password: '',
                ssl: editing.ssl_mode === 'require',
              }
            }
            toColumns={columnsOf}
            writes={workspaceExternalDbs.writesOf(tenantId)}
          />
        )}
      />
      {tested ? (
        <Alert
          color={tested.isOk ? 'green' : 'red'}
          title={tested.isOk ? 'Conexão estabelecida!' : 'Falha na conexão'}
        >
          {tested.text}
        </Alert>
      ) : (
        active && (
          <Text c="dimmed">
            Conexão ativa: <b>{active.nome}</b> ({active.host}:{active.port}/{active.database_name})
          </Text>
        )
      )}
    </>
  );
}
