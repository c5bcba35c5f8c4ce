import { supabase } from '@/backend/client';
import { isNetworkErrorMessage } from '@/backend/network';
import type { TableName } from '@/backend/tableEffects';
import { STUCK_AFTER_MS } from '@/shared/backoff';
import { errorMessageOf } from '@/shared/errors';
import { newId } from '@/shared/ids';
import { createListeners } from '@/shared/listeners';
import { notice } from '@/shared/notices';
import { countOf } from '@/shared/text';
import { getConnectionState, isNavigatorOnline, recordConnectionSample } from '../connection/monitor';
import { refreshQueries } from '../queries/refreshQueries';
import {
  afterFailure,
  describeRefusedWrite,
  isDue,
  isLongAgo,
  isMissingReference,
  isPermanentMutationError,
  ROW_GONE,
} from '../rules/sendFailures';
import type { NewMutation, QueuedMutation } from '../rules/storedRecords';
import { openOfflineDb } from '../store/database';
import { onWorkElsewhere } from './ownWork';
import { requestAs } from './requestAs';
import { belongsTo, currentAuthor, findSender, resolveOutboxIdentity, type Sender } from './sender';
import { rememberSentWrites } from './sentWrites';
import { changeUnsentWork, deleteUnsentWork } from './unsentWork';
import { whileAlone } from './whileAlone';

export type ReplayResult = { synced: number; failed: number; dead: number };

const isWaiting = (entry: QueuedMutation) => entry.status !== 'dead' && entry.status !== 'syncing';

/** The write belongs to the user who made it: it waits until that user is signed in again. */
export async function enqueueMutation(
  { type, table, data }: NewMutation,
  { userId, tenantId } = currentAuthor(),
): Promise<number> {
  const entry: Omit<QueuedMutation, 'id'> = {
    type,
    table,
    // With an id made here, an insert that is sent again after a lost answer leaves one row.
    data: type === 'insert' && !data.id ? { ...data, id: newId() } : data,
    timestamp: Date.now(),
    retries: 0,
    status: 'pending',
    lastError: null,
    nextAttemptAt: null,
    userId,
    tenantId,
  };
  return changeUnsentWork('mutationQueue', (store) => store.add(entry as QueuedMutation));
}

const listAllMutations = async (): Promise<QueuedMutation[]> =>
  // By their rising ids: a phone whose clock was set back would else send a change before the row that it changes.
  (await openOfflineDb()).getAll('mutationQueue');

async function listOwnMutations(): Promise<QueuedMutation[]> {
  const identity = resolveOutboxIdentity();
  return (await listAllMutations()).filter((entry) => belongsTo(entry, identity));
}

/** In the order in which they were made. With `all`, every entry of the device, whatever its state or user. */
export async function listDueMutations(all = false): Promise<QueuedMutation[]> {
  if (all) return listAllMutations();
  const now = Date.now();
  return (await listOwnMutations()).filter((entry) => isWaiting(entry) && isDue(entry, now));
}

export const claimQueuedMutation = (id: number): Promise<QueuedMutation | undefined> =>
  changeUnsentWork('mutationQueue', async (store) => {
    const entry = await store.get(id);
    if (!entry || !isWaiting(entry)) return undefined;
    const claimed: QueuedMutation = { ...entry, status: 'syncing', claimedAt: Date.now() };
    await store.put(claimed);
    return claimed;
  });

export const updateQueuedMutation = (id: number, fields: Partial<QueuedMutation>): Promise<void> =>
  changeUnsentWork('mutationQueue', async (store) => {
    const entry = await store.get(id);
    if (entry) await store.put({ ...entry, ...fields });
  });

export const deleteQueuedMutation = (id: number): Promise<void> => deleteUnsentWork('mutationQueue', id);

export const resetStuckMutations = (maxAgeMs = STUCK_AFTER_MS): Promise<number> =>
  changeUnsentWork('mutationQueue', async (store) => {
    const stuck = (await store.getAll()).filter(
      (entry) => entry.status === 'syncing' && isLongAgo(entry.claimedAt ?? entry.timestamp, maxAgeMs),
    );
    await Promise.all(stuck.map((entry) => store.put({ ...entry, status: 'pending' })));
    return stuck.length;
  });

