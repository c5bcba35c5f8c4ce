/*
 * Wraps the calls to an outside database and keeps their last answers as state, so that components
 * read the state and not the replies. Each run records its outcome here and tells it in a notice.
 * `forget` has to be called when another connection takes over, since nothing here notices that
 * change.
 */
import { useState } from 'react';
import { notice } from '@/shared/notices';
import { type ConnectionInfo, type ExternalTable, useExternalDb } from '../../data/externalDb';

/** What the active connection has answered. It lives with the page, whichever of its tabs is open. */
export function useOutsideDatabase() {
  const { testConnection, listTables, ...database } = useExternalDb();
  const [test, setTest] = useState<{ status: 'idle' | 'success' | 'error'; info?: ConnectionInfo }>({
    status: 'idle',
  });
  const [tables, setTables] = useState<ExternalTable[]>([]);
  const [isListing, setIsListing] = useState(false);
  return {
    ...database,
    test,
    tables,
    isListing,
    /** Another connection has taken its place. */
    forget() {
      setTest({ status: 'idle' });
      setTables([]);
    },
    async runTest() {
      // Clears the earlier outcome first, so that an old success is not shown while the new test
      // runs.
      setTest({ status: 'idle' });
      const { success, data, error } = await testConnection();
      if (success && data) {
        setTest({ status: 'success', info: data[0] });
        notice.success('Conexão estabelecida com sucesso!');
      } else {
        setTest({ status: 'error' });
        notice.error(error || 'Falha na conexão');
      }
    },
    // A failed listing leaves the tables listed before in place.
    async loadTables(): Promise<boolean> {
      setIsListing(true);
      const { success, data, error } = await listTables();
      setIsListing(false);
      if (success && data) {
        setTables(data);
        notice.success(`${data.length} tabelas encontradas`);
      } else notice.error(error || 'Erro ao listar tabelas');
      return success;
    },
  };
}

export type OutsideDatabase = ReturnType<typeof useOutsideDatabase>;
