import { isIP, Socket } from 'node:net';
import pg from 'pg';
import type { FunctionContext } from '../../server/functionRoutes';
import { quoteName } from '../../server/rest/sql';
import { isPublicAddress, lookupPublic, OutsideFailure, refusal } from './askOutside';
import type { SourceRecord } from './importRecords';

export type Connection = {
  host: string;
  port: number;
  database_name: string;
  username: string;
  password: string;
  ssl_mode: string;
};
type StoredConnection = Connection & { id: string; nome: string };

/** Words for the administrator. */
export class ExternalDatabaseError extends Error {}

const CONNECT_MS = 10_000;
const PREVIEW_MS = 30_000;
const IMPORT_MS = 10 * 60_000;

/** The company's active connection, or the one asked for. */
export async function connectionOf(
  { asService }: Pick<FunctionContext, 'asService'>,
  tenantId: string,
  id: string | null = null,
): Promise<StoredConnection> {
  const [found] = await asService<StoredConnection>(
    `select c.id, c.nome, c.host, c.port, c.database_name, c.username, p.password, c.ssl_mode
     from external_db_config c left join private.external_db_passwords p on p.config_id = c.id
     where c.tenant_id = $1 and case when $2::uuid is null then c.ativo else c.id = $2::uuid end`,
    [tenantId, id],
  );
  if (!found) throw new ExternalDatabaseError('Nenhuma conexão ativa. Ative uma configuração primeiro.');
  if (found.password === null)
    throw new ExternalDatabaseError(`A conexão "${found.nome}" está sem senha. Edite-a e digite a senha.`);
  return found;
}

const encrypted = { rejectUnauthorized: false };
/** What each mode tries, one after the other. */
const attempts: { readonly [mode: string]: readonly pg.ClientConfig['ssl'][] } = {
  disable: [false],
  allow: [false, encrypted],
  prefer: [encrypted, false],
  require: [encrypted],
  'verify-ca': [{ rejectUnauthorized: true, checkServerIdentity: () => undefined }],
  'verify-full': [{ rejectUnauthorized: true }],
};

const reasons: { readonly [code: string]: string } = {
  ECONNREFUSED: 'o servidor não aceita conexões nesta porta',
  ENOTFOUND: 'o host não foi encontrado',
  EHOSTUNREACH: 'o host não pôde ser alcançado',
  ETIMEDOUT: 'o servidor não respondeu a tempo',
  '28P01': 'usuário ou senha incorretos',
  '28000': 'o servidor não aceita este usuário',
  '3D000': 'o banco de dados não existe',
  '42501': 'o usuário não tem permissão para ler esta tabela',
  '42601': 'erro de sintaxe no SQL',
  '57014': 'a consulta demorou demais',
  '25006': 'o banco externo é somente lido: a consulta não pode alterar dados',
};

function explainExternal(error: unknown): ExternalDatabaseError {
  if (error instanceof ExternalDatabaseError) return error;
  if (error instanceof OutsideFailure) return new ExternalDatabaseError(error.message);
  const { code = '', message = '' } = error as { code?: string; message?: string };
  if (/does not support SSL/.test(message))
    return new ExternalDatabaseError('O servidor não aceita SSL: escolha outro Modo SSL');
  if (/timeout expired|read timeout|Connection terminated/.test(message))
    return new ExternalDatabaseError('O banco externo não respondeu a tempo');
  const reason = reasons[code];
  // Of the way there the database itself says nothing.
  if (reason && code.startsWith('E')) return new ExternalDatabaseError(reason);
  return new ExternalDatabaseError([reason, message].filter(Boolean).join(': ') || 'Falha no banco externo');
}

/** Dates and numbers as the database writes them: the device's clock and its rounding have no part in them. */
const asText = { getTypeParser: () => (text: string) => text };
const forPeople = {
  getTypeParser: (id: number, format?: 'text' | 'binary') =>
    [1082, 1083, 1114, 1184].includes(id)
      ? (text: string) => text
      : pg.types.getTypeParser(id, format as 'text'),
};

export type ExternalSession = {
  /** One statement; its rows and the columns in their order. */
  read: (
    sql: string,
    values?: unknown[],
    most?: number,
  ) => Promise<{ columns: string[]; rows: SourceRecord[] }>;
  /** The rows from an offset on, some at a time, every value as text. */
  stream: (sql: string, from: number, rowsAtOnce: number) => AsyncGenerator<SourceRecord[]>;
};

/** Reaches nothing in the networks around the server, wherever the name leads at the moment of the call. */
function publicSocket(): Socket {
  const socket = new Socket();
  const open = socket.connect.bind(socket) as (way: object) => Socket;
  const connect = (port: number, host: string) => open({ port, host, lookup: lookupPublic });
  return Object.assign(socket, { connect });
}

type Reach = Pick<FunctionContext, 'mayReachInside'>;

