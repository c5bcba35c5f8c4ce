import { companyText } from '@/shared/enteredCompany';
import { isDirty, type OrderDraft } from '../rules/draft';
import { keptPartOf } from '../rules/opening/keptDraft';
import type { KeptDraft } from '../rules/opening/keptRecord';
import type { SaveMemory } from '../rules/saving/saveMemory';

/** Long enough not to write at every key of a quantity. */
const WRITE_PAUSE_MS = 400;
/** Nobody waits for an order from last week. */
const KEPT_FOR_MS = 7 * 24 * 60 * 60_000;

type Kept = {
  draft: KeptDraft;
  /** Of a save that was under way when the app ended: the order may have arrived. */
  saveMemory: SaveMemory | null;
  savedAt: number;
};

/** What the form was opened for. Unfinished work for another customer or order stays where it is. */
export type Opening = {
  orderId?: string | null;
  replicateFromOrderId?: string | null;
  preselectedClientId?: string | null;
};

const CHANGED = 'pedido:';

function isFor(opening: Opening, place: string, { draft }: Kept): boolean {
  if (opening.orderId) return place === CHANGED + opening.orderId;
  if (opening.replicateFromOrderId) return place === placeOf(opening, '');
  const isNew = !place.startsWith(CHANGED);
  return isNew && (!opening.preselectedClientId || draft.clientId === opening.preselectedClientId);
}

function placeOf({ orderId, replicateFromOrderId }: Opening, clientId: string): string {
  if (orderId) return CHANGED + orderId;
  return replicateFromOrderId ? `copia:${replicateFromOrderId}` : `novo:${clientId}`;
}

/** Keeps an order on the device while it is typed, so that neither a crash nor a reload costs a line. */
export function openKeptOrder(userId: string | null, opening: Opening) {
  const key = `pedidos-em-digitacao:${userId}`;
  /** Where this form's order stands; another customer moves it. */
  let place: string | null = null;
  let latest: OrderDraft | null = null;
  let saveMemory: SaveMemory | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;

  function readAll(): Record<string, Kept> {
    try {
      const all = JSON.parse(companyText.read(key) ?? '{}') as Record<string, Kept>;
      const isRecent = ([, kept]: [string, Kept]) => Date.now() - kept.savedAt < KEPT_FOR_MS;
      return Object.fromEntries(Object.entries(all).filter(isRecent));
    } catch {
      // Cut off while it was written; there is nothing to bring back.
      return {};
    }
  }

  function change(edit: (all: Record<string, Kept>) => void) {
    const all = readAll();
    edit(all);
    if (Object.keys(all).length > 0) companyText.write(key, JSON.stringify(all));
    else companyText.remove(key);
  }

  function writeNow() {
    clearTimeout(timer);
    if (!latest || !userId) return;
    const draft = latest;
    latest = null;
    change((all) => {
      if (place) delete all[place];
      place = placeOf(opening, draft.clientId);
      if (isDirty(draft)) all[place] = { draft: keptPartOf(draft), saveMemory, savedAt: Date.now() };
    });
  }

  function forget() {
    clearTimeout(timer);
    latest = null;
    if (place) change((all) => delete all[place!]);
    place = null;
  }

  return {
    /** The newest unfinished order that this opening may go on with; from then on it is this form's. */
    find(): Kept | null {
      const [found] = Object.entries(readAll())
        .filter(([where, kept]) => isFor(opening, where, kept))
        .sort(([, a], [, b]) => b.savedAt - a.savedAt);
      if (!found) return null;
      place = found[0];
      return found[1];
    },
    write(draft: OrderDraft) {
      if (isOver) return;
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
    forget,
    /** The order was saved or given up: nothing that still happens in its form brings it back. */
    finish() {
      forget();
      isOver = true;
    },
  };
}

export type KeptOrder = ReturnType<typeof openKeptOrder>;
