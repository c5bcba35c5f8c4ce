/*
 * Starts the app: storage, connection watching and sync first, then the mounting of AppRoot. If
 * the stored user id must be refilled, rendering waits for the refill or five seconds, whichever
 * comes first; otherwise it happens at once. The refill runs in both cases and announces its end
 * with an event on window.
 */
import { createRoot } from 'react-dom/client';
import { installAutoPagination } from '@/backend/autoPagination';
import { supabase } from '@/backend/client';
import { startConnectionMonitor } from '@/offline/connection/monitor';
import { beginReadingSnapshot, dropLegacyQueryKeys } from '@/offline/queries/queryClient';
import { requestPersistentStorage } from '@/offline/store/database';
import { hydratePersistentKv, kvNeedsHydration } from '@/offline/store/keyValue';
import { startSyncScheduler } from '@/offline/sync/scheduler';
import { captureInstallPrompt } from '@/shell/install/data/installOffer';
import { registerServiceWorker } from '@/worker/registerServiceWorker';
import { AppRoot } from './AppRoot';

/** A device that lost its quick storage reads who the user is from the slower copy, but not for ever. */
const LONGEST_REFILL_WAIT_MS = 5_000;

beginReadingSnapshot();
captureInstallPrompt();
installAutoPagination(supabase);
startConnectionMonitor();
void requestPersistentStorage();
void dropLegacyQueryKeys();
startSyncScheduler();

/**
 * Asked before the refill begins, since refilling could change the answer.
 */
const mustWait = kvNeedsHydration('offline:lastContextUserId');
/**
 * A failure is swallowed here, so the event and the rendering still follow.
 */
const refill = hydratePersistentKv().catch(() => {});
const limit = new Promise<void>((resolve) => setTimeout(resolve, LONGEST_REFILL_WAIT_MS));
void refill.then(() => window.dispatchEvent(new Event('persistentkv:hydrated')));

const root = createRoot(document.getElementById('root') as HTMLElement);
if (mustWait) void Promise.race([refill, limit]).then(() => root.render(<AppRoot />));
else root.render(<AppRoot />);

void registerServiceWorker();
