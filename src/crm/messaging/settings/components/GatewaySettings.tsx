/*
 * Shows and edits the gateway that connects the CRM with WhatsApp, and tells which webhook address
 * to enter there. GatewaySettings loads the stored gateway, if there is one, and hands it to
 * Connection, whose form starts from it. From the form one can test the connection, which also
 * updates the stored connected mark, or save, which creates the row or sends the changes. Webhook
 * needs none of this and shows a fixed address.
 */
import { Alert, Button, PasswordInput, Stack, TextInput } from '@mantine/core';
import { IconPlugConnected } from '@tabler/icons-react';
import { useState } from 'react';
import { functionsUrl } from '@/backend/env';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { Picture } from '@/kit/marks/Picture';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useChanges } from '@/kit/records/useChanges';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import {
  askGatewayState,
  type Gateway,
  type GatewayForm,
  isClosedState,
  isOpenState,
  useGateway,
  useMarkConnected,
  useSaveGateway,
} from '../data/gateway';

/**
 * The key goes from "new" to the id of the row once a first gateway is stored. Connection then
 * mounts afresh, and its form starts from the stored values.
 */
export function GatewaySettings() {
  const gateway = useGateway();
  return (
    <QueryState query={gateway}>
      {(stored) => (
        <Stack gap="md">
          <Connection key={stored?.id ?? 'new'} stored={stored} />
          <Webhook />
        </Stack>
      )}
    </QueryState>
  );
}

type Outcome = { isGood: boolean; text: string };

/**
 * With null for stored the form starts empty and saving creates a row; otherwise saving sends what
 * changesOf gives for the existing one.
 */
function Connection({ stored }: { stored: Gateway | null }) {
  const {
    values: form,
    changesOf,
    change,
    markSaved,
  } = useChanges<GatewayForm>({
    instance_name: stored?.instance_name ?? '',
    api_url: stored?.api_url ?? '',
    api_key: stored?.api_key ?? '',
  });
  // Made once for as long as the form is mounted, so saving again after a failure bears the same
  // id and not a second one.
  const [newRowId] = useState(newId);
  const [outcome, setOutcome] = useState<Outcome | null>(null);
  const [isTesting, setIsTesting] = useState(false);
  const save = useSaveGateway();
  const mark = useMarkConnected();
  // An empty field blocks both testing and saving. Blanks count as content.
  const isComplete = Boolean(form.instance_name && form.api_url && form.api_key);
  // Ties one input to one value of the form, so the three inputs need no handlers of their own.
  const field = (name: keyof GatewayForm) => ({
    value: form[name],
    onChange: ({ currentTarget }: { currentTarget: HTMLInputElement }) =>
      change({ [name]: currentTarget.value }),
  });

  // Does nothing before the first save, as there is no row to mark yet.
  const markStored = (is_connected: boolean) => stored && mark.mutate({ id: stored.id, is_connected });

  // Asks with the values in the form, including those not saved yet. Each outcome gives a short
  // notice and a longer text that stays above the buttons until the next test.
  async function test() {
    setIsTesting(true);
    // Cleared first, so that the result of an earlier test does not stand there while the new one
    // runs.
    setOutcome(null);
    try {
      const answer = await askGatewayState(form);
      // Must come before the states are looked at, as this answer stands for an instance that does
      // not exist. The stored mark is left as it is.
      if (answer.kind === 'missing') {
        notice.warning('Instância não encontrada');
        setOutcome({
          isGood: false,
          text: `Instância "${form.instance_name}" não existe. Crie-a no painel da Evolution API.`,
        });
      } else if (isOpenState(answer.state)) {
        notice.success('WhatsApp conectado!');
        markStored(true);
        setOutcome({ isGood: true, text: `WhatsApp conectado! Instância "${form.instance_name}" online.` });
      } else if (isClosedState(answer.state)) {
        notice.warning('WhatsApp desconectado');
        markStored(false);
        setOutcome({
          isGood: false,
          text: `Instância encontrada, mas WhatsApp desconectado. Estado: ${answer.state}`,
        });
      } else {
        // A state that is neither open nor closed counts as found, but changes no mark. An empty
        // state reads "desconhecido".
        notice.success('Instância encontrada!');
        setOutcome({ isGood: true, text: `Instância encontrada. Estado: ${answer.state || 'desconhecido'}` });
      }
    } catch (error) {
      console.error('Evolution API test error:', error);
      notice.error('Falha na conexão');
      setOutcome({ isGood: false, text: (error as Error).message });
    } finally {
      // Runs after failures too, or the button would go on loading.
      setIsTesting(false);
    }
  }

  return (
    <Section
      title="Integração Evolution API"
      description="Configure a conexão com o WhatsApp via Evolution API"
      actions={
        <StatusPill
          tone={stored?.is_connected ? 'success' : stored ? 'warning' : 'neutral'}
          label={
            stored?.is_connected ? 'Conectado ao WhatsApp' : stored ? 'Aguardando conexão' : 'Não configurado'
          }
        />
      }
    >
      <TextInput label="Nome da Instância" placeholder="minha-empresa" {...field('instance_name')} />
      <TextInput label="URL da API" placeholder="https://whatsapp.suaempresa.com.br" {...field('api_url')} />
      <PasswordInput
        label="API Key"
        placeholder="••••••••••••"
        autoComplete="off"
        visibilityToggleButtonProps={{ 'aria-label': 'Mostrar chave' }}
        {...field('api_key')}
      />
      {outcome && <Alert color={outcome.isGood ? 'green' : 'red'}>{outcome.text}</Alert>}
      <div className={parts.toolbar}>
        <Button
          variant="default"
          leftSection={<IconPlugConnected size={18} aria-hidden />}
          disabled={!isComplete}
          loading={isTesting}
          onClick={test}
        >
          Testar Conexão
        </Button>
        <Button
          disabled={!isComplete}
          loading={save.isPending}
          onClick={() =>
            save.mutate(stored ? { id: stored.id, changes: changesOf() } : { id: newRowId, form }, {
              // This is the form as it was at the click, so what is typed while the saving runs is
              // not reported as saved.
              onSuccess: () => markSaved(form),
            })
          }
        >
          Salvar Configuração
        </Button>
      </div>
      {stored?.qr_code && !stored.is_connected && (
        <div>
          <p>Escaneie o QR Code com o WhatsApp</p>
          <Picture src={stored.qr_code} alt="QR Code WhatsApp" size={240} fit="contain" />
        </div>
      )}
    </Section>
  );
}

/**
 * Built once, so the address shown and the one copied are the same.
 */
const webhookAddress = `${functionsUrl}/evolution-webhook`;

const Webhook = () => (
  <Section
    title="Configuração de Webhook"
    description="Configure esta URL no painel da Evolution API para receber mensagens:"
  >
    <TextInput
      label="URL do Webhook"
      readOnly
      value={webhookAddress}
      rightSection={<CopyTextButton text={webhookAddress} label="Copiar URL" success="URL copiada!" />}
      rightSectionWidth={48}
    />
    <div>
      <strong>Configurações recomendadas:</strong>
      <ul>
        <li>Events: messages.upsert</li>
        <li>Webhook by Events: Ativado</li>
        <li>Header (opcional): x-webhook-signature: [sua API Key]</li>
      </ul>
    </div>
  </Section>
);
