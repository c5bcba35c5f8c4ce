import { wholePercentReached } from '@/shared/numbers';
import { type GoalMonth, remainingDays } from './goalMonth';

/** May pass 100; without a goal nothing is reached. */
export const percentOfGoal = (reached: number, goal: number) => (goal > 0 ? (reached * 100) / goal : 0);

/** As the goals page and its legend tell it. */
export const goalTone = (percent: number) =>
  percent >= 70 ? 'success' : percent >= 50 ? 'warning' : 'danger';

export function revenueProgress(reached: number, goal: number, month: GoalMonth, now = new Date()) {
  const days = remainingDays(month, now);
  const missing = Math.max(0, goal - reached);
  return {
    percent: wholePercentReached(percentOfGoal(reached, goal)),
    days,
    /** What each remaining day must bring; null once nothing is missing or no day is left. */
    perDay: goal > 0 && days > 0 && missing > 0 ? missing / days : null,
  };
}
