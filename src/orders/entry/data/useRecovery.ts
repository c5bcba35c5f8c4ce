import { useEffect, useState } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { todayKey } from '@/shared/dates';
import { notice } from '@/shared/notices';
import type { DraftStore } from './draftStore';
import { type Opening, openKeptOrder } from './keptOrder';
import { hasCutOffSaveArrived } from './saving/cutOffSave';

/** Brings back what was typed before the app ended, and keeps what is typed now. */
export function useRecovery(
  store: DraftStore,
  opening: Opening & { roteiroId?: string | null },
  isOpened: boolean,
) {
  const { user } = useAuth();
  const userId = user?.id ?? null;
  // One opening is for one order: what it was opened with doesn't change.
  const [kept] = useState(() => openKeptOrder(userId, opening));
  const [found, setFound] = useState(() => kept.find());
  const isWaiting = found !== null;
  const [cutOff, setCutOff] = useState(() => found?.saveMemory && { ...found.saveMemory, at: found.savedAt });

  useEffect(() => {
    if (!cutOff) return;
    // A visit of another day is not the one on which the order was taken.
    const visit = todayKey(new Date(cutOff.at)) === todayKey() ? opening.roteiroId : null;
    hasCutOffSaveArrived(cutOff.key, visit)
      .catch(() => false)
      .then((hasArrived) => {
        setCutOff(null);
        if (!hasArrived) return;
        kept.forget();
        setFound(null);
        notice.success('O último pedido foi salvo', {
          description: 'O aplicativo tinha sido fechado antes da confirmação.',
        });
      });
  }, [cutOff, kept, opening.roteiroId]);

  useEffect(() => {
    // What was found stays on the device until the user has decided about it.
    if (!isOpened || isWaiting) return;
    const stop = store.subscribe(() => kept.write(store.read()));
    window.addEventListener('pagehide', kept.writeNow);
    return () => {
      stop();
      window.removeEventListener('pagehide', kept.writeNow);
    };
  }, [store, kept, isOpened, isWaiting]);

  return {
    kept,
    /** An order that was being typed when the app ended; `null` once it was taken back or dropped. */
    unfinished: isOpened && !cutOff ? (found?.draft ?? null) : null,
    resumeUnfinished: () => {
      if (!found) return;
      store.send({ type: 'draftRestored', kept: found.draft });
      kept.saveMemoryOf(store.read).current = found.saveMemory;
      setFound(null);
    },
    dropUnfinished: () => {
      kept.forget();
      setFound(null);
    },
    /** When the form is left on purpose. */
    forgetTyped: kept.finish,
  };
}
