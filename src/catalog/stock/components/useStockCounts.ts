import { useCallback, useState } from 'react';
import { useAskBeforeLeaving } from '@/kit/dialogs/useAskBeforeLeaving';
import { notice } from '@/shared/notices';
import { numberFault } from '@/shared/numbers';
import { useSaveStockCounts } from '../data/bulkStock';
import { COUNT_LIMITS } from '../rules/stockStatus';

/** Counted quantities by product id, until they are saved together. */
type Counts = ReadonlyMap<string, number>;

/** On a slow line more is typed while the first counts are being saved. */
const countedSince = (now: Counts, saved: Counts): Counts =>
  new Map([...now].filter(([id, quantity]) => saved.get(id) !== quantity));

/** Held by the page, so that a look at its other views keeps what was counted. */
export function useStockCounts() {
  const [counts, setCounts] = useState<Counts>(new Map());
  const { mutate, isPending } = useSaveStockCounts();
  const count = useCallback(
    (id: string, quantity: number) => setCounts((before) => new Map(before).set(id, quantity)),
    [],
  );

  useAskBeforeLeaving(counts.size > 0);

  function save() {
    // The row that refuses its count may have been scrolled out of the page.
    const fault = [...counts.values()].map((quantity) => numberFault(quantity, COUNT_LIMITS)).find(Boolean);
    if (fault) return notice.error('Corrija os estoques inválidos antes de salvar', { description: fault });
    mutate(counts, { onSuccess: () => setCounts((now) => countedSince(now, counts)) });
  }
  return { counts, count, save, isSaving: isPending };
}

export type StockCounts = ReturnType<typeof useStockCounts>;
