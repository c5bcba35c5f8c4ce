/** The same seed gives the same company every time, so that screenshots and tests can be compared. */
export function createRandom(seed: number, salt = 0) {
  let state = seed;
  /** From 0 up to, never reaching, 1. */
  const next = () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14) ^ salt) >>> 0) / 2 ** 32;
  };
  const between = (low: number, high: number) => low + next() * (high - low);
  const whole = (low: number, high: number) => Math.floor(between(low, high + 1));
  const digits = (length: number) => Array.from({ length }, () => whole(0, 9));
  return {
    between,
    whole,
    chance: (probability: number) => next() < probability,
    pick: <T>(list: readonly T[]): T => list[Math.floor(next() * list.length)]!,
    sample: <T>(list: readonly T[], count: number): T[] => {
      const rest = [...list];
      return Array.from(
        { length: Math.min(count, rest.length) },
        () => rest.splice(Math.floor(next() * rest.length), 1)[0]!,
      );
    },
    id: () =>
      'xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx'.replace(/x/g, () => Math.floor(next() * 16).toString(16)),
    /** With valid check digits, in its mask. */
    cnpj: () => {
      const number = [...digits(8), 0, 0, 0, 1];
      for (let round = 0; round < 2; round++) {
        const sum = number.reduce(
          (total, digit, index) => total + digit * (2 + ((number.length - 1 - index) % 8)),
          0,
        );
        number.push(sum % 11 < 2 ? 0 : 11 - (sum % 11));
      }
      return number.join('').replace(/(..)(...)(...)(....)(..)/, '$1.$2.$3/$4-$5');
    },
    phone: () => `(19) 9${digits(4).join('')}-${digits(4).join('')}`,
  };
}

export type Random = ReturnType<typeof createRandom>;

/**
 * Chance of its own for one part of the company. What depends on the weekday or the month draws from such a
 * branch, or else everything after it would change with the date.
 */
export function branchOf(random: Random): Random {
  const seed = () => random.whole(0, 2 ** 32 - 1);
  return createRandom(seed(), seed());
}

export const cents = (value: number) => Math.round(value * 100) / 100;
