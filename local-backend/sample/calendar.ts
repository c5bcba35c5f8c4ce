const DAY_MS = 86_400_000;
/** São Paulo has no summer time any more. */
const OFFSET_MS = 3 * 3_600_000;

/** Days and hours as the people of the sample company live them, wherever the backend runs. */
export function createCalendar(now: Date) {
  const today = Math.floor((now.getTime() - OFFSET_MS) / DAY_MS) * DAY_MS + OFFSET_MS;
  const day = (offset: number) => new Date(today + offset * DAY_MS - OFFSET_MS).toISOString().slice(0, 10);
  return {
    now,
    /** `offset` days from today, as a date. */
    day,
    weekday: (offset: number) => new Date(today + offset * DAY_MS - OFFSET_MS).getUTCDay(),
    /** A moment of that day, at an hour such as 9.5; never in the future. */
    at: (offset: number, hour: number) => {
      const moment = today + offset * DAY_MS + hour * 3_600_000;
      // Just after midnight there is little of today to choose from.
      const elapsed = now.getTime() - today;
      return new Date(moment > now.getTime() ? today + elapsed * (hour / 24) : moment).toISOString();
    },
    /** The month of a moment, as `month` writes it. */
    monthOf: (moment: string) => new Date(Date.parse(moment) - OFFSET_MS).toISOString().slice(0, 7),
    hourNow: (now.getTime() - today) / 3_600_000,
    /** `offset` months from this one. */
    month: (offset: number) => {
      const [year, month] = day(0).split('-').map(Number) as [number, number];
      const index = year * 12 + month - 1 + offset;
      const ano = Math.floor(index / 12);
      const mes = (index % 12) + 1;
      return { ano, mes, text: `${ano}-${String(mes).padStart(2, '0')}` };
    },
  };
}

export type Calendar = ReturnType<typeof createCalendar>;
