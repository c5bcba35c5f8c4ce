import { useState } from 'react';
import { callFunction } from '@/backend/callFunction';
import { explainFailure } from '@/shared/errors';
import type { SqlRow, TableColumn } from '@/sql/rules/biReply';

export type ExternalDbReply<Row = SqlRow> = {
  success: boolean;
  data?: Row[];
  columns?: string[];
  error?: string;
};

export type ConnectionValues = {
  host: string;
  port: number;
  database_name: string;
  username: string;
  password: string;
  ssl_mode: string;
};

/** The outside server may be slow; one that says nothing at all is given up by the function itself. */
const LONGEST_WAIT_MS = 60_000;

async function ask<Row = SqlRow>(body: object): Promise<ExternalDbReply<Row>> {
  try {
    const reply = await callFunction<ExternalDbReply<Row> | null>('external-db', body, LONGEST_WAIT_MS);
    return reply?.success ? reply : { success: false, error: reply?.error || 'Unknown error' };
  } catch (error) {
    return { success: false, error: explainFailure(error) || 'Failed to connect to external database' };
  }
}

async function rowsOrThrow<Row>(body: object): Promise<Row[]> {
  const reply = await ask<Row>(body);
  if (!reply.success) throw new Error(reply.error);
  return reply.data ?? [];
}

export type ExternalTable = { table_name: string; table_type: string };

export const listExternalTables = () => rowsOrThrow<ExternalTable>({ action: 'tables' });
export const listExternalColumns = (table: string) => rowsOrThrow<TableColumn>({ action: 'columns', table });

export async function columnsOfExternalQuery(query: string): Promise<string[]> {
  const reply = await ask({ action: 'query', query });
  if (!reply.success) throw new Error(reply.error);
  return reply.columns ?? Object.keys(reply.data?.[0] ?? {});
}

/** The given values are tried as they stand; the mask in the password's place stands for the one that is stored. */
export const testConnectionValues = (connectionOverride: ConnectionValues & { id?: string }) =>
  rowsOrThrow({ action: 'test', connectionOverride });

export type ConnectionInfo = { database: string; server_time: string };
export type ExternalColumn = TableColumn & { is_nullable: 'YES' | 'NO'; column_default: string | null };

/** The company's active outside database, which is only read. No call throws: a failure is a reply, and `error`. */
export function useExternalDb() {
  const [running, setRunning] = useState(0);
  const [error, setError] = useState<string | null>(null);
  const [calls] = useState(() => {
    async function call<Row = SqlRow>(body: object): Promise<ExternalDbReply<Row>> {
      setRunning((count) => count + 1);
      setError(null);
      const reply = await ask<Row>(body);
      if (!reply.success) setError(reply.error ?? null);
      setRunning((count) => count - 1);
      return reply;
    }
    return {
      testConnection: () => call<ConnectionInfo>({ action: 'test' }),
      listTables: () => call<ExternalTable>({ action: 'tables' }),
      getColumns: (table: string) => call<ExternalColumn>({ action: 'columns', table }),
      selectFrom: (table: string, limit = 100) => call({ action: 'select', table, limit }),
      query: (query: string, params?: unknown[]) => call({ action: 'query', query, params }),
      /** The company's own rows in this system. */
      queryLocal: (query: string, params?: unknown[]) => call({ action: 'query_local', query, params }),
    };
  });
  return { ...calls, loading: running > 0, error };
}
