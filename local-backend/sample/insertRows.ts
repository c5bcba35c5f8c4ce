/*
 * Writes rows with a single insert: the values travel as one JSON parameter, while table and
 * column names become part of the SQL text.
 */
import type { Database as Schema } from '../../src/backend/types';
import type { Database, Transaction } from '../server/database';

type Tables = Schema['public']['Tables'];
export type Writer = Pick<Database | Transaction, 'query'>;

/** All rows in one statement. Columns that no row names take their default. */
export async function insertRows<T extends keyof Tables & string>(
  db: Writer,
  table: T,
  rows: Tables[T]['Insert'][],
): Promise<void> {
  if (rows.length === 0) return;
  // A column that just some rows name becomes null in the others, not its default.
  const columns = [...new Set(rows.flatMap((row) => Object.keys(row)))].join(', ');
  await db.query(
    `insert into ${table} (${columns}) select ${columns} from json_populate_recordset(null::${table}, $1)`,
    [JSON.stringify(rows)],
  );
}
