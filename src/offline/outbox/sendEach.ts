import { isNetworkErrorMessage } from '@/backend/network';
import { errorMessageOf } from '@/shared/errors';
import { findSender, type Sender } from './sender';
import { whileAlone } from './whileAlone';

/** `refused` are those of the failed that the backend has answered: the line is fine, and they may never go. */
export type SendCounts = { sent: number; failed: number; refused: number };

/**
 * One pass over what waits in a store of its own, such as visits or readings of a shelf. `send` can be repeated
 * without harm and marks the entry itself; one that fails stays as it is for the next pass.
 */
export async function sendEach<Entry extends { id: string; userId?: string | null }>(
  name: string,
  listWaiting: () => Promise<Entry[]>,
  send: (entry: Entry, sender: Sender) => Promise<void>,
): Promise<SendCounts> {
  return whileAlone(name, { sent: 0, failed: 0, refused: 0 }, async () => {
    const result = { sent: 0, failed: 0, refused: 0 };
    for (const entry of await listWaiting()) {
      const sender = await findSender(entry.userId);
      if (!sender) break;
      try {
        await send(entry, sender);
        result.sent += 1;
      } catch (failure) {
        const message = errorMessageOf(failure);
        console.error(`[outbox] Falha ao enviar ${name} ${entry.id}:`, message);
        result.failed += 1;
        // The others would each wait for the same silent line.
        if (isNetworkErrorMessage(message)) break;
        result.refused += 1;
      }
    }
    return result;
  });
}
