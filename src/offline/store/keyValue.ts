import { type IDBPDatabase, openDB } from 'idb';
import { companySuffix, companyText } from '@/shared/enteredCompany';

/**
 * Small texts that start-up and the route guards must read without waiting. The browser's synchronous storage
 * is the primary copy; where it can't be used, memory serves this run and a mirror database carries the
 * values across restarts.
 */
export const MIRROR_NAME = `korvalo-kv${companySuffix}`;
const MIRROR_STORE = 'kv';
const PROBE_KEY = '__kv_probe__';

/** `null` marks a removed key, so that a refill still under way doesn't bring it back. */
const memory = new Map<string, string | null>();
let syncStorageUsable: boolean | null = null;
let mirror: Promise<IDBPDatabase | null> | null = null;

function isSyncStorageUsable(): boolean {
  if (syncStorageUsable === null) {
    companyText.write(PROBE_KEY, '1');
    syncStorageUsable = companyText.read(PROBE_KEY) === '1';
    companyText.remove(PROBE_KEY);
  }
  return syncStorageUsable;
}

function openKvMirror(): Promise<IDBPDatabase | null> {
  mirror ??= new Promise((resolve) => {
    if (typeof indexedDB === 'undefined') return resolve(null);
    let givenUp = false;
    openDB(MIRROR_NAME, 1, {
      upgrade(db) {
        if (!db.objectStoreNames.contains(MIRROR_STORE)) db.createObjectStore(MIRROR_STORE);
      },
      blocked() {
        givenUp = true;
        resolve(null);
      },
    }).then(
      (db) => {
        if (givenUp) db.close();
        else resolve(db);
      },
      () => resolve(null),
    );
  });
  return mirror;
}

async function writeKvMirror(key: string, value: string | null) {
  try {
    const db = await openKvMirror();
    if (value === null) await db?.delete(MIRROR_STORE, key);
    else await db?.put(MIRROR_STORE, value, key);
  } catch {
    // The mirror only helps where the synchronous storage fails; the value stays there or in memory.
  }
}

export function kvGet(key: string): string | null {
  const stored = companyText.read(key);
  if (stored !== null) return stored;
  return isSyncStorageUsable() ? null : (memory.get(key) ?? null);
}

export function kvSet(key: string, value: string) {
  memory.set(key, value);
  if (!companyText.write(key, value)) syncStorageUsable = false;
  void writeKvMirror(key, value);
}

export function kvRemove(key: string) {
  memory.set(key, null);
  companyText.remove(key);
  void writeKvMirror(key, null);
}

/** Whether the start must wait for the refill before this key can be trusted to be absent. */
export function kvNeedsHydration(key: string): boolean {
  return !isSyncStorageUsable() || companyText.read(key) === null;
}

/** Refills memory from the mirror, once at start. Never fails. */
export async function hydratePersistentKv(): Promise<void> {
  try {
    const db = await openKvMirror();
    let cursor = await db?.transaction(MIRROR_STORE).store.openCursor();
    while (cursor) {
      const { key, value } = cursor;
      if (typeof key === 'string' && typeof value === 'string') {
        if (!memory.has(key) && companyText.read(key) === null) memory.set(key, value);
      }
      cursor = await cursor.continue();
    }
  } catch {
    // Without the mirror the app starts with what the synchronous storage holds.
  }
}
