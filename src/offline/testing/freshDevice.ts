import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { vi } from 'vitest';

/** A browser's text storage that can be told to refuse every write. */
export class MemoryStorage {
  readonly values = new Map<string, string>();
  isFull = false;
  getItem(key: string) {
    return this.values.get(key) ?? null;
  }
  setItem(key: string, value: string) {
    if (this.isFull) throw new DOMException('full', 'QuotaExceededError');
    this.values.set(key, value);
  }
  removeItem(key: string) {
    this.values.delete(key);
  }
}

/** A device that never had the app: import what is tested after this, so that it starts anew as well. */
export function freshDevice(): MemoryStorage {
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.stubGlobal('localStorage', new MemoryStorage());
  return restartApp();
}

/** The next imports run as after a reload: what the device holds stays, what was in memory is gone. */
export function restartApp(): MemoryStorage {
  vi.resetModules();
  return globalThis.localStorage as unknown as MemoryStorage;
}
