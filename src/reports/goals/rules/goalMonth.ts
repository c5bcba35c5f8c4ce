/** A calendar month on the user's clock; `mes` counts from 1. */
export type GoalMonth = { mes: number; ano: number };

const FIRST_YEAR = 2024;

export const monthOf = (now: Date): GoalMonth => ({ mes: now.getMonth() + 1, ano: now.getFullYear() });

/** Goals are set ahead: the two coming years are always among them. */
export const goalYears = (now = new Date()) =>
  Array.from({ length: now.getFullYear() + 3 - FIRST_YEAR }, (_, place) => FIRST_YEAR + place);

/** From the month's first instant up to, and without, the next one's. */
export const monthBounds = ({ mes, ano }: GoalMonth) => ({
  p_inicio: new Date(ano, mes - 1, 1).toISOString(),
  p_antes: new Date(ano, mes, 1).toISOString(),
});

/** Today is not counted: on the last day of the month none is left. */
export function remainingDays({ mes, ano }: GoalMonth, now = new Date()): number {
  const daysOfMonth = new Date(ano, mes, 0).getDate();
  const monthsAhead = (ano - now.getFullYear()) * 12 + mes - 1 - now.getMonth();
  if (monthsAhead === 0) return daysOfMonth - now.getDate();
  return monthsAhead > 0 ? daysOfMonth : 0;
}
