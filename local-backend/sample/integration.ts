/*
 * Gives a company one example of each way to exchange data: an API source to import from, a
 * webhook with its log, and a partner's key with its requests. Parent rows go in before their
 * logs, which refer to them by the fixed ids below. The API source is first stored with a default
 * local address; moveSampleApi then puts the real host and port into it once the backend's address
 * is known.
 */
import type { Database } from '../server/database';
import type { Calendar } from './calendar';
import { insertRows, type Writer } from './insertRows';

const SAMPLE_HOST = 'http://127.0.0.1:54321';
const API = `${SAMPLE_HOST}/functions/v1/sample-api`;
/**
 * Fixed, so that moveSampleApi can find the row again without searching by name.
 */
export const SAMPLE_API_SOURCE = 'a1000000-0000-4000-8000-000000000001';
const WEBHOOK = 'a1000000-0000-4000-8000-000000000002';
const KEY = 'a1000000-0000-4000-8000-000000000003';

/**
 * A plain mapping onto a column of the target table. The mapping for vendedor spreads it and adds
 * a transform.
 */
const column = (target_ref: string) => ({ target_kind: 'base_column', target_ref, active: true });

/** An API that can be imported from at once, a webhook that has received something, and a partner's key. */
export async function addIntegration(db: Writer, calendar: Calendar, tenant_id: string): Promise<void> {
  // The keys of field_mappings are names in the answer, with dots for nested values such as
  // endereco.cidade. The answer has a salesperson's code where the table wants an id, hence the
  // lookup in vendedores from codigo to id.
  await insertRows(db, 'api_data_sources', [
    {
      id: SAMPLE_API_SOURCE,
      tenant_id,
      nome: 'Clientes do sistema de exemplo',
      url: `${API}/clientes`,
      auth_type: 'login',
      auth_config: {
        login_url: `${API}/login`,
        login_body: '{"usuario": "integracao", "senha": "exemplo123"}',
        token_path: 'data.token',
      },
      response_path: 'data.items',
      target_table: 'clientes',
      field_mappings: {
        id: column('codigo'),
        razao_social: column('razao_social'),
        fantasia: column('nome_fantasia'),
        cnpj: column('cnpj_cpf'),
        'endereco.cidade': column('cidade'),
        'endereco.uf': column('uf'),
        telefone: column('telefone'),
        vendedor: {
          ...column('vendedor_id'),
          transform: {
            lookup: { lookup_table: 'vendedores', match_column: 'codigo', return_column: 'id' },
          },
        },
      },
    },
  ]);
  // The summary has to agree with the log below: 3 and 2 records make 5, and the last receipt has
  // the time of the newer entry.
  await insertRows(db, 'webhook_data_sources', [
    {
      id: WEBHOOK,
      tenant_id,
      nome: 'Cadastro do site',
      description: 'Clientes que se cadastram no site da empresa',
      target_table: 'clientes',
      field_mappings: { codigo: 'codigo', nome: 'razao_social' },
      last_received_at: calendar.at(-1, 16.4),
      last_received_status: 'success',
      total_records_received: 5,
    },
  ]);
  // In each entry inserted and failed records add up to those received: 3 + 0 and 1 + 1. The
  // second counts as a success although one record failed.
  await insertRows(db, 'webhook_received_logs', [
    {
      webhook_source_id: WEBHOOK,
      received_at: calendar.at(-1, 16.4),
      records_received: 3,
      records_inserted: 3,
      records_errors: 0,
      ip_address: '203.0.113.20',
      status: 'success',
    },
    {
      webhook_source_id: WEBHOOK,
      received_at: calendar.at(-3, 9.2),
      records_received: 2,
      records_inserted: 1,
      records_errors: 1,
      ip_address: '203.0.113.20',
      status: 'success',
    },
  ]);
  // Last used at the time of the newest request below. The permissions leave out produtos, which
  // is why that request is logged with 403.
  await insertRows(db, 'api_keys', [
    {
      id: KEY,
      tenant_id,
      name: 'Painel do contador',
      key_prefix: 'korvalo_5e1f',
      // Of no key at all: whoever wants to read makes one.
      key_hash: '0'.repeat(64),
      permissions: ['pedidos:read', 'itens_pedido:read', 'clientes:read', 'boletos:read'],
      last_used_at: calendar.at(-1, 7.5),
      created_at: calendar.at(-20, 10),
    },
  ]);
  // The first request is the newest: the hours are 7.5, 7.49 and 7.48, so sorting by time is
  // unambiguous.
  await insertRows(
    db,
    'api_access_logs',
    [
      { endpoint: 'query pedidos', status_code: 200, response_time_ms: 84 },
      { endpoint: 'query itens_pedido', status_code: 200, response_time_ms: 131 },
      { endpoint: 'query produtos', status_code: 403, response_time_ms: 3 },
    ].map((request, place) => ({
      ...request,
      tenant_id,
      api_key_id: KEY,
      created_at: calendar.at(-1, 7.5 - place / 100),
    })),
  );
}

/** The sample's API answers wherever the backend itself does. */
export const moveSampleApi = (db: Database, url: string) =>
  db.query(
    `update api_data_sources set url = regexp_replace(url, '^http://127[.]0[.]0[.]1:[0-9]+', $2),
       auth_config = regexp_replace(auth_config::text, 'http://127[.]0[.]0[.]1:[0-9]+', $2)::jsonb
     where id = $1`,
    [SAMPLE_API_SOURCE, url],
  );
