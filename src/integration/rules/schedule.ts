export const syncFrequencies = ['interval', 'daily', 'weekly', 'monthly'] as const;
export type SyncFrequency = (typeof syncFrequencies)[number];

/** The schedule of one source, by the names of its columns. */
export type SyncScheduleSettings = {
  schedule_enabled: boolean;
  schedule_frequency: SyncFrequency;
  /** Times of day joined by commas, "06:00,12:00". */
  schedule_time: string;
  /** 0 is Sunday. None chosen counts as every day. */
  schedule_days_of_week: number[];
  schedule_interval_minutes: number;
};

export const defaultSyncSchedule: SyncScheduleSettings = {
  schedule_enabled: false,
  schedule_frequency: 'daily',
  schedule_time: '06:00',
  schedule_days_of_week: [1, 2, 3, 4, 5],
  schedule_interval_minutes: 60,
};

type StoredSchedule = {
  [Field in keyof SyncScheduleSettings]?:
    | (Field extends 'schedule_frequency' ? string : SyncScheduleSettings[Field])
    | null;
};

/** The five fields alone, what is missing or empty with its default. */
export const scheduleOf = (stored: StoredSchedule | null | undefined): SyncScheduleSettings => ({
  schedule_enabled: stored?.schedule_enabled ?? false,
  schedule_frequency:
    syncFrequencies.find((frequency) => frequency === stored?.schedule_frequency) ??
    defaultSyncSchedule.schedule_frequency,
  schedule_time: stored?.schedule_time || defaultSyncSchedule.schedule_time,
  schedule_days_of_week: stored?.schedule_days_of_week ?? defaultSyncSchedule.schedule_days_of_week,
  schedule_interval_minutes:
    stored?.schedule_interval_minutes || defaultSyncSchedule.schedule_interval_minutes,
});

/** In the order in which they were added. */
export function timesOf({ schedule_time }: Pick<SyncScheduleSettings, 'schedule_time'>): string[] {
  const times = schedule_time.split(',').filter(Boolean);
  return times.length > 0 ? times : [defaultSyncSchedule.schedule_time];
}

const sortedTimes = (schedule: SyncScheduleSettings) => timesOf(schedule).sort();

/** When a schedule runs next, as an ISO text, by the clock of whoever asks; null while it is off. */
export function computeNextSyncRun(schedule: SyncScheduleSettings, now = new Date()): string | null {
  if (!schedule.schedule_enabled) return null;
  if (schedule.schedule_frequency === 'interval')
    return new Date(now.getTime() + schedule.schedule_interval_minutes * 60_000).toISOString();

  const times = sortedTimes(schedule);
  const at = (monthsAhead: number, day: number, time = times[0]!) => {
    const [hour = 0, minute = 0] = time.split(':').map(Number);
    return new Date(now.getFullYear(), now.getMonth() + monthsAhead, day, hour, minute);
  };
  if (schedule.schedule_frequency === 'monthly') {
    const thisMonth = times.map((time) => at(0, 1, time)).find((moment) => moment > now);
    return (thisMonth ?? at(1, 1)).toISOString();
  }
  const days = schedule.schedule_frequency === 'weekly' ? schedule.schedule_days_of_week : [];
  const next = Array.from({ length: 8 }, (_, ahead) => now.getDate() + ahead)
    .flatMap((day) => times.map((time) => at(0, day, time)))
    .find((moment) => moment > now && (days.length === 0 || days.includes(moment.getDay())));
  return (next ?? at(0, now.getDate() + 1)).toISOString();
}

/**
 * The changes of a source, with its next run where they touch the schedule: worked out only then, since whatever runs
 * the schedule moves it on.
 */
export const withNextRun = <Changes extends object>(changes: Changes, schedule: SyncScheduleSettings) =>
  Object.keys(changes).some((name) => name.startsWith('schedule_'))
    ? { ...changes, schedule_next_run_at: computeNextSyncRun(schedule) }
    : changes;

/** The line under the editor. */
export function scheduleSummary(schedule: SyncScheduleSettings): string {
  const times = sortedTimes(schedule);
  const listed = times.join(', ');
  const isOnce = times.length === 1;
  switch (schedule.schedule_frequency) {
    case 'interval':
      return `Sincronização a cada ${schedule.schedule_interval_minutes} minutos.`;
    case 'daily':
      return isOnce
        ? `Executará diariamente às ${listed}.`
        : `Executará ${times.length}x por dia nos horários: ${listed}.`;
    case 'weekly':
      return isOnce
        ? `Executará nos dias selecionados às ${listed}.`
        : `Executará nos dias selecionados, ${times.length}x por dia: ${listed}.`;
    case 'monthly':
      return isOnce
        ? `Executará no 1º dia de cada mês às ${listed}.`
        : `Executará no 1º dia de cada mês, ${times.length}x: ${listed}.`;
  }
}

/** The short form in lists, such as "Diário 06:00"; null while the schedule is off. */
export function scheduleBadge(stored: StoredSchedule, weekly = 'Semanal'): string | null {
  if (!stored.schedule_enabled) return null;
  const { schedule_frequency, schedule_interval_minutes, schedule_time } = scheduleOf(stored);
  return schedule_frequency === 'interval'
    ? `${schedule_interval_minutes}min`
    : `${{ daily: 'Diário', weekly, monthly: 'Mensal' }[schedule_frequency]} ${schedule_time}`;
}
