/*
 * Converts a stored API source into the values a dialog edits, and those values back into columns.
 * On the way in, missing values get defaults and the headers object becomes lines of text; on the
 * way out, the text is parsed into an object again. The rest offers the choices for two of the
 * settings, copies a source and tells whether one has enough set up to sync.
 */
import type { Row } from '@/backend/types';
import { type SyncScheduleSettings, scheduleOf } from '@/integration/rules/schedule';
import type { ApiFieldMappings } from './apiMapping';

export type ApiSource = Row<'api_data_sources'>;

export const authKinds = [
  { value: 'none', label: 'Nenhuma' },
  { value: 'bearer', label: 'Bearer Token' },
  { value: 'basic', label: 'Basic Auth' },
  { value: 'api_key', label: 'API Key' },
  { value: 'login', label: 'Login (Token Dinâmico)' },
  { value: 'oauth2', label: 'OAuth 2.0 (Conta Azul)' },
] as const;

export const missingLookupPolicies = [
  { value: 'warn', label: '⚠ Warn — ignorar o campo, registrar aviso' },
  { value: 'fail', label: '✗ Fail — falhar o registro, continuar os demais' },
  { value: 'create', label: '✓ Create — criar o registro de lookup automaticamente' },
] as const;

export type AuthConfig = { [member: string]: string | undefined };

/** What the dialog edits; whatever else the row has goes with it unchanged. */
export type ApiSourceForm = SyncScheduleSettings & {
  nome: string;
  url: string;
  method: string;
  /** One line for each, "Name: value". */
  headersText: string;
  body_template: string;
  auth_type: string;
  auth_config: AuthConfig;
  response_path: string;
  target_table: string;
  upsert_key: string;
  field_mappings: ApiFieldMappings;
  on_missing_lookup: string;
  post_import_sql: string;
  soft_delete_enabled: boolean;
  truncate_before_insert: boolean;
  ativo: boolean;
};

/**
 * Null and undefined become an empty object; anything else is only cast, with no check of its
 * shape at run time.
 */
const objectOf = <Value>(value: unknown) => (value ?? {}) as { [name: string]: Value };

const headersToText = (headers: unknown): string =>
  Object.entries(objectOf(headers))
    .map(([name, value]) => `${name}: ${value}`)
    .join('\n');

export const textToHeaders = (text: string): { [name: string]: string } =>
  Object.fromEntries(
    text.split('\n').flatMap((line) => {
      // Only the first colon splits, so "X-Time: 10:30" gives X-Time and 10:30. Lines without a
      // colon, or with nothing before it, are dropped, and a name written twice keeps its last
      // value.
      const colon = line.indexOf(':');
      return colon > 0 ? [[line.slice(0, colon).trim(), line.slice(colon + 1).trim()]] : [];
    }),
  );

/**
 * With null, all members take their defaults, as for a new source. The key and the lookup policy
 * use || so that an empty string gets the default as well, where ?? would keep it.
 */
export const apiSourceForm = (source: Partial<ApiSource> | null): ApiSourceForm => ({
  nome: source?.nome ?? '',
  url: source?.url ?? '',
  method: source?.method ?? 'GET',
  headersText: headersToText(source?.headers),
  body_template: source?.body_template ?? '',
  auth_type: source?.auth_type ?? 'none',
  auth_config: objectOf<string | undefined>(source?.auth_config),
  response_path: source?.response_path ?? '',
  target_table: source?.target_table ?? '',
  upsert_key: source?.upsert_key || 'codigo',
  field_mappings: objectOf(source?.field_mappings),
  on_missing_lookup: source?.on_missing_lookup || 'warn',
  post_import_sql: source?.post_import_sql ?? '',
  soft_delete_enabled: source?.soft_delete_enabled ?? false,
  truncate_before_insert: source?.truncate_before_insert ?? false,
  ativo: source?.ativo ?? true,
  ...scheduleOf(source),
});

/**
 * headersText exists only in the form, so it is taken out before the spread and returns as
 * headers.
 */
export const apiSourceColumns = ({ headersText, ...form }: ApiSourceForm) => ({
  ...form,
  headers: textToHeaders(headersText),
});

/** A new source with all settings of another one. */
export const cloneOf = ({ nome, ...source }: ApiSource): Partial<ApiSource> => ({
  ...source,
  nome: `${nome} (cópia)`,
  id: undefined,
});

/**
 * Null mappings count as having no entries.
 */
export const isReadyToSync = ({ target_table, field_mappings }: ApiSource): boolean =>
  Boolean(target_table) && Object.keys(objectOf(field_mappings)).length > 0;
