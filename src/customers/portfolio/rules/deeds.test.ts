/*
 * Checks which actions are offered to a salesperson, a leader and an administrator, depending on
 * whether the customer is linked. The comparison covers the order as well as the selection.
 */
import { expect, test } from 'vitest';
import { deedsFor } from './deeds';

/**
 * The common situation of all cases. Each case is spread over it last, so its own `statusKey`
 * replaces the 'ok' given here.
 */
const place = { showVinculoActions: true, hasOrder: true, hasBills: true, statusKey: 'ok' } as const;

test.each([
  {
    name: 'a salesperson with an own customer',
    who: { isVinculado: true, isAdmin: false },
    deeds: ['order', 'bills', 'orders', 'health', 'edit'],
  },
  {
    name: 'a leader with a free customer',
    who: { isVinculado: false, isAdmin: false },
    deeds: ['link', 'bills'],
  },
  {
    name: 'an administrator with a free customer',
    who: { isVinculado: false, isAdmin: true },
    deeds: ['order', 'linkSeller', 'bills', 'health', 'edit'],
  },
  {
    name: 'an administrator with a blocked customer of somebody',
    who: { isVinculado: true, isAdmin: true, statusKey: 'blocked' as const },
    deeds: ['linkSeller', 'bills', 'orders', 'health', 'edit', 'move', 'unlink'],
  },
])('$name may do $deeds', ({ who, deeds }) => expect(deedsFor({ ...place, ...who })).toEqual(deeds));
