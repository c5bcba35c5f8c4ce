const FRIDAY = 5;
const SATURDAY = 6;
const SUNDAY = 0;

/** Some days from now; nothing is delivered from Friday to Sunday. */
export function calcDataEntregaPadrao(days = 1, now = new Date()): Date {
  const date = new Date(now);
  date.setDate(date.getDate() + days);
  const daysToMonday = { [FRIDAY]: 3, [SATURDAY]: 2, [SUNDAY]: 1 }[date.getDay()] ?? 0;
  date.setDate(date.getDate() + daysToMonday);
  return date;
}
