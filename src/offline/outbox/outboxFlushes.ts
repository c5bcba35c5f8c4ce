import { parseJsonLeniently } from '@/shared/json';
import { createListeners } from '@/shared/listeners';
import { deviceText } from '@/shared/textStorage';

/** The last flush that sent or failed anything. */
export type OutboxFlushRecord = { at: number; sent: number; failed: number };

const LAST_FLUSH_KEY = 'pedidoOutbox:lastFlush';
const flushes = createListeners<OutboxFlushRecord>();

export const subscribeOutboxFlush = flushes.add;

export const readLastOutboxFlush = () =>
  parseJsonLeniently<OutboxFlushRecord>(deviceText.read(LAST_FLUSH_KEY));

export function recordOutboxFlush(sent: number, failed: number) {
  const record = { at: Date.now(), sent, failed };
  deviceText.write(LAST_FLUSH_KEY, JSON.stringify(record));
  flushes.notify(record);
}
