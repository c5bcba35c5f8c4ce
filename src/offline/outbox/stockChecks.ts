import { dataOrThrow, supabase } from '@/backend/client';
import { errorMessageOf } from '@/shared/errors';
import { isPermanentMutationError } from '../rules/sendFailures';
import type { StockCheckRecord } from '../rules/storedRecords';
import { openOfflineDb } from '../store/database';
import { enqueueMutation, replayMutationQueue } from './mutationQueue';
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

/** Of the company that the user works in, oldest first: the backend takes the last to arrive for the newest. */
export async function listUnsyncedStockChecks(): Promise<StockCheckRecord[]> {
  const identity = resolveOutboxIdentity();
  return (await listStockChecks())
    .filter((check) => !check.synced && belongsTo({ tenantId: check.tenant_id }, identity))
    .sort((a, b) => a.data_registro.localeCompare(b.data_registro));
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
    try {
      dataOrThrow(
        await requestAs(
          sender,
          supabase.from('stock_checks').upsert(row, { onConflict: 'id', ignoreDuplicates: true }),
        ),
      );
    } catch (refusal) {
      if (!isPermanentMutationError(errorMessageOf(refusal))) throw refusal;
      // It would wait here for ever, unseen. The queue of writes shows what is refused, and lets people decide.
      await enqueueMutation(
        { type: 'insert', table: 'stock_checks', data: row },
        { userId: sender.userId, tenantId: tenant_id },
      );
      await markStockCheckSynced(id);
      await replayMutationQueue();
      throw refusal;
    }
    await markStockCheckSynced(id);
  });
