import { type DBSchema, type IDBPDatabase, type IDBPTransaction, openDB, type StoreNames } from 'idb';
import type {
  OrderOutboxEntry,
  PendingTradePhoto,
  QueuedMutation,
  StockCheckRecord,
  TradeVisitOutboxEntry,
} from '@/offline/rules/storedRecords';
import { companySuffix } from '@/shared/enteredCompany';

export const OFFLINE_DB_NAME = `vendas-offline-db${companySuffix}`;
const VERSION = 7;
const OPEN_LIMIT_MS = 10_000;

export type QueryCacheEntry = { key: string; data: unknown; timestamp: number };
export type CatalogEntry = { _pk: string; table: string; rowId: string; data: unknown; updatedAt: number };
export type CachedRow = { id: string; data: unknown; updatedAt: number };
export type SyncMetaEntry = {
  key: string;
  lastSync: number;
  value?: string;
  /** How many records were kept, where they don't lie in a store of their own. */
  kept?: number;
};

export interface OfflineDbSchema extends DBSchema {
  queryCache: { key: string; value: QueryCacheEntry };
  mutationQueue: {
    key: number;
    value: QueuedMutation;
    indexes: { 'by-timestamp': number; 'by-status': string };
  };
  clientes: { key: string; value: CachedRow };
  produtos: { key: string; value: CachedRow };
  pedidos: { key: string; value: CachedRow };
  roteiros: { key: string; value: CachedRow };
  syncMeta: { key: string; value: SyncMetaEntry };
  // `synced` and `enviado` are booleans, which an index can't hold: `by-synced` and `by-enviado` stay empty,
  // so unsent entries are found by reading the store. The indexes remain because every device has them.
  stockChecks: {
    key: string;
    value: StockCheckRecord;
    indexes: { 'by-cliente': string; 'by-synced': number };
  };
  tradeVisitas: {
    key: string;
    value: TradeVisitOutboxEntry;
    indexes: { 'by-cliente': string; 'by-enviado': number };
  };
  tradeFotosPendentes: { key: string; value: PendingTradePhoto };
  catalogs: { key: string; value: CatalogEntry; indexes: { 'by-table': string } };
  pedidoOutbox: {
    key: string;
    value: OrderOutboxEntry;
    indexes: { 'by-status': string; 'by-createdAt': number; 'by-idempotencyKey': string };
  };
}

export type OfflineDb = IDBPDatabase<OfflineDbSchema>;
export type OfflineStore = StoreNames<OfflineDbSchema>;

type StoreLayout = { keyPath: string; autoIncrement?: boolean; indexes?: Record<string, string> };

const LAYOUT: Record<OfflineStore, StoreLayout> = {
  queryCache: { keyPath: 'key' },
  mutationQueue: {
    keyPath: 'id',
    autoIncrement: true,
    indexes: { 'by-timestamp': 'timestamp', 'by-status': 'status' },
  },
  clientes: { keyPath: 'id' },
  produtos: { keyPath: 'id' },
  pedidos: { keyPath: 'id' },
  roteiros: { keyPath: 'id' },
  syncMeta: { keyPath: 'key' },
  stockChecks: { keyPath: 'id', indexes: { 'by-cliente': 'cliente_id', 'by-synced': 'synced' } },
  tradeVisitas: { keyPath: 'id', indexes: { 'by-cliente': 'cliente_id', 'by-enviado': 'enviado' } },
  tradeFotosPendentes: { keyPath: 'id' },
  catalogs: { keyPath: '_pk', indexes: { 'by-table': 'table' } },
  pedidoOutbox: {
    keyPath: 'id',
    indexes: {
      'by-status': 'status',
      'by-createdAt': 'createdAt',
      'by-idempotencyKey': 'idempotencyKey',
    },
  },
};

/**
 * Adds what is missing, whichever version the device comes from, and never deletes or rewrites anything:
 * orders and visits that wait to be sent lie in this database.
 */
function addMissingStores(
  db: OfflineDb,
  transaction: IDBPTransaction<OfflineDbSchema, OfflineStore[], 'versionchange'>,
) {
  // Untyped from here: the layout is data, and the schema's types can't follow a loop over it.
  const stores = transaction as unknown as IDBPTransaction<unknown, string[], 'versionchange'>;
  for (const [name, { keyPath, autoIncrement, indexes = {} }] of Object.entries(LAYOUT)) {
    const store = db.objectStoreNames.contains(name as OfflineStore)
      ? stores.objectStore(name)
      : stores.db.createObjectStore(name, { keyPath, autoIncrement });
    for (const [index, field] of Object.entries(indexes)) {
      if (!store.indexNames.contains(index)) store.createIndex(index, field);
    }
  }
}

let shared: Promise<OfflineDb> | null = null;

function openWithLimit(): Promise<OfflineDb> {
  const drop = () => {
    if (shared === opening) shared = null;
  };
  const opening = new Promise<OfflineDb>((resolve, reject) => {
    let late = false;
    const timer = setTimeout(() => {
      late = true;
      reject(new Error('Timeout ao abrir IndexedDB'));
    }, OPEN_LIMIT_MS);
    openDB<OfflineDbSchema>(OFFLINE_DB_NAME, VERSION, {
      upgrade: (db, _from, _to, transaction) => addMissingStores(db, transaction),
      blocked: () => console.warn('[offlineDb] Upgrade bloqueado por outra aba/instância'),
      blocking: () => {
        console.warn('[offlineDb] Fechando conexão para liberar upgrade');
        void opening.then((db) => db.close()).catch(() => {});
        drop();
      },
      terminated: () => {
        console.warn('[offlineDb] Conexão IndexedDB encerrada pelo navegador');
        drop();
      },
    })
      .then((db) => {
        // Nobody would ever close this one, and an open connection blocks later upgrades.
        if (late) db.close();
        else resolve(db);
      }, reject)
      .finally(() => clearTimeout(timer));
  });
  opening.catch((error) => {
    console.warn('[offlineDb] Falha ao abrir IndexedDB:', error);
    drop();
  });
  return opening;
}

/** One connection for the whole app; after a failure the next call tries again. */
export function openOfflineDb(): Promise<OfflineDb> {
  shared ??= openWithLimit();
  return shared;
}

/** Asks the browser not to throw the device's data away when space runs short. Never fails. */
export async function requestPersistentStorage(): Promise<boolean> {
  try {
    if (!navigator.storage?.persist) return false;
    if (await navigator.storage.persisted()) return true;
    const granted = await navigator.storage.persist();
    if (!granted) console.warn('[offlineDb] Armazenamento persistente NÃO concedido');
    return granted;
  } catch {
    return false;
  }
}
