/*
 * Generates random histories for a fault test: some settings of the device and its network, and a
 * list of moments, each a group of deeds that overlap. The small arbitraries feed `deed`, and
 * `deed` and `networkFault` feed `anyHistory`; the types describe the drawn values for whoever
 * plays them. Deeds name their targets by small numbers instead of ids, so a deed can be drawn
 * without knowing what came before it.
 */
import fc from 'fast-check';
import type { NetworkFault } from './device';

/** What a salesperson, and bad luck, may do in one history. */
export type Deed =
  | { do: 'order'; tab: 0 | 1; lines: number; tappedTwice: boolean; triedOnline: boolean }
  | { do: 'plan-visit'; tab: 0 | 1; withId: boolean }
  | { do: 'change-visit'; tab: 0 | 1; which: number; status: string }
  | { do: 'drop-visit'; tab: 0 | 1; which: number }
  | { do: 'trade-visit'; tab: 0 | 1; photos: number; ruptures: number }
  | { do: 'edit-trade-visit'; tab: 0 | 1; which: number; photos: number; ruptures: number }
  | { do: 'count-shelf'; tab: 0 | 1; quantity: number }
  | { do: 'sync'; tab: 0 | 1 }
  | { do: 'resend'; tab: 0 | 1; which: number }
  | { do: 'wait'; minutes: number }
  | { do: 'sign-in'; seller: 0 | 1 }
  | { do: 'sign-out' }
  /** The server lets go of the session; nobody on the phone knows yet. */
  | { do: 'end-session' }
  /** The office deletes a planned visit that may still have changes on the phone. */
  | { do: 'office-deletes'; which: number }
  /** An order that is still being typed when whatever comes next happens. */
  | { do: 'type-order'; quantity: number };

export type History = {
  hasLocks: boolean;
  /** The deeds of one moment overlap: each begins when the others have gone some steps. */
  moments: { after: number; deed: Deed }[][];
  /**
   * Goes to `setTrouble` together with `kills` and `fullFor` once the first seller is signed in.
   */
  network: NetworkFault[];
  kills: number[];
  fullFor: number;
};

const tab = fc.constantFrom(0 as const, 1 as const);
/**
 * Counts back from the latest thing, modulo how many there are: with two visits, 0 is the latest,
 * 1 the one before, and 2 the latest again.
 */
const which = fc.nat(2);
/**
 * Zero is drawn too, so a trade visit may be saved without photos, without ruptures or without
 * either.
 */
const few = fc.nat(2);

/**
 * The weights add up to 43, so a sync is drawn in 8 of 43 cases and an order in 6; another kind of
 * deed would shift all these shares.
 */
const deed: fc.Arbitrary<Deed> = fc.oneof(
  {
    weight: 6,
    arbitrary: fc.record({
      do: fc.constant('order' as const),
      tab,
      lines: fc.integer({ min: 1, max: 3 }),
      tappedTwice: fc.boolean(),
      triedOnline: fc.boolean(),
    }),
  },
  { weight: 2, arbitrary: fc.record({ do: fc.constant('plan-visit' as const), tab, withId: fc.boolean() }) },
  {
    weight: 5,
    arbitrary: fc.record({
      do: fc.constant('change-visit' as const),
      tab,
      which,
      status: fc.constantFrom('realizada', 'cancelada', 'programada'),
    }),
  },
  { weight: 1, arbitrary: fc.record({ do: fc.constant('drop-visit' as const), tab, which }) },
  {
    weight: 2,
    arbitrary: fc.record({ do: fc.constant('trade-visit' as const), tab, photos: few, ruptures: few }),
  },
  {
    weight: 4,
    arbitrary: fc.record({
      do: fc.constant('edit-trade-visit' as const),
      tab,
      which,
      photos: few,
      ruptures: few,
    }),
  },
  {
    weight: 2,
    arbitrary: fc.record({ do: fc.constant('count-shelf' as const), tab, quantity: fc.nat(99) }),
  },
  { weight: 8, arbitrary: fc.record({ do: fc.constant('sync' as const), tab }) },
  { weight: 2, arbitrary: fc.record({ do: fc.constant('resend' as const), tab, which }) },
  {
    weight: 2,
    arbitrary: fc.record({ do: fc.constant('wait' as const), minutes: fc.constantFrom(1, 3, 20, 70) }),
  },
  {
    weight: 3,
    arbitrary: fc.record({
      do: fc.constant('sign-in' as const),
      seller: fc.constantFrom(0 as const, 1 as const),
    }),
  },
  { weight: 1, arbitrary: fc.constant({ do: 'sign-out' as const }) },
  { weight: 1, arbitrary: fc.constant({ do: 'end-session' as const }) },
  { weight: 2, arbitrary: fc.record({ do: fc.constant('office-deletes' as const), which }) },
  {
    weight: 2,
    arbitrary: fc.record({
      do: fc.constant('type-order' as const),
      quantity: fc.integer({ min: 1, max: 99 }),
    }),
  },
);

/**
 * 'none' is drawn in 8 of 13 cases and each of the five faults in 1 of 13, as they share the
 * weight of 5.
 */
const networkFault = fc.oneof(
  { weight: 8, arbitrary: fc.constant('none' as const) },
  {
    weight: 5,
    arbitrary: fc.constantFrom(
      'cut-before' as const,
      'cut-after' as const,
      'slow-answer' as const,
      'late-arrival' as const,
      'server-down' as const,
    ),
  },
);

/**
 * Ten moments of four deeds make at most 40 deeds. A moment has at least one deed, while `network`
 * and `kills` may be empty.
 */
export const anyHistory: fc.Arbitrary<History> = fc.record({
  hasLocks: fc.boolean(),
  moments: fc.array(fc.array(fc.record({ after: fc.nat(25), deed }), { minLength: 1, maxLength: 4 }), {
    minLength: 3,
    maxLength: 10,
  }),
  network: fc.array(networkFault, { maxLength: 30 }),
  kills: fc.array(fc.integer({ min: 1, max: 60 }), { maxLength: 4 }),
  fullFor: fc.nat(3),
});
