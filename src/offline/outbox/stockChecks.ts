import type { StockCheckRecord } from '../rules/storedRecords';
import { openOfflineDb } from '../store/database';
import { changeUnsentWork, deleteUnsentWork } from './unsentWork';

export async function saveStockCheck(check: StockCheckRecord): Promise<void> {
  await changeUnsentWork('stockChecks', (store) => store.put(check));
}

export async function listStockChecks(clienteId?: string): Promise<StockCheckRecord[]> {
  const db = await openOfflineDb();
  return clienteId ? db.getAllFromIndex('stockChecks', 'by-cliente', clienteId) : db.getAll('stockChecks');
}

// Filtered here: the database can't index booleans.
export const listUnsyncedStockChecks = async () => (await listStockChecks()).filter((check) => !check.synced);

export const countUnsyncedStockChecks = async () => (await listUnsyncedStockChecks()).length;

export const markStockCheckSynced = (id: string): Promise<void> =>
  changeUnsentWork('stockChecks', async (store) => {
    const check = await store.get(id);
    if (check) await store.put({ ...check, synced: true });
  });

export const deleteStockCheck = (id: string): Promise<void> => deleteUnsentWork('stockChecks', id);
