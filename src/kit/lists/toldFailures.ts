/*
 * Records which failures each mounted caller of `useTold` shows, so that others can ask whether
 * one is already told and be notified of changes.
 */
import { useEffect, useId } from 'react';
import { createListeners } from '@/shared/listeners';
import type { QueryLike } from '@/shared/queryLike';

const tellers = new Map<string, readonly unknown[]>();
const listeners = createListeners<null>();

function tell(teller: string, failures: readonly unknown[]) {
  const before = tellers.get(teller) ?? [];
  // The effect runs after each render with a new array, so contents are compared: without this, a
  // subscriber that re-renders the caller would set off notices without end.
  if (failures.length === before.length && failures.every((failure, place) => failure === before[place]))
    return;
  if (failures.length > 0) tellers.set(teller, failures);
  else tellers.delete(teller);
  listeners.notify(null);
}

export const isTold = (failure: unknown) =>
  [...tellers.values()].some((failures) => failures.includes(failure));

export const isAnythingTold = () => tellers.size > 0;

export const subscribeTold = listeners.add;

/** Whoever shows by itself that these reads have failed says so here: the page need not tell it once more. */
export function useTold(queries: readonly Pick<QueryLike<unknown>, 'error'>[]) {
  const teller = useId();
  const failures = queries.map(({ error }) => error).filter(Boolean);
  useEffect(() => tell(teller, failures));
  useEffect(() => () => tell(teller, []), [teller]);
}
