/*
 * Edits the connection to an external database together with its sync schedule, and can test the
 * typed values without saving them. One form object holds all of it; connectionOf takes from it
 * what is needed to connect, and columnsOf adds the name, the active flag and the schedule for
 * saving. A test sends the connection part alone, and its outcome changes only the button's look,
 * so saving does not depend on it. An existing connection is saved as its changed columns, a new
 * one in full.
 */
import { Button, PasswordInput, Select, Switch, TextInput } from '@mantine/core';
import { IconCheck, IconPlugConnected, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import parts from '@/kit/look/parts.module.css';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { testConnectionValues } from '../data/externalDb';
import { type ExternalDbConfig, type ExternalDbConfigInput, PASSWORD_MASK } from '../data/externalDbConfigs';
import { computeNextSyncRun, scheduleOf, withNextRun } from '../rules/schedule';
import { SyncScheduleEditor } from './SyncScheduleEditor';

const sslModes = [
  { value: 'disable', label: 'Desabilitado' },
  { value: 'allow', label: 'Permitir' },
  { value: 'prefer', label: 'Preferir' },
  { value: 'require', label: 'Requerer' },
  { value: 'verify-ca', label: 'Verificar CA' },
  { value: 'verify-full', label: 'Verificar Completo' },
];
/**
 * Stands both for a connection without a port and for typed text that gives no usable one.
 */
const USUAL_PORT = 5432;
const LAST_PORT = 65_535;
/**
 * Runs on each change of the input. "99999" is cut to 65535, while "", "54a" and "0" all give
 * 5432: the first two fail the pattern, and 0 is falsy.
 */
const portOf = (text: string) => (/^\d+$/.test(text) && Math.min(Number(text), LAST_PORT)) || USUAL_PORT;

/**
 * ssl_mode uses || so that an empty string also becomes 'require', since the select has no empty
 * choice. The schedule is nested here and is flattened again in columnsOf.
 */
const formOf = (config: ExternalDbConfig | null | undefined) => ({
  nome: config?.nome ?? '',
  host: config?.host ?? '',
  port: config?.port ?? USUAL_PORT,
  database_name: config?.database_name ?? '',
  username: config?.username ?? '',
  password: config?.password ?? '',
  ssl_mode: config?.ssl_mode || 'require',
  ativo: config?.ativo ?? true,
  schedule: scheduleOf(config),
});

type Form = ReturnType<typeof formOf>;

/**
 * Leaves out the three members that play no part in connecting. Testing and saving both go through
 * here, so they use the same trimmed texts.
 */
const connectionOf = ({ schedule: _, nome: __, ativo: ___, ...fields }: Form) => ({
  ...fields,
  host: fields.host.trim(),
  database_name: fields.database_name.trim(),
  username: fields.username.trim(),
  password: fields.password.trim(),
});

/**
 * Applied to the form as first seen as well as to the current one, so a space added at the end of
 * a host does not count as a change.
 */
const columnsOf = (form: Form) => ({
  ...connectionOf(form),
  nome: form.nome.trim(),
  ativo: form.ativo,
  ...form.schedule,
});

type Props = DialogState & {
  /** None for a new connection. */
  config?: ExternalDbConfig | null;
  /** The dialog stays open, with all that was typed, when it fails. */
  onSave: (config: ExternalDbConfigInput) => Promise<unknown>;
  isSaving?: boolean;
};

/**
 * There is no look for a running test: the button shows its loader then, over the idle look.
 */
const testLooks = {
  idle: { label: 'Testar Conexão', icon: <IconPlugConnected size={18} aria-hidden /> },
  success: { label: 'Conexão OK', icon: <IconCheck size={18} color="var(--success)" aria-hidden /> },
  error: { label: 'Testar Novamente', icon: <IconX size={18} color="var(--danger)" aria-hidden /> },
};

/** How the company's outside database is reached, tried out before it is saved. */
export function ExternalDbConfigDialog({ open, onOpenChange, config, onSave, isSaving }: Props) {
  const { form, seen, change, newId } = useDialogForm(open, formOf(config));
  const [tested, setTested] = useState<'idle' | 'running' | 'success' | 'error'>('idle');
  // The last outcome belongs to an earlier opening and would otherwise still mark the button.
  useOnOpen(open, () => setTested('idle'));
  // Builds the value and change handler for a text input, since these five fields differ only in
  // their name.
  const text = (field: 'nome' | 'host' | 'database_name' | 'username' | 'password') => ({
    value: form[field],
    onChange: ({ currentTarget }: { currentTarget: HTMLInputElement }) =>
      change({ [field]: currentTarget.value }),
  });

  const { nome } = form;
  // A new object on each render, which is why its password can be overwritten below without
  // touching the form.
  const connection = connectionOf(form);
  // The saved one was typed for another server, and stays with it.
  const needsPassword =
    !!config &&
    connection.password === PASSWORD_MASK &&
    (connection.host !== config.host || connection.port !== config.port);
  // An untouched mask with a changed host or port counts as no password, so isComplete turns false
  // and both testing and saving wait for a new one. The form itself keeps the mask: typing the old
  // host and port again brings the saved password back into use.
  if (needsPassword) connection.password = '';
  const isComplete =
    !!connection.host && !!connection.database_name && !!connection.username && !!connection.password;

  async function test() {
    if (!isComplete) {
      notice.error('Preencha todos os campos obrigatórios');
      return;
    }
    setTested('running');
    try {
      // The id goes along for a saved connection, whose password may be just the mask here.
      await testConnectionValues({ ...connection, ...(config && { id: config.id }) });
      setTested('success');
      notice.success('Conexão realizada com sucesso!');
    } catch (error) {
      setTested('error');
      notice.error(`Falha na conexão: ${explainFailure(error)}`);
    }
  }

  async function save() {
    // For an existing connection, changedColumns compares what was first seen with what is there
    // now, and withNextRun gets the schedule to go with those changes. A new one sends all
    // columns, its newId and a next run worked out here.
    const columns = columnsOf(form);
    const saving = config
      ? onSave({ id: config.id, ...withNextRun(changedColumns(columnsOf(seen), columns), form.schedule) })
      : onSave({ newId, ...columns, schedule_next_run_at: computeNextSyncRun(form.schedule) });
    // Closing hangs on success alone. The empty second handler turns a rejection into a normal
    // end, so save does not throw and the dialog stays open with its values.
    await saving.then(
      () => onOpenChange(false),
      () => {}, // The notice of the write has told it.
    );
  }

  const look = testLooks[tested === 'running' ? 'idle' : tested];
  // The password input sets its value after the spread, because the later prop wins: the field
  // looks empty while a new password is needed, although the form still holds the mask.
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={config ? 'Editar Configuração' : 'Nova Configuração de Banco'}
      busy={isSaving}
      submitDisabled={!isComplete || !nome.trim()}
      onSubmit={save}
      extraActions={
        <Button
          variant="default"
          leftSection={look.icon}
          loading={tested === 'running'}
          disabled={!isComplete}
          onClick={test}
        >
          {look.label}
        </Button>
      }
    >
      <p className={parts.quiet}>Configure os dados de conexão com o banco de dados externo</p>
      <TextInput
        label="Nome da Conexão"
        withAsterisk
        placeholder="Ex: Produção, Desenvolvimento..."
        {...text('nome')}
      />
      <TextInput label="Host" withAsterisk placeholder="localhost ou 192.168.1.1" {...text('host')} />
      <TextInput
        label="Porta"
        inputMode="numeric"
        value={form.port}
        onChange={({ currentTarget }) => change({ port: portOf(currentTarget.value) })}
      />
      <TextInput label="Nome do Banco" withAsterisk placeholder="nome_do_banco" {...text('database_name')} />
      <TextInput
        label="Usuário"
        withAsterisk
        placeholder="usuario"
        autoComplete="off"
        {...text('username')}
      />
      <PasswordInput
        label="Senha"
        withAsterisk
        placeholder="••••••••"
        autoComplete="new-password"
        {...text('password')}
        value={needsPassword ? '' : form.password}
        description={needsPassword && 'Outro servidor: digite a senha dele.'}
      />
      <Select
        label="Modo SSL"
        data={sslModes}
        allowDeselect={false}
        value={form.ssl_mode}
        onChange={(ssl_mode) => ssl_mode && change({ ssl_mode })}
      />
      <Switch
        label="Conexão Ativa"
        checked={form.ativo}
        onChange={({ currentTarget }) => change({ ativo: currentTarget.checked })}
      />
      <SyncScheduleEditor value={form.schedule} onChange={(next) => change({ schedule: next })} />
    </FormDialog>
  );
}
