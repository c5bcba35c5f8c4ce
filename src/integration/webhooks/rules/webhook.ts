/*
 * Turns a stored webhook into a form and back, and builds the token, address and sample command
 * that a sender needs. The form holds plain strings and a list of pairs, so that half-typed input
 * can exist; trimming, nulls and the mapping object come in when it is turned into columns. Saving
 * relies on that step giving the same columns for forms that differ in outer spaces alone.
 */
import type { Row } from '@/backend/types';
import { toHex } from '@/shared/toHex';

export type Webhook = Row<'webhook_data_sources'>;

/** As they are typed; two of them may name the same field until they are saved. */
export type MappingPair = { key: string; source: string; target: string };

export type WebhookForm = {
  nome: string;
  description: string;
  target_table: string;
  upsert_key: string;
  post_import_sql: string;
  soft_delete_enabled: boolean;
  pairs: MappingPair[];
};

export const emptyPair = (key: string): MappingPair => ({ key, source: '', target: '' });

/**
 * An empty upsert key falls back to 'codigo' just like a null one, hence `||` there and `??`
 * elsewhere. Stored sources serve as the pairs' keys, being unique as keys of an object. A new
 * webhook starts with one blank pair, but a stored one without mappings starts with none.
 */
export const webhookForm = (webhook: Webhook | null): WebhookForm => ({
  nome: webhook?.nome ?? '',
  description: webhook?.description ?? '',
  target_table: webhook?.target_table ?? '',
  upsert_key: webhook?.upsert_key || 'codigo',
  post_import_sql: webhook?.post_import_sql ?? '',
  soft_delete_enabled: webhook?.soft_delete_enabled ?? false,
  pairs: webhook
    ? Object.entries((webhook.field_mappings ?? {}) as { [source: string]: string }).map(
        ([source, target]) => ({ key: source, source, target }),
      )
    : [emptyPair('first')],
});

/** Of two pairs with one source the later counts; what lacks a side is left out. */
export const webhookColumns = ({ pairs, ...form }: WebhookForm) => ({
  nome: form.nome.trim(),
  description: form.description.trim() || null,
  target_table: form.target_table.trim() || null,
  field_mappings: Object.fromEntries(
    pairs
      .map(({ source, target }) => [source.trim(), target.trim()])
      .filter(([source, target]) => source && target),
  ) as { [source: string]: string },
  upsert_key: form.upsert_key.trim() || 'codigo',
  post_import_sql: form.post_import_sql.trim() || null,
  soft_delete_enabled: form.soft_delete_enabled,
});

const TOKEN_BYTES = 32;
/**
 * Each byte gives two hex digits, so 32 random bytes make a token of 64 characters.
 */
export const newWebhookToken = () => toHex(crypto.getRandomValues(new Uint8Array(TOKEN_BYTES)));

export const webhookAddress = (
  functions: string,
  { id, secret_token }: Pick<Webhook, 'id' | 'secret_token'>,
) => `${functions}/receive-webhook?id=${id}&token=${secret_token}`;

export const webhookSample = (functions: string, webhook: Pick<Webhook, 'id' | 'secret_token'>) =>
  [
    'curl -X POST',
    `"${webhookAddress(functions, webhook)}"`,
    '-H "Content-Type: application/json"',
    `-H "x-webhook-token: ${webhook.secret_token}"`,
    `-d '[{"campo1": "valor1", "campo2": "valor2"}]'`,
  ].join(' \\\n  ');
