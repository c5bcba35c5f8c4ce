import { companySuffix } from '@/shared/enteredCompany';
import { createListeners } from '@/shared/listeners';
import { queryClient } from '../queries/queryClient';

/** Queries whose keys begin so read what the user has done on this device, sent or not. */
export const OWN_WORK = 'trabalho-deste-aparelho';

const refreshOwnWork = () => void queryClient.invalidateQueries({ queryKey: [OWN_WORK] });

/** Windows share the stores, but each hears only of its own changes. */
const otherWindows =
  typeof window !== 'undefined' && 'BroadcastChannel' in window
    ? new BroadcastChannel(`trabalho${companySuffix}`)
    : null;

const changesElsewhere = createListeners<void>();

/** Another window has taken, sent or discarded something. */
export const onWorkElsewhere = changesElsewhere.add;

otherWindows?.addEventListener('message', () => {
  refreshOwnWork();
  changesElsewhere.notify();
});

/** Called by the stores themselves, so that no change can forget it. */
export function tellOwnWork() {
  refreshOwnWork();
  otherWindows?.postMessage(null);
}
