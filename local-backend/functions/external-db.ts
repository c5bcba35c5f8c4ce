/*
 * Answers one action at a time against a company's outside database: a test, the lists of tables
 * and columns, the rows of a table or a typed query. The connection is the stored one, except in a
 * test, which may bring its own; readExternal then opens the session that the chosen action reads
 * from. 'query_local' leaves before that point and needs no connection.
 */
import { type AdminCall, forCompanyAdmins, Refusal } from './shared/companyAdmins';
import {
  type Connection,
  connectionOf,
  ExternalDatabaseError,
  listColumns,
  listTables,
  readExternal,
  tableSource,
} from './shared/externalDatabase';
import { explainQueryError, readTypedQuery } from './shared/readTypedQuery';

/**
 * A password equal to this text means that the stored one is to be used.
 */
const MASK = '********';
const TEST = 'select current_database()::text as database, now()::text as server_time';

type Given = Connection & { id?: string };

/** Goes to the server that it was saved for and to no other, whoever asks. */
async function savedPassword(call: AdminCall, { id, host, port }: Given): Promise<string> {
  const saved = id ? await connectionOf(call, call.tenantId, id) : null;
  // Host and port must both match what is stored, so a changed port alone already asks for the
  // password again. Number() lets a port that came as text compare equal.
  if (saved?.host !== host || saved.port !== Number(port)) {
    throw new ExternalDatabaseError('Digite a senha: a que está guardada vale só para o servidor anterior.');
  }
  return saved.password;
}

/** Looks into the company's outside database, without ever changing it. */
export default forCompanyAdmins(async (call) => {
  const { tenantId, body } = call;
  const { action, table, limit, query, params } = body as { [field: string]: unknown };
  const values = Array.isArray(params) ? params : [];
  try {
    if (action === 'query_local') {
      if (values.length > 0) throw new Refusal(400, 'A consulta local não aceita parâmetros');
      // Rewrapped so that the catch below answers with success false and an explanation instead of
      // passing the error on.
      const answer = await readTypedQuery(call, String(query ?? '')).catch((error) => {
        throw new ExternalDatabaseError(explainQueryError(error));
      });
      return { success: true, ...answer };
    }
    const given = body.connectionOverride as Given | undefined;
    const connection =
      given && action === 'test'
        ? {
            ...given,
            port: Number(given.port),
            password: given.password === MASK ? await savedPassword(call, given) : given.password,
          }
        : await connectionOf(call, tenantId);
    const { columns, rows } = await readExternal(call, connection, async (session) => {
      switch (action) {
        case 'test':
          return session.read(TEST);
        case 'tables':
          return listTables(session);
        case 'columns':
          return listColumns(session, String(table ?? ''));
        case 'select': {
          // Without a limit 100 rows are read, and 0 or a text that is no number gives 100 as
          // well. Otherwise -5 becomes 1, 2.9 becomes 2 and 50000 becomes 10000.
          const most = Math.min(Math.max(Math.trunc(Number(limit ?? 100)) || 100, 1), 10_000);
          return session.read(`select * from ${await tableSource(session, String(table ?? ''))}`, [], most);
        }
        case 'query':
          // Semicolons and blanks at the end are cut: 'select 1 ; ' is read as 'select 1'.
          return session.read(String(query ?? '').replace(/[;\s]+$/, ''), values);
        default:
          throw new Refusal(400, 'Ação desconhecida');
      }
    });
    return { success: true, data: rows, columns };
  } catch (error) {
    if (error instanceof ExternalDatabaseError) return { success: false, error: error.message };
    throw error;
  }
});
