/*
 * Colours a run's status; one without a tone here becomes neutral, with its text unchanged.
 */
import { StatusPill } from '@/kit/marks/StatusPill';

const TONES: Record<string, string> = { success: 'success', partial: 'warning', error: 'danger' };

export const SyncStatusBadge = ({ status }: { status: string }) => (
  <StatusPill tone={TONES[status] ?? 'neutral'} label={status} size="sm" />
);