async function connect(
  { mayReachInside }: Reach,
  connection: Connection,
  statementMs: number,
): Promise<pg.Client> {
  // What is missing the client would take from the server's own settings; a path would be a door of this machine.
  const { host, database_name, username, password } = connection;
  if (![host, database_name, username, password].every((text) => typeof text === 'string' && text.trim()))
    throw new ExternalDatabaseError('Informe host, banco, usuário e senha');
  if (/[/\\\s]/.test(host)) throw new ExternalDatabaseError('O host deve ser um nome ou um endereço IP');
  const isInside = mayReachInside(host);
  if (!isInside && isIP(host) && !isPublicAddress(host)) throw refusal(host);
  let failure: unknown;
  for (const ssl of attempts[connection.ssl_mode] ?? [encrypted]) {
    const client = new pg.Client({
      host: connection.host,
      port: connection.port,
      database: connection.database_name,
      user: connection.username,
      password: connection.password,
      ssl,
      ...(!isInside && { stream: publicSocket }),
      connectionTimeoutMillis: CONNECT_MS,
      query_timeout: statementMs + 5_000,
      application_name: 'importacao',
    });
    // Without a listener a session that breaks while it idles would end the process.
    client.on('error', () => {});
    try {
      await client.connect();
      return client;
    } catch (error) {
      failure = error;
      client.end().catch(() => {});
    }
  }
  throw failure;
}

/**
 * Works in one transaction that can change nothing and sees one state of the data from its begin to its end. Statements
 * go alone, so that a typed one can't end the transaction and begin another.
 */
export async function readExternal<Answer>(
  context: Reach,
  connection: Connection,
  work: (session: ExternalSession) => Promise<Answer>,
  statementMs = PREVIEW_MS,
): Promise<Answer> {
  const refuse = (error: unknown) => {
    throw explainExternal(error);
  };
  const client = (await connect(context, connection, statementMs).catch(refuse)) as pg.Client;
  // Only what this server says: the work may meet refusals of its own.
  const run = (text: string, values: unknown[], types: pg.CustomTypesConfig) =>
    client
      .query<unknown[]>({
        text,
        values,
        types,
        rowMode: 'array',
        queryMode: 'extended',
      } as pg.QueryArrayConfig)
      .catch(refuse) as Promise<pg.QueryArrayResult<unknown[]>>;
  try {
    await run('begin transaction isolation level repeatable read, read only', [], asText);
    await run(`set local statement_timeout = ${statementMs}`, [], asText);
    const recordsOf = ({ fields, rows }: pg.QueryArrayResult<unknown[]>): SourceRecord[] =>
      rows.map((row) => Object.fromEntries(fields.map(({ name }, place) => [name, row[place]])));

    return await work({
      async read(sql, values = [], most = 10_000) {
        await run(`declare typed no scroll cursor for ${sql}`, values, forPeople);
        const result = await run(`fetch ${most} from typed`, [], forPeople);
        await run('close typed', [], forPeople);
        return { columns: result.fields.map(({ name }) => name), rows: recordsOf(result) };
      },
      async *stream(sql, from, rowsAtOnce) {
        await run(`declare source no scroll cursor for ${sql}`, [], asText);
        if (from > 0) await run(`move forward ${from} from source`, [], asText);
        while (true) {
          const rows = recordsOf(await run(`fetch ${rowsAtOnce} from source`, [], asText));
          if (rows.length > 0) yield rows;
          if (rows.length < rowsAtOnce) break;
        }
        await run('close source', [], asText);
      },
    });
  } finally {
    // What is open ends with the session.
    await client.end().catch(() => {});
  }
}

export const readForImport = <Answer>(
  context: Reach,
  connection: Connection,
  work: (session: ExternalSession) => Promise<Answer>,
) => readExternal(context, connection, work, IMPORT_MS);

/** Tables and views of people's own, as they are typed: those outside of `public` with their schema. */
const TABLES = `
  select case table_schema when 'public' then '' else table_schema || '.' end || table_name as table_name, table_type,
    table_schema, table_name as plain_name
  from information_schema.tables
  where table_schema not in ('pg_catalog', 'information_schema') and table_schema not like 'pg\\_%'`;

export const listTables = ({ read }: ExternalSession) =>
  read(`select table_name, table_type from (${TABLES}) t order by table_name`);

type Place = { table_schema: string; plain_name: string };

/** Where a typed name stands; capitals count only where two tables differ in nothing else. */
async function findTable({ read }: ExternalSession, typed: string): Promise<Place> {
  const { rows } = await read(
    `select table_schema, plain_name from (${TABLES}) t
     where lower(table_name) = lower($1) order by table_name = $1 desc, table_name`,
    [typed],
  );
  if (!rows[0]) throw new ExternalDatabaseError(`A tabela "${typed}" não existe no banco externo`);
  return rows[0] as Place;
}

export async function tableSource(session: ExternalSession, typed: string): Promise<string> {
  const { table_schema, plain_name } = await findTable(session, typed);
  return `${quoteName(table_schema)}.${quoteName(plain_name)}`;
}

export async function listColumns(session: ExternalSession, table: string) {
  const { table_schema, plain_name } = await findTable(session, table);
  return session.read(
    `select column_name, data_type, is_nullable, column_default from information_schema.columns
     where table_schema = $1 and table_name = $2 order by ordinal_position`,
    [table_schema, plain_name],
  );
}
