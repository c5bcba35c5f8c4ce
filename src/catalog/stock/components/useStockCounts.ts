import { useCallback, useEffect, useState } from 'react';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import { notice } from '@/shared/notices';
import { useSaveStockCounts } from '../data/bulkStock';
import { isStockTooLarge, STOCK_TOO_LARGE } from '../rules/stockStatus';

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

  const hasCounts = counts.size > 0;
  useEffect(() => {
    if (!hasCounts) return;
    beginLongOperation();
    return endLongOperation;
  }, [hasCounts]);

  function save() {
    if ([...counts.values()].some(isStockTooLarge)) return notice.error(STOCK_TOO_LARGE);
    mutate(counts, { onSuccess: () => setCounts((now) => countedSince(now, counts)) });
  }
  return { counts, count, save, isSaving: isPending };
}

export type StockCounts = ReturnType<typeof useStockCounts>;
