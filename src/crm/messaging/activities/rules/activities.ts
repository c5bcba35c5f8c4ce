/*
 * Converts a stored activity into the values its form edits, and holds the defaults of a new one
 * and the colour of each type. Stored nulls in the description and date become empty texts, while
 * the contact and opportunity ids stay null.
 */
import { formatTime, toDate, todayKey } from '@/shared/dates';

export const activityDefaults = {
  title: '',
  type: 'task',
  description: '',
  due_date: '',
  contact_id: null as string | null,
  opportunity_id: null as string | null,
};
export type ActivityForm = typeof activityDefaults;

/** A stored moment as people here typed it, in whatever zone it comes back. */
export function localMoment(stored: string | null): string {
  const date = toDate(stored);
  // Day and time are joined by a T, as in '2026-03-10T09:00', the same shape the form holds.
  return date ? `${todayKey(date)}T${formatTime(date)}` : '';
}

type StoredActivity = Omit<ActivityForm, 'description' | 'due_date'> & {
  description: string | null;
  due_date: string | null;
};

export const activityForm = (stored: StoredActivity): ActivityForm => ({
  title: stored.title,
  type: stored.type,
  description: stored.description ?? '',
  due_date: localMoment(stored.due_date),
  contact_id: stored.contact_id,
  opportunity_id: stored.opportunity_id,
});

export const activityTones: Record<string, string> = {
  call: 'info',
  meeting: 'purple',
  visit: 'success',
  email: 'orange',
  task: 'neutral',
  follow_up: 'warning',
};
