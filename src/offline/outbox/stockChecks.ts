import { dataOrThrow, supabase } from '@/backend/client';
import type { StockCheckRecord } from '../rules/storedRecords';
import { openOfflineDb } from '../store/database';
import { requestAs } from './requestAs';
import { sendEach } from './sendEach';
import { belongsTo, resolveOutboxIdentity } from './sender';
import { changeUnsentWork, deleteUnsentWork } from './unsentWork';

export async function saveStockCheck(check: StockCheckRecord): Promise<void> {
  await changeUnsentWork('stockChecks', (store) => store.put(check));
}

export async function listStockChecks(clienteId?: string): Promise<StockCheckRecord[]> {
  const db = await openOfflineDb();
  return clienteId ? db.getAllFromIndex('stockChecks', 'by-cliente', clienteId) : db.getAll('stockChecks');
}

/** Of the company that the user works in. */
export async function listUnsyncedStockChecks(): Promise<StockCheckRecord[]> {
  const identity = resolveOutboxIdentity();
  return (await listStockChecks()).filter(
    (check) => !check.synced && belongsTo({ tenantId: check.tenant_id }, identity),
  );
}

export const countUnsyncedStockChecks = async () => (await listUnsyncedStockChecks()).length;

export const markStockCheckSynced = (id: string): Promise<void> =>
  changeUnsentWork('stockChecks', async (store) => {
    const check = await store.get(id);
    if (check) await store.put({ ...check, synced: true });
  });

export const deleteStockCheck = (id: string): Promise<void> => deleteUnsentWork('stockChecks', id);

/** With the id of the device, a reading whose answer was lost is not counted twice. */
export const flushStockChecks = () =>
  sendEach('contagens-estoque', listUnsyncedStockChecks, async (check, sender) => {
    const { id, tenant_id, cliente_id, produto_id, quantidade_estoque } = check;
    const row = { id, tenant_id, cliente_id, produto_id, quantidade_estoque };
    dataOrThrow(
      await requestAs(
        sender,
        supabase.from('stock_checks').upsert(row, { onConflict: 'id', ignoreDuplicates: true }),
      ),
    );
    await markStockCheckSynced(id);
  });
