import type { Query } from '@tanstack/query-core';
import { isNetworkErrorMessage } from '@/backend/network';
import { errorMessageOf } from '@/shared/errors';
import { getConnectionState, subscribeConnectionState } from '../connection/monitor';
import { queryClient } from './queryClient';

/** What still waits for an answer on the lost line, or went without one, can have the device's. */
async function askDeviceInstead() {
  const lacksAnswer = ({ state }: Query) => state.fetchStatus !== 'idle' || state.status === 'error';
  const waiting = queryClient.getQueryCache().findAll({ type: 'active', predicate: lacksAnswer });
  const isWaiting = { predicate: (query: Query) => waiting.includes(query) };
  await queryClient.cancelQueries(isWaiting);
  await queryClient.refetchQueries(isWaiting);
}

const isLineFailure = (error: unknown): boolean =>
  isNetworkErrorMessage(errorMessageOf(error)) || (error instanceof Error && isLineFailure(error.cause));

/** On a line that breaks and comes back within seconds nobody has to find the button that tries again. */
const askLostAgain = () =>
  queryClient.refetchQueries({
    type: 'active',
    predicate: ({ state }) =>
      state.status === 'error' && state.fetchStatus === 'idle' && isLineFailure(state.error),
  });

/** Each change of the line asks again. It may come without any event of the device, as when a weak signal recovers. */
export function followLine(): () => void {
  let { isEffectivelyOnline: wasOnline, lastCheckAt: lookedAt } = getConnectionState();
  return subscribeConnectionState(({ isEffectivelyOnline, lastCheckAt, consecutiveUnreachable }) => {
    const hasAnswered = lastCheckAt !== lookedAt && consecutiveUnreachable === 0;
    lookedAt = lastCheckAt;
    if (isEffectivelyOnline && !wasOnline) {
      console.info('[OfflineSync] Servidor alcançável de novo — reconsultando tudo');
      void queryClient.invalidateQueries();
    } else if (isEffectivelyOnline && hasAnswered) void askLostAgain();
    if (!isEffectivelyOnline && wasOnline) void askDeviceInstead();
    wasOnline = isEffectivelyOnline;
  });
}
