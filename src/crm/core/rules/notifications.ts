/*
 * Turns open activities and tickets into one list of notifications, sorted by urgency, and words
 * their due dates. Both kinds are mapped to the same shape with a status, and that status alone
 * decides the order. The current moment is a parameter, so a caller can fix it.
 */
import { addDays, type DayKey, dayKeyOf, formatDayMonth } from '@/shared/dates';

export type CrmNotification = {
  id: string;
  type: 'activity' | 'ticket';
  title: string;
  description: string;
  /**
   * Null for tickets, and for activities that have no date.
   */
  due_date: string | null;
  status: 'overdue' | 'today' | 'upcoming';
  link: string;
};

type Activity = { id: string; title: string; type: string; due_date: string | null };
type Ticket = { id: string; titulo: string; prioridade: string; created_at: string };

const ACTIVITY_TEXTS: Record<string, string> = {
  call: 'Ligação',
  meeting: 'Reunião',
  task: 'Tarefa',
  email: 'E-mail',
};
const DAY_MS = 86_400_000;
/** Younger tickets are in the ordinary run of work. */
const WAITING_DAYS = 3;
/**
 * The position is the rank. A status missing here would get -1 from `indexOf` and jump to the
 * front.
 */
const ORDER = ['overdue', 'today', 'upcoming'];

/** What waits for somebody, the most pressing first. */
export function notificationsOf(
  activities: readonly Activity[],
  tickets: readonly Ticket[],
  now = new Date(),
): CrmNotification[] {
  const today = dayKeyOf(now);
  const fromActivities = activities.map(({ id, title, type, due_date }): CrmNotification => {
    // An activity without a date borrows the current moment, so it counts as due today, while the
    // `due_date` handed on stays null.
    const due = new Date(due_date ?? now);
    // The day is tested before the time: at 15:00, an activity due at 09:00 the same day is still
    // "today" and not overdue.
    const isToday = dayKeyOf(due) === today;
    return {
      id,
      type: 'activity',
      title,
      description: ACTIVITY_TEXTS[type] ?? 'Follow-up',
      due_date,
      status: isToday ? 'today' : due < now ? 'overdue' : 'upcoming',
      link: '/crm/activities',
    };
  });
  const fromTickets = tickets.flatMap(({ id, titulo, prioridade, created_at }): CrmNotification[] => {
    // Only full periods of 24 hours count: a ticket opened 2 days and 23 hours ago has age 2 and
    // is left out unless it is urgent.
    const age = Math.floor((now.getTime() - Date.parse(created_at)) / DAY_MS);
    const isUrgent = prioridade === 'urgente';
    if (!isUrgent && age < WAITING_DAYS) return [];
    return [
      {
        id,
        type: 'ticket',
        title: titulo,
        description: `Ticket ${isUrgent ? 'urgente' : `pendente há ${age} dias`}`,
        due_date: null,
        status: isUrgent ? 'overdue' : 'today',
        link: '/crm/tickets',
      },
    ];
  });
  // The sort is stable, so within one status activities stay ahead of tickets and each kind keeps
  // the order it came in.
  return [...fromActivities, ...fromTickets].sort(
    (a, b) => ORDER.indexOf(a.status) - ORDER.indexOf(b.status),
  );
}

/** "Hoje", "Amanhã", "Atrasado (05/03)", "12/03" */
export function dueLabel(due: string, now = new Date()): string {
  const today = dayKeyOf(now);
  const day: DayKey = dayKeyOf(new Date(due));
  // Only the day counts here, so something due earlier today reads "Hoje" and not "Atrasado".
  if (day === today) return 'Hoje';
  if (day === addDays(today, 1)) return 'Amanhã';
  return day < today ? `Atrasado (${formatDayMonth(day)})` : formatDayMonth(day);
}
