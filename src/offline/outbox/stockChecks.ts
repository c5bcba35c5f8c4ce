import type { StockCheckRecord } from '../rules/storedRecords';
import { openOfflineDb } from '../store/database';
import { deleteUnsentWork, openUnsentWork } from './unsentWork';

export async function saveStockCheck(check: StockCheckRecord): Promise<void> {
  const tx = await openUnsentWork('stockChecks');
  await Promise.all([tx.store.put(check), tx.done]);
}

export async function listStockChecks(clienteId?: string): Promise<StockCheckRecord[]> {
  const db = await openOfflineDb();
  return clienteId ? db.getAllFromIndex('stockChecks', 'by-cliente', clienteId) : db.getAll('stockChecks');
}

// Filtered here: the database can't index booleans.
export const listUnsyncedStockChecks = async () => (await listStockChecks()).filter((check) => !check.synced);

export const countUnsyncedStockChecks = async () => (await listUnsyncedStockChecks()).length;

export async function markStockCheckSynced(id: string): Promise<void> {
  const tx = await openUnsentWork('stockChecks');
  const check = await tx.store.get(id);
  if (check) await tx.store.put({ ...check, synced: true });
  await tx.done;
}

export const deleteStockCheck = (id: string): Promise<void> => deleteUnsentWork('stockChecks', id);