/** The rows that are still to be created in the backend: what refers to one of them has to wait for it. */
export async function listRowsToCreate(): Promise<ReadonlyMap<unknown, 'waiting' | 'refused'>> {
  const inserts = (await listOwnMutations()).filter(({ type }) => type === 'insert');
  return new Map(inserts.map(({ data, status }) => [data.id, status === 'dead' ? 'refused' : 'waiting']));
}

/** What is still to be written to one table, oldest first. */
export const listWaitingWrites = async (table: string) =>
  (await listOwnMutations()).filter((entry) => entry.table === table && entry.status !== 'dead');

export const countQueuedMutations = async () =>
  (await listOwnMutations()).filter((entry) => entry.status !== 'dead').length;

/** Writes that the backend refused for good, or ten times: only the user can decide about them. */
export const listRefusedMutations = async () =>
  (await listOwnMutations()).filter((entry) => entry.status === 'dead');

/** Another ten attempts, for instance after the office gave the missing permission. */
export async function reviveRefusedMutations(): Promise<void> {
  for (const { id } of await listRefusedMutations()) {
    await updateQueuedMutation(id, { status: 'pending', retries: 0, nextAttemptAt: null });
  }
}

export async function executeQueuedMutation(entry: QueuedMutation, sender: Sender): Promise<void> {
  const table = supabase.from(entry.table as never);
  const { id, ...fields } = entry.data;
  const requests = {
    insert: () =>
      id
        ? table.upsert(entry.data as never, { onConflict: 'id', ignoreDuplicates: true })
        : table.insert(entry.data as never),
    update: () => table.update(fields as never, { count: 'exact' }).eq('id', id as never),
    delete: () => table.delete().eq('id', id as never),
  };
  const failureTexts = { insert: 'erro ao inserir', update: 'erro ao atualizar', delete: 'erro ao excluir' };
  if (!(entry.type in requests)) return;

  const { error, count } = await requestAs(sender, requests[entry.type]());
  if (error) throw new Error(error.message || failureTexts[entry.type], { cause: error });
  // Deleted meanwhile, or out of the user's reach: the backend alone would call that a success.
  if (entry.type === 'update' && count === 0) throw new Error(ROW_GONE);
}

const dueCounts = createListeners<number>();

export const subscribeMutationCount = dueCounts.add;

const notifyDueCount = async () => dueCounts.notify((await listDueMutations()).length);

onWorkElsewhere(() => void notifyDueCount());

const rowOf = ({ table, data }: QueuedMutation) => (data.id ? `${table}:${data.id}` : null);

/** A refused change that is sent again must not undo what was written to the same row since. */
async function forgetOvertaken(sent: QueuedMutation): Promise<void> {
  const row = rowOf(sent);
  if (!row || sent.type === 'insert') return;
  await changeUnsentWork('mutationQueue', async (store) => {
    for (const entry of await store.getAll()) {
      if (entry.status !== 'dead' || entry.type !== 'update' || entry.id > sent.id || rowOf(entry) !== row)
        continue;
      const left = Object.entries(entry.data).filter(([column]) => column === 'id' || !(column in sent.data));
      if (sent.type === 'delete' || left.length === 1) await store.delete(entry.id);
      else await store.put({ ...entry, data: Object.fromEntries(left) });
    }
  });
}

