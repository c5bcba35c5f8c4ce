import { Button, PasswordInput, Select, Switch, TextInput } from '@mantine/core';
import { IconCheck, IconPlugConnected, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import parts from '@/kit/look/parts.module.css';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { testConnectionValues } from '../data/externalDb';
import type { ExternalDbConfig, ExternalDbConfigInput } from '../data/externalDbConfigs';
import { computeNextSyncRun, scheduleOf } from '../rules/schedule';
import { SyncScheduleEditor } from './SyncScheduleEditor';

const sslModes = [
  { value: 'disable', label: 'Desabilitado' },
  { value: 'allow', label: 'Permitir' },
  { value: 'prefer', label: 'Preferir' },
  { value: 'require', label: 'Requerer' },
  { value: 'verify-ca', label: 'Verificar CA' },
  { value: 'verify-full', label: 'Verificar Completo' },
];
const USUAL_PORT = 5432;
const LAST_PORT = 65_535;
const portOf = (text: string) => (/^\d+$/.test(text) && Math.min(Number(text), LAST_PORT)) || USUAL_PORT;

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

type Props = DialogState & {
  /** None for a new connection. */
  config?: ExternalDbConfig | null;
  /** The dialog stays open, with all that was typed, when it fails. */
  onSave: (config: ExternalDbConfigInput) => Promise<unknown>;
  isSaving?: boolean;
};

const testLooks = {
  idle: { label: 'Testar Conexão', icon: <IconPlugConnected size={18} aria-hidden /> },
  success: { label: 'Conexão OK', icon: <IconCheck size={18} color="var(--success)" aria-hidden /> },
  error: { label: 'Testar Novamente', icon: <IconX size={18} color="var(--danger)" aria-hidden /> },
};

/** How the company's outside database is reached, tried out before it is saved. */
export function ExternalDbConfigDialog({ open, onOpenChange, config, onSave, isSaving }: Props) {
  const [form, setForm] = useState(() => formOf(config));
  const [tested, setTested] = useState<'idle' | 'running' | 'success' | 'error'>('idle');
  const newId = useOnOpen(open, () => {
    setForm(formOf(config));
    setTested('idle');
  });
  const change = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }));
  const text = (field: 'nome' | 'host' | 'database_name' | 'username' | 'password') => ({
    value: form[field],
    onChange: ({ currentTarget }: { currentTarget: HTMLInputElement }) =>
      change({ [field]: currentTarget.value }),
  });

  const { schedule, nome, ativo, ...fields } = form;
  const connection = {
    ...fields,
    host: fields.host.trim(),
    database_name: fields.database_name.trim(),
    username: fields.username.trim(),
    password: fields.password.trim(),
  };
  const isComplete =
    !!connection.host && !!connection.database_name && !!connection.username && !!connection.password;

  async function test() {
    if (!isComplete) {
      notice.error('Preencha todos os campos obrigatórios');
      return;
    }
    setTested('running');
    try {
      await testConnectionValues({ ...connection, ...(config && { id: config.id }) });
      setTested('success');
      notice.success('Conexão realizada com sucesso!');
    } catch (error) {
      setTested('error');
      notice.error(`Falha na conexão: ${explainFailure(error)}`);
    }
  }

  async function save() {
    const input: ExternalDbConfigInput = {
      ...connection,
      ...(config ? { id: config.id } : { newId }),
      nome: nome.trim(),
      ativo,
      ...schedule,
      schedule_next_run_at: computeNextSyncRun(schedule),
    };
    await onSave(input).then(
      () => onOpenChange(false),
      () => {}, // The notice of the write has told it.
    );
  }

  const look = testLooks[tested === 'running' ? 'idle' : tested];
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
        visibilityToggleButtonProps={{ 'aria-label': 'Mostrar ou esconder a senha' }}
        {...text('password')}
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
        checked={ativo}
        onChange={({ currentTarget }) => change({ ativo: currentTarget.checked })}
      />
      <SyncScheduleEditor value={schedule} onChange={(next) => change({ schedule: next })} />
    </FormDialog>
  );
}
