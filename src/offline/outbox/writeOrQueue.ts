import type { NewMutation } from '../rules/storedRecords';
import { enqueueMutation } from './mutationQueue';
import { sendOrQueue } from './sendOrQueue';
import { rememberSentWrites } from './sentWrites';

/** What happened to a write: it is in the backend, or it waits on the device. */
export type Kept = 'sent' | 'waiting';

export async function queueWrites(writes: readonly NewMutation[]): Promise<void> {
  for (const write of writes) await enqueueMutation(write);
}

/** Single rows, written by `send` or kept to be sent later. Either way the device knows of them from now on. */
export const writeOrQueue = (
  isOnline: boolean,
  writes: readonly NewMutation[],
  send: () => PromiseLike<unknown>,
): Promise<Kept> =>
  sendOrQueue<Kept>(
    isOnline,
    async () => {
      await send();
      await rememberSentWrites(writes);
      return 'sent';
    },
    async () => {
      await queueWrites(writes);
      return 'waiting';
    },
  );
