/*
 * Shows the address, the token and a sample call that an outside system needs to send data to a
 * webhook. The address and the sample are derived from the functions URL and the webhook on each
 * render, and the fields are read-only. Only the token can be changed from here, by asking for a
 * new one.
 */
import { ActionIcon, Code, TextInput } from '@mantine/core';
import { IconKey, IconLink, IconRefresh } from '@tabler/icons-react';
import { functionsUrl } from '@/backend/env';
import parts from '@/kit/look/parts.module.css';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { useRegenerateWebhookToken } from '../data/webhooks';
import { type Webhook, webhookAddress, webhookSample } from '../rules/webhook';
import styles from './webhooks.module.css';

/** What the outside system is told. */
export function WebhookEndpoint({ webhook }: { webhook: Webhook }) {
  const regenerate = useRegenerateWebhookToken();
  // Computed once for both the field and its copy button, so the copied text is the one on screen.
  const address = webhookAddress(functionsUrl, webhook);
  // The token is read from the webhook prop and not kept in state. A regenerated one therefore
  // appears when the parent passes the updated webhook, and the field, the copy button and the
  // sample change together. The mutation gets just the webhook's id; its pending flag keeps the
  // button in loading meanwhile.
  return (
    <>
      <div>
        <div className={styles.copied}>
          <TextInput
            label="URL do Webhook"
            readOnly
            leftSection={<IconLink size={18} aria-hidden />}
            classNames={{ input: styles.code }}
            value={address}
          />
          <CopyTextButton text={address} label="Copiar URL" success="URL copiada!" />
        </div>
        <p className={parts.quiet}>Configure esta URL no sistema externo para enviar dados via POST</p>
      </div>
      <div>
        <div className={styles.copied}>
          <TextInput
            label="Token de Autenticação"
            readOnly
            leftSection={<IconKey size={18} aria-hidden />}
            classNames={{ input: styles.code }}
            value={webhook.secret_token}
          />
          <CopyTextButton text={webhook.secret_token} label="Copiar token" success="Token copiado!" />
          <ActionIcon
            title="Regenerar token"
            aria-label="Regenerar token"
            loading={regenerate.isPending}
            onClick={() => regenerate.mutate(webhook.id)}
          >
            <IconRefresh size={18} aria-hidden />
          </ActionIcon>
        </div>
        <p className={parts.quiet}>
          Envie via header <Code>x-webhook-token</Code> ou query param <Code>?token=...</Code>
        </p>
      </div>
      <div>
        <strong>Exemplo de uso (cURL):</strong>
        <pre className={styles.sample}>{webhookSample(functionsUrl, webhook)}</pre>
      </div>
    </>
  );
}
