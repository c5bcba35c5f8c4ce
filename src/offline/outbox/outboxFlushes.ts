/*
 * Keeps the totals of the latest recorded flush as JSON under one company-text key, where they can
 * be read back at any moment, and passes the same record to whoever has subscribed.
 */
import { companyText } from '@/shared/enteredCompany';
import { parseJsonLeniently } from '@/shared/json';
import { createListeners } from '@/shared/listeners';

/** The last flush that sent or failed anything. */
export type OutboxFlushRecord = { at: number; sent: number; failed: number };

const LAST_FLUSH_KEY = 'pedidoOutbox:lastFlush';
const flushes = createListeners<OutboxFlushRecord>();

export const subscribeOutboxFlush = flushes.add;

export const readLastOutboxFlush = () =>
  parseJsonLeniently<OutboxFlushRecord>(companyText.read(LAST_FLUSH_KEY));

export function recordOutboxFlush(sent: number, failed: number) {
  const record = { at: Date.now(), sent, failed };
  // Stored before the listeners run, so one that reads the record back finds this flush.
  companyText.write(LAST_FLUSH_KEY, JSON.stringify(record));
  flushes.notify(record);
}
