import { deviceText } from '@/shared/textStorage';
import { isDirty, type OrderDraft } from '../rules/draft';
import { keptPartOf } from '../rules/opening/keptDraft';
import type { KeptDraft } from '../rules/opening/keptRecord';
import type { SaveMemory } from '../rules/saving/saveMemory';

/** Long enough not to write at every key of a quantity. */
const WRITE_PAUSE_MS = 400;

type Kept = {
  draft: KeptDraft;
  /** Of a save that was under way when the app ended: the order may have arrived. */
  saveMemory: SaveMemory | null;
};

/** Keeps an order on the device while it is typed, so that neither a crash nor a reload costs a line. */
export function openKeptOrder(userId: string | null, orderId: string | null | undefined) {
  const key = `pedido-em-digitacao:${userId}:${orderId || 'novo'}`;
  let latest: OrderDraft | null = null;
  let saveMemory: SaveMemory | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function writeNow() {
    clearTimeout(timer);
    if (!latest || !userId) return;
    const kept: Kept = { draft: keptPartOf(latest), saveMemory };
    if (isDirty(latest)) deviceText.write(key, JSON.stringify(kept));
    else deviceText.remove(key);
    latest = null;
  }

  return {
    read(): Kept | null {
      try {
        const kept = JSON.parse(deviceText.read(key) ?? 'null') as Kept | null;
        return kept && Array.isArray(kept.draft?.items) ? kept : null;
      } catch {
        // Cut off while it was written; there is nothing to bring back.
        return null;
      }
    },
    write(draft: OrderDraft) {
      latest = draft;
      clearTimeout(timer);
      timer = setTimeout(writeNow, WRITE_PAUSE_MS);
    },
    writeNow,
    /** Written before the order is sent: sent again after a crash, it must be known as the same. */
    saveMemoryOf: (read: () => OrderDraft) => ({
      get current() {
        return saveMemory;
      },
      set current(memory: SaveMemory | null) {
        saveMemory = memory;
        latest = read();
        writeNow();
      },
    }),
    forget() {
      clearTimeout(timer);
      latest = null;
      deviceText.remove(key);
    },
  };
}

export type KeptOrder = ReturnType<typeof openKeptOrder>;
