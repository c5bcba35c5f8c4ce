import { rightNow } from './clock';
/** A calendar day on the user's clock, "YYYY-MM-DD". */
export type DayKey = string;

const MS_PER_DAY = 24 * 60 * 60_000;
const two = (value: number) => String(value).padStart(2, '0');

export const dayKeyOf = (date: Date): DayKey =>
  `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;

export const todayKey = (now = rightNow()) => dayKeyOf(now);

/** Midnight of the day on the user's clock. `new Date("YYYY-MM-DD")` would be the evening before in Brazil. */
export function dateOfDay(day: DayKey): Date {
  const [year = 0, month = 1, date = 1] = day.slice(0, 10).split('-').map(Number);
  return new Date(year, month - 1, date);
}

export function addDays(day: DayKey, days: number): DayKey {
  const date = dateOfDay(day);
  date.setDate(date.getDate() + days);
  return dayKeyOf(date);
}

export const metasMonthNames = [
  'Janeiro',
  'Fevereiro',
  'Março',
  'Abril',
  'Maio',
  'Junho',
  'Julho',
  'Agosto',
  'Setembro',
  'Outubro',
  'Novembro',
  'Dezembro',
] as const;

/** Whole days from `from` to `to`; negative when `to` lies before. */
export const daysBetween = (from: DayKey, to: DayKey) =>
  Math.round((dateOfDay(to).getTime() - dateOfDay(from).getTime()) / MS_PER_DAY);

export type DateLike = Date | string | number | null | undefined;

/** A day key stays that day; anything else is a moment. Null for what is no date. */
export function toDate(value: DateLike): Date | null {
  if (value === null || value === undefined || value === '') return null;
  const date =
    typeof value === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(value) ? dateOfDay(value) : new Date(value);
  return Number.isNaN(date.getTime()) ? null : date;
}

const formatWith = (write: (date: Date) => string) => (value: DateLike) => {
  const date = toDate(value);
  return date ? write(date) : '';
};

/** "25/12/2026" */
export const formatDate = formatWith(
  (date) => `${two(date.getDate())}/${two(date.getMonth() + 1)}/${date.getFullYear()}`,
);
/** "25/12/26" */
export const formatShortDate = formatWith(
  (date) => `${two(date.getDate())}/${two(date.getMonth() + 1)}/${two(date.getFullYear() % 100)}`,
);
/** "25/12" */
export const formatDayMonth = formatWith((date) => `${two(date.getDate())}/${two(date.getMonth() + 1)}`);
/** "14:05" */
export const formatTime = formatWith((date) => `${two(date.getHours())}:${two(date.getMinutes())}`);
/** "14:05:09" */
export const formatTimeWithSeconds = formatWith((date) => `${formatTime(date)}:${two(date.getSeconds())}`);
/** "25/12 14:05:09", for lists of what a machine has done. */
export const formatLogTime = formatWith((date) => `${formatDayMonth(date)} ${formatTimeWithSeconds(date)}`);
/** "25/12/2026 14:05:09" */
export const formatExactTime = formatWith((date) => `${formatDate(date)} ${formatTimeWithSeconds(date)}`);
/** "25/12/2026 14:05" */
export const formatDateTime = formatWith((date) => `${formatDate(date)} ${formatTime(date)}`);
// Written out here: the first date that the browser puts into words takes a slow phone a twentieth of a second.
const WEEKDAYS = [
  'domingo',
  'segunda-feira',
  'terça-feira',
  'quarta-feira',
  'quinta-feira',
  'sexta-feira',
  'sábado',
];
const monthOf = (date: Date) => metasMonthNames[date.getMonth()]!.toLowerCase();

/** "25 de dezembro" */
export const formatDayOfMonth = formatWith((date) => `${two(date.getDate())} de ${monthOf(date)}`);
/** "sexta-feira, 25 de dezembro" */
export const formatLongDay = formatWith((date) => `${WEEKDAYS[date.getDay()]}, ${formatDayOfMonth(date)}`);
/** "dezembro de 2026" */
export const formatMonthOfYear = formatWith((date) => `${monthOf(date)} de ${date.getFullYear()}`);
/** "25 de dezembro de 2026" */
export const formatDayOfYear = formatWith((date) => `${two(date.getDate())} de ${formatMonthOfYear(date)}`);

/** "dezembro 2026" */
export const formatMonthAndYear = formatWith((date) => formatMonthOfYear(date).replace(' de ', ' '));

/** "há 5min"; from one day on the local date and time. */
export function formatAge(value: DateLike, now = new Date()): string {
  const date = toDate(value);
  if (!date) return '';
  const seconds = Math.max(0, Math.floor((now.getTime() - date.getTime()) / 1000));
  if (seconds < 60) return `há ${seconds}s`;
  if (seconds < 3600) return `há ${Math.floor(seconds / 60)}min`;
  if (seconds < 86_400) return `há ${Math.floor(seconds / 3600)}h`;
  return formatDateTime(date);
}

/** Reads "25/12/2026", "25/12/26", "25-12", "25122026" and "2026-12-25"; null when there is no such day. */
export function parseDay(text: string, now = new Date()): DayKey | null {
  const clean = text.trim();
  const iso = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(clean);
  const local =
    /^(\d{1,2})[/.\-\s](\d{1,2})(?:[/.\-\s](\d{4}|\d{2}))?$/.exec(clean) ??
    /^(\d{2})(\d{2})(\d{4}|\d{2})?$/.exec(clean);
  const parts = iso ? [iso[3], iso[2], iso[1]] : local?.slice(1);
  if (!parts) return null;
  const [day, month] = [Number(parts[0]), Number(parts[1])];
  const year = parts[2] ? Number(parts[2]) + (parts[2].length === 2 ? 2000 : 0) : now.getFullYear();
  const date = new Date(year, month - 1, day);
  return date.getMonth() === month - 1 && date.getDate() === day ? dayKeyOf(date) : null;
}
