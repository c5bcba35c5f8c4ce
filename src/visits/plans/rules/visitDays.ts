/*
 * Divides customers among the visit days by place. Located customers are clustered, split until
 * there are enough groups, relieved where a day is too full, and put in order; with a base they
 * are then shared out anew by the time that travel leaves. Each day is finally put in visiting
 * order, and customers without a position are dealt out at the end. The order of the steps
 * matters, because the sharing expects the nearest day first.
 */
import { distanceKm, type Position } from '@/shared/geo';
import { centreOf, kmeans, lowestAt } from './kmeans';

/** A customer without a position stands at 0, 0. */
type EntradaPlanejamento<Cliente = unknown> = Position & { cliente: Cliente; frequencia: string };

export type WorkingDay = {
  /** Where the salesperson starts and ends. */
  base: Position | null;
  dayMinutes: number;
  visitMinutes: number;
  speedKmh: number;
};

export const usualWorkingDay: WorkingDay = { base: null, dayMinutes: 540, visitMinutes: 30, speedKmh: 40 };

/**
 * The usual day gives 540 / 30 = 18 visits. A visit longer than the day still leaves room for one,
 * so the capacity is never zero.
 */
export const dayCapacity = ({ dayMinutes, visitMinutes }: WorkingDay) =>
  Math.max(1, Math.floor(dayMinutes / visitMinutes));

/**
 * The most customers moved in one balancing; whatever is still too full after that stays so.
 */
const LARGEST_BALANCING = 50;
/** Groups on about the same latitude go from west to east. */
const SAME_LATITUDE = 0.05;

const largestAt = <Item>(groups: readonly Item[][]) => lowestAt(groups, (group) => -group.length);

/** Divides the largest group until every day has one; customers at one and the same place stay together. */
function split<Entry extends Position>(groups: Entry[][], dayCount: number, random: () => number): Entry[][] {
  const found = [...groups];
  while (found.length < dayCount) {
    const at = largestAt(found);
    const largest = found[at];
    // If even the largest group has one customer, none can be divided, and there are fewer groups
    // than days.
    if (!largest || largest.length < 2) break;
    const halves = kmeans(largest, 2, 30, random);
    found.splice(at, 1);
    found.push(...halves);
    // Only one half comes back when all stand at the same place. The same group would be picked
    // again forever, so the loop ends here.
    if (halves.length < 2) break;
  }
  return found;
}

/** Moves outlying customers from days with too many into days that still have room. */
function balance<Entry extends Position>(groups: readonly Entry[][], capacity: number): Entry[][] {
  // The groups are copied because the moves below change them in place.
  const found = groups.map((group) => [...group]);
  for (let moved = 0; moved < LARGEST_BALANCING; moved++) {
    const fullAt = largestAt(found);
    const full = found[fullAt];
    if (!full || full.length <= capacity) break;
    const centre = centreOf(full);
    const outlying = lowestAt(full, (entry) => -distanceKm(entry, centre));
    const entry = full[outlying] as Entry;
    // Each customer already in a day counts like 2 km: a day 5 km away with 10 customers scores 25
    // and beats one 1 km away with 15, which scores 31. Full days get infinity, which lowestAt
    // never picks, so -1 means that no day has room.
    const target = lowestAt(found, (group, index) =>
      index === fullAt || group.length >= capacity
        ? Number.POSITIVE_INFINITY
        : distanceKm(entry, centreOf(group)) + 2 * group.length,
    );
    if (target < 0) break;
    full.splice(outlying, 1);
    found[target]?.push(entry);
  }
  return found;
}

function inDayOrder<Entry extends Position>(groups: readonly Entry[][], base: Position | null): Entry[][] {
  const placed = groups.map((group) => ({ group, centre: centreOf(group) }));
  placed.sort((a, b) => {
    // Measured to the middle of each group, not to its nearest customer.
    if (base) return distanceKm(base, a.centre) - distanceKm(base, b.centre);
    const north = b.centre.latitude - a.centre.latitude;
    return Math.abs(north) > SAME_LATITUDE ? north : a.centre.longitude - b.centre.longitude;
  });
  return placed.map(({ group }) => group);
}

