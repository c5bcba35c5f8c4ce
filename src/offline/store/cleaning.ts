import { companySuffix } from '@/shared/enteredCompany';
import { forgetSentOrders } from '../outbox/orderStore';
import { clearCatalogReadiness } from './catalogReadiness';
import { OFFLINE_DB_NAME, openOfflineDb } from './database';
import { MIRROR_NAME } from './keyValue';
import { clearOfflineContext } from './offlineContext';
import { beginQueryCacheEra } from './queryCache';

/** Never add a store that holds work waiting to be sent: it must outlive every change of user. */
const DISPOSABLE = [
  'catalogs',
  'clientes',
  'produtos',
  'pedidos',
  'roteiros',
  'queryCache',
  'syncMeta',
] as const;

/** For a change of user: empties what can be emptied. Never fails. */
export async function clearOfflineData(): Promise<void> {
  clearCatalogReadiness();
  beginQueryCacheEra();
  try {
    const db = await openOfflineDb();
    // Store by store: one that can't be emptied must not keep the others full.
    await Promise.allSettled(DISPOSABLE.map((store) => db.clear(store)));
  } catch (error) {
    console.warn('[offlineDb] Não foi possível limpar dados locais:', error);
  }
}

/** For data of another scope: all of it goes, or the failure is told and the readiness stays. */
export async function clearCatalogCaches(): Promise<void> {
  beginQueryCacheEra();
  const db = await openOfflineDb();
  const transaction = db.transaction(DISPOSABLE, 'readwrite');
  await Promise.all([...DISPOSABLE.map((store) => transaction.objectStore(store).clear()), transaction.done]);
  clearCatalogReadiness();
}

/** Orders that have arrived go too: whoever uses the device next has no business with them. */
export async function clearOfflineDataOnLogout(userId?: string | null): Promise<void> {
  clearOfflineContext(userId);
  clearCatalogReadiness();
  for (const clear of [clearCatalogCaches, forgetSentOrders]) {
    try {
      await clear();
    } catch (error) {
      console.warn('[offlineDb] Falha ao limpar caches no logout:', error);
    }
  }
}

/** An operator leaves a company: nothing of it stays on the device. */
export async function forgetEnteredCompany(): Promise<void> {
  if (!companySuffix) return;
  for (const key of Object.keys(localStorage)) if (key.endsWith(companySuffix)) localStorage.removeItem(key);
  const databases = [OFFLINE_DB_NAME, MIRROR_NAME];
  // Another window may be at work there: it goes on, and this one need not wait.
  for (const name of databases) indexedDB.deleteDatabase(name);
}
