/*
 * Checks that a kept order is found again only by an opening it belongs to, and that finishing or
 * moving it leaves no stray copy. Each lookup opens a fresh keeper, as a restarted app would, so
 * the stubbed storage is all that the keepers share.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { customer, market, openForm } from '../rules/fixture';
import { openKeptOrder } from './keptOrder';

const stored = new Map<string, string>();

beforeEach(() => {
  stored.clear();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
    removeItem: (key: string) => void stored.delete(key),
  });
});

function typeOrderFor(clientId: string, userId = 'ana') {
  const form = openForm(market({ customers: [customer('c1'), customer('c2')] }), clientId);
  form.add('a', 3);
  const kept = openKeptOrder(userId, { preselectedClientId: clientId });
  kept.write(form.draft);
  // Writes at once instead of waiting out the typing pause, so the tests need no fake timers.
  kept.writeNow();
  return { form, kept };
}

test('an unfinished order comes back to its own customer and user only', () => {
  typeOrderFor('c1');
  const second = typeOrderFor('c2');
  const found = (opening: Parameters<typeof openKeptOrder>[1], userId = 'ana') =>
    openKeptOrder(userId, opening).find()?.draft.clientId;
  expect(found({ preselectedClientId: 'c1' })).toBe('c1');
  // Either order may come back: the newest wins, but both can bear the same millisecond.
  expect(found({})).toBeDefined();
  expect(found({ orderId: 'o1' })).toBeUndefined();
  expect(found({ replicateFromOrderId: 'o1' })).toBeUndefined();
  expect(found({}, 'bia')).toBeUndefined();

  second.kept.finish();
  // A last answer of the backend reaches the form after the save.
  second.kept.write(second.form.draft);
  second.kept.writeNow();
  expect(found({ preselectedClientId: 'c2' })).toBeUndefined();
  expect(found({ preselectedClientId: 'c1' })).toBe('c1');
});

test('a save that was under way keeps its identity, and another customer moves the order', () => {
  const { form, kept } = typeOrderFor('c1');
  const memory = { signature: 's', key: 'k', localId: 'l' };
  // Setting `current` writes the draft together with the memory, without a call of `writeNow`.
  kept.saveMemoryOf(() => form.draft).current = memory;
  expect(openKeptOrder('ana', {}).find()?.saveMemory).toEqual(memory);

  kept.write(form.send({ type: 'customerChosen', clientId: 'c2' }));
  kept.writeNow();
  // The entry is stored under its customer, so the move must delete the one for c1 as well as add
  // the one for c2.
  expect(openKeptOrder('ana', { preselectedClientId: 'c1' }).find()).toBeNull();
  expect(openKeptOrder('ana', { preselectedClientId: 'c2' }).find()?.draft.items).toHaveLength(1);
});
