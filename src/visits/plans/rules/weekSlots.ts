import type { Position } from '@/shared/geo';
import { centreOf } from './kmeans';

export type Slot = {
  frequencia: 'semanal' | 'quinzenal' | 'mensal';
  /** 1 to 4 for a monthly visit. */
  visitWeek: number | null;
  visitFortnight: 1 | 2 | null;
};

type Candidate = Slot & { priority: number; label: string; weeks: readonly number[] };

const monthly = [0, 1, 2, 3].map(
  (week): Candidate => ({
    frequencia: 'mensal',
    visitWeek: week + 1,
    visitFortnight: null,
    priority: 1,
    label: `M${week + 1}`,
    weeks: [week],
  }),
);
const fortnightly = ([1, 2] as const).map(
  (visitFortnight): Candidate => ({
    frequencia: 'quinzenal',
    visitWeek: null,
    visitFortnight,
    priority: 2,
    label: `Q${visitFortnight}`,
    weeks: visitFortnight === 1 ? [0, 2] : [1, 3],
  }),
);
const weekly: Candidate = {
  frequencia: 'semanal',
  visitWeek: null,
  visitFortnight: null,
  priority: 3,
  label: 'S',
  weeks: [0, 1, 2, 3],
};
const candidates = [weekly, ...fortnightly, ...monthly];

const slotKind = (slot: Slot) =>
  candidates.find(
    ({ frequencia, visitWeek, visitFortnight }) =>
      frequencia === slot.frequencia &&
      visitWeek === slot.visitWeek &&
      visitFortnight === slot.visitFortnight,
  ) as Candidate;

/** "S", "Q1", "M3" */
export const slotLabel = (slot: Slot) => slotKind(slot).label;

/** The visits of each of the four weeks. */
export function cargaSemanal(slots: readonly Slot[]): number[] {
  const loads = [0, 0, 0, 0];
  for (const slot of slots)
    for (const week of slotKind(slot).weeks) loads[week] = (loads[week] as number) + 1;
  return loads;
}

const after = (room: readonly number[], { weeks }: Candidate) =>
  room.map((left, week) => (weeks.includes(week) ? left - 1 : left));
const sumOf = (room: readonly number[]) => room.reduce((sum, left) => sum + left, 0);

/** Lower is better, from the first figure that differs: often, then evenly spread over the weeks. */
const rank = (candidate: Candidate, room: readonly number[]) => {
  const left = after(room, candidate);
  const [least, most] = [Math.min(...left), Math.max(...left)];
  return [-candidate.priority, -least, most - least, -sumOf(left)];
};

function isBetter(a: readonly number[], b: readonly number[]) {
  const at = a.findIndex((figure, index) => figure !== b[index]);
  return at >= 0 && (a[at] as number) < (b[at] as number);
}

function choose(room: readonly number[], waiting: number): Candidate {
  let best: { candidate: Candidate; rank: number[] } | null = null;
  for (const candidate of candidates) {
    const hasRoom = candidate.weeks.every((week) => (room[week] as number) > 0);
    // Everybody after this one still has to get a visit.
    if (!hasRoom || sumOf(after(room, candidate)) < waiting) continue;
    const mine = rank(candidate, room);
    if (!best || isBetter(mine, best.rank)) best = { candidate, rank: mine };
  }
  return best?.candidate ?? (monthly[room.indexOf(Math.max(...room))] as Candidate);
}

/**
 * How often each customer of one day is visited: as often as leaves a visit for every other one. Those nearest to
 * the day's centre are served first.
 */
export function atribuirFrequenciasSemanais<Entry extends Position>(
  entries: readonly Entry[],
  capacity: number,
): (Slot & { entry: Entry })[] {
  const centre = centreOf(entries);
  const farOff = ({ latitude, longitude }: Position) =>
    (latitude - centre.latitude) ** 2 + (longitude - centre.longitude) ** 2;
  let room: readonly number[] = [capacity, capacity, capacity, capacity];
  return entries
    .toSorted((a, b) => farOff(a) - farOff(b))
    .map((entry, index) => {
      const chosen = choose(room, entries.length - index - 1);
      room = after(room, chosen);
      const { frequencia, visitWeek, visitFortnight } = chosen;
      return { entry, frequencia, visitWeek, visitFortnight };
    });
}
