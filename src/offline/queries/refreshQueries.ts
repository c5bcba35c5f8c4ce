import { refreshTables } from '@/backend/queries';
import type { Change } from '@/backend/tableEffects';
import { queryClient } from './queryClient';

/** For what is written outside a screen. */
export const refreshQueries = (...changes: Change[]) => void refreshTables(queryClient, ...changes);