/** Sends what is due, in the order in which it was made. */
export async function replayMutationQueue(): Promise<ReplayResult> {
  const nothing: ReplayResult = { synced: 0, failed: 0, dead: 0 };
  if (!isNavigatorOnline() || !getConnectionState().isEffectivelyOnline) return nothing;
  return whileAlone('alteracoes', nothing, async () => {
    const result: ReplayResult = { synced: 0, failed: 0, dead: 0 };
    await resetStuckMutations();
    if (!(await findSender())) return result;

    const now = Date.now();
    // A later write to a row waits for the earlier ones: it would be overwritten by them, or find no row yet.
    const rowsWaiting = new Set<string | null>();
    const changed = new Set<string>();
    let lastRefusal = '';
    for (const entry of await listOwnMutations()) {
      const row = rowOf(entry);
      // Without its refused row a later change would find nothing, and be lost as if it had been written.
      if (entry.status === 'dead' && entry.type === 'insert' && row) rowsWaiting.add(row);
      if (entry.status === 'dead' || (row && rowsWaiting.has(row))) continue;
      const mayNeedEarlier = rowsWaiting.size > 0;
      rowsWaiting.add(row);
      if (!isWaiting(entry) || !isDue(entry, now)) continue;
      const claimed = await claimQueuedMutation(entry.id);
      if (!claimed) continue;

      const outcome = await sendMutation(claimed, mayNeedEarlier);
      if (outcome.kind === 'nobody') break;
      result[outcome.kind] += 1;
      if (outcome.kind === 'synced') changed.add(claimed.table);
      const isRowMissing = outcome.kind === 'dead' && claimed.type === 'insert';
      if (outcome.kind !== 'failed' && !isRowMissing) rowsWaiting.delete(row);
      if (outcome.kind === 'dead')
        lastRefusal = describeRefusedWrite({ ...claimed, lastError: outcome.message });
      if (outcome.kind !== 'synced' && isNetworkErrorMessage(outcome.message)) {
        recordConnectionSample(false, { timeout: true });
        break;
      }
      await notifyDueCount();
    }
    await notifyDueCount();
    refreshQueries(...([...changed] as TableName[]));
    if (result.dead > 0) tellRefused(result.dead, lastRefusal);
    return result;
  });
}

/** Changes a refused insert so that it may be accepted; null leaves it refused. */
export type InsertRemedy = (
  row: Record<string, unknown>,
  refusal: string,
) => Promise<Record<string, unknown> | null>;

const remedies = new Map<string, InsertRemedy>();

/** For tables whose rows can collide with what others wrote while this device had no signal. */
export const registerInsertRemedy = (table: string, remedy: InsertRemedy) => void remedies.set(table, remedy);

async function executeWithRemedy(entry: QueuedMutation, sender: Sender): Promise<void> {
  try {
    await executeQueuedMutation(entry, sender);
  } catch (refusal) {
    const remedy = entry.type === 'insert' ? remedies.get(entry.table) : undefined;
    const data = await remedy?.(entry.data, errorMessageOf(refusal)).catch(() => null);
    if (!data) throw refusal;
    await updateQueuedMutation(entry.id, { data });
    await executeQueuedMutation({ ...entry, data }, sender);
  }
}

type Outcome = { kind: 'synced' } | { kind: 'failed' | 'dead'; message: string } | { kind: 'nobody' };

/** `mayNeedEarlier`: a row that this one refers to may be among those still waiting. */
async function sendMutation(entry: QueuedMutation, mayNeedEarlier: boolean): Promise<Outcome> {
  const sender = await findSender(entry.userId);
  if (!sender) {
    await updateQueuedMutation(entry.id, { status: 'pending' });
    return { kind: 'nobody' };
  }
  try {
    await executeWithRemedy(entry, sender);
  } catch (failure) {
    const message = errorMessageOf(failure);
    console.error(`[offlineSync] ${entry.type} em ${entry.table} falhou:`, message);
    const isPermanent = isPermanentMutationError(message) && !(mayNeedEarlier && isMissingReference(message));
    const { dead, ...attempt } = afterFailure(entry.retries, isPermanent);
    await updateQueuedMutation(entry.id, {
      ...attempt,
      status: dead ? 'dead' : 'pending',
      lastError: message,
    });
    return { kind: dead ? 'dead' : 'failed', message };
  }
  await forgetOvertaken(entry);
  await rememberSentWrites([entry]);
  await deleteQueuedMutation(entry.id);
  return { kind: 'synced' };
}

const tellRefused = (count: number, reason: string) =>
  notice.error(
    `${countOf(count, 'alteração não foi aceita', 'alterações não foram aceitas')} pelo servidor`,
    {
      id: 'alteracoes-recusadas',
      description: `${reason}. Veja em Status de Conexão o que fazer.`,
      duration: 12_000,
    },
  );
