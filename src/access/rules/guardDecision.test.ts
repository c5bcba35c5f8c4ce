/*
 * Pins the order in which the access guard weighs its facts, by changing an approved salesperson a
 * little at a time.
 */
import { expect, test } from 'vitest';
import { decideProtected, type ProtectedFacts } from './guardDecision';

/**
 * The starting point that opens the screen, so each row below states only what differs.
 */
const approvedSalesperson: ProtectedFacts = {
  stillLoading: false,
  waitedLongEnough: false,
  signedIn: true,
  isOnline: true,
  lastUserUsableOffline: true,
  ownDataUsableOffline: true,
  profile: { aprovado: true, ativo: true },
  vendedor: { ativo: true },
};

// Null differs by field: empty marks on the profile pass, an empty `ativo` on the salesperson
// counts as deactivated, and a null `vendedor` is a person without such a record, who gets in.
// Undefined stands for data that has not arrived, as in the row for a slow line.
test.each<[string, Partial<ProtectedFacts>, ReturnType<typeof decideProtected>]>([
  ['an approved salesperson gets in', {}, 'open'],
  ['a person without a salesperson record gets in', { vendedor: null }, 'open'],
  ['the first seconds of loading wait', { stillLoading: true }, 'wait'],
  [
    'a slow line does not hold the screen back for ever',
    { stillLoading: true, waitedLongEnough: true, profile: undefined, vendedor: undefined },
    'open',
  ],
  ['nobody signed in goes to the sign-in', { signedIn: false }, 'sign-in'],
  [
    'a session lost without signal keeps its data',
    { signedIn: false, isOnline: false },
    'session-expired-offline',
  ],
  [
    'no session and nothing saved, offline',
    { signedIn: false, isOnline: false, lastUserUsableOffline: false },
    'sign-in',
  ],
  [
    'unapproved comes before deactivated',
    { profile: { aprovado: false, ativo: true }, vendedor: { ativo: false } },
    'awaiting-approval',
  ],
  ['a login switched off waits too', { profile: { aprovado: true, ativo: false } }, 'awaiting-approval'],
  ['empty approval marks pass', { profile: { aprovado: null, ativo: null } }, 'open'],
  ['a deactivated salesperson', { vendedor: { ativo: false } }, 'deactivated'],
  ['an empty active mark counts as deactivated', { vendedor: { ativo: null } }, 'deactivated'],
  ['offline with data of this person', { isOnline: false }, 'open'],
  [
    'offline on a device that never read this person',
    { isOnline: false, ownDataUsableOffline: false },
    'offline-unavailable',
  ],
])('%s', (_name, facts, decision) => {
  // The merge is shallow: a row that gives `profile` replaces the whole object, so it must spell
  // out both marks.
  expect(decideProtected({ ...approvedSalesperson, ...facts })).toBe(decision);
});