/** How many visits each day takes, when the way there and back is paid for with visits. */
function quotas(centres: readonly Position[], base: Position, total: number, day: WorkingDay): number[] {
  // A centre 40 km away at 40 km/h costs 120 minutes there and back and leaves 420 of 540. However
  // far it is, time for one visit remains.
  const available = centres.map((centre) => {
    const travel = (distanceKm(base, centre) / day.speedKmh) * 60 * 2;
    return Math.max(day.visitMinutes, day.dayMinutes - travel);
  });
  const all = available.reduce((sum, minutes) => sum + minutes, 0);
  // With 420 and 300 minutes left, 24 customers are divided into 14 and 10.
  const found = available.map((minutes) => Math.round((minutes / all) * total));
  const rest = total - found.reduce((sum, quota) => sum + quota, 0);
  // Rounding can miss the total. The nearest day takes what is over, and the farthest gives up
  // what is too much.
  if (rest > 0) found[0] = (found[0] as number) + rest;
  if (rest < 0) found[found.length - 1] = (found.at(-1) as number) + rest;
  // Raising a quota to 1 can only push the sum above the total, never below it, so the quotas
  // always cover all customers.
  return found.map((quota) => Math.max(1, quota));
}

function shareByTime<Entry extends Position>(
  groups: readonly Entry[][],
  base: Position,
  day: WorkingDay,
): Entry[][] {
  const byDistance = (from: Position, entries: readonly Entry[]) =>
    entries
      .map((entry) => ({ entry, distance: distanceKm(from, entry) }))
      .sort((a, b) => a.distance - b.distance)
      .map(({ entry }) => entry);
  // Nearest to the base first; the sort is stable, so this order decides between customers equally
  // far from a centre.
  let left = byDistance(base, groups.flat());
  const centres = groups.map(centreOf);
  const sizes = quotas(centres, base, left.length, day);
  // The days choose in turn, the nearest first, and each sees only what the earlier ones left.
  return centres.map((centre, index) => {
    const taken = byDistance(centre, left).slice(0, sizes[index]);
    // Compared as objects, so two customers at one place are not taken for the same.
    const gone = new Set(taken);
    left = left.filter((entry) => !gone.has(entry));
    return taken;
  });
}

/** From customer to the nearest next one, beginning at the base or else with the northernmost. */
function nearestNext<Entry extends Position>(group: readonly Entry[], base: Position | null): Entry[] {
  if (group.length < 2) return [...group];
  const left = [...group];
  // Without a base the northernmost customer is taken out of the list and opens the route; with
  // one the route is still empty here.
  const order = base
    ? []
    : left.splice(
        lowestAt(left, ({ latitude }) => -latitude),
        1,
      );
  let from: Position = order[0] ?? (base as Position);
  while (left.length > 0) {
    const here = from;
    const [next] = left.splice(
      lowestAt(left, (entry) => distanceKm(here, entry)),
      1,
    ) as [Entry];
    order.push(next);
    from = next;
  }
  return order;
}

/** One group of customers for each visit day: close together, not too many, the days near the base first. */
export function agruparClientesPorDia<Cliente>(
  entries: readonly EntradaPlanejamento<Cliente>[],
  dayCount: number,
  day: WorkingDay = usualWorkingDay,
  random: () => number = Math.random,
): EntradaPlanejamento<Cliente>[][] {
  const isLocated = ({ latitude, longitude }: Position) => latitude !== 0 || longitude !== 0;
  const located = entries.filter(isLocated);
  const base = day.base?.latitude && day.base.longitude ? day.base : null;

  let groups: EntradaPlanejamento<Cliente>[][] = [];
  if (located.length > 0) {
    groups = split(kmeans(located, dayCount, 50, random), dayCount, random);
    // Ordering comes after balancing, since moved customers shift the centres, and before the
    // sharing, whose quotas favour the first day.
    groups = inDayOrder(balance(groups, dayCapacity(day)), base);
    if (base) groups = shareByTime(groups, base, day);
    groups = groups.map((group) => nearestNext(group, base));
  }
  // Days for which there was no group are still returned, empty.
  const days = Array.from({ length: dayCount }, (_, index) => groups[index] ?? []);
  const lost = entries.filter((entry) => !isLocated(entry));
  // They go behind the day's route, one to each day in turn from the first, however full it is.
  for (const [index, entry] of lost.entries()) days[index % dayCount]?.push(entry);
  return days;
}
