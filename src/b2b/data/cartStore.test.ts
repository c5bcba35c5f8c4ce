/*
 * Tests that the cart store keeps carts and order ids over restarts, separates people and survives
 * damaged data. A restart is played by loading the module again while the stored texts remain.
 */
import { expect, test, vi } from 'vitest';

/**
 * It lies outside the store's module and so outlives each restart. It isn't emptied between tests
 * either: what one test writes for "ana" is there for the next.
 */
const stored = new Map<string, string>();
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, value: string) => stored.set(key, value),
  removeItem: (key: string) => stored.delete(key),
});

const rice = {
  produtoId: 'arroz',
  produtoCodigo: '1',
  produtoNome: 'Arroz',
  precoUnitario: 10,
  unidade: 'UN',
  quantidade: 2,
};

/** The app as it is opened anew. */
async function openApp() {
  // Without this, the import would return the loaded module, whose carts in memory would answer
  // instead of the stored texts.
  vi.resetModules();
  return import('./cartStore');
}

test('each person finds his own cart again, and whoever comes next an empty one', async () => {
  (await openApp()).changeCart('ana', () => [rice]);
  const { readCart } = await openApp();
  expect(readCart('ana').items).toEqual([rice]);
  expect(readCart('rui').items).toEqual([]);
  expect(readCart(undefined).items).toEqual([]);
});

test('a cart keeps the id of its order over restarts and changes, until the order is there', async () => {
  const first = (await openApp()).orderIdOfCart('ana');
  const app = await openApp();
  expect(app.readCart('ana').unanswered).toBe(first);
  expect(app.orderIdOfCart('ana')).toBe(first);
  app.changeCart('ana', () => [
    { ...rice, quantidade: 5 },
    { ...rice, produtoId: 'sal' },
  ]);
  expect(app.orderIdOfCart('ana')).toBe(first);
  // Of 5 "arroz" 2 were ordered, so 3 stay. Of "sal" the cart has 2 and the order 3, so that line
  // goes instead of falling below zero.
  app.settleOrder('ana', [rice, { produtoId: 'sal', quantidade: 3 }]);
  expect(app.readCart('ana')).toEqual({ items: [{ ...rice, quantidade: 3 }], unanswered: null });
  expect(app.orderIdOfCart('ana')).not.toBe(first);
});

test.each(['{"a":1}', '5', 'null', '[null, {"produtoId": 3}]', 'damaged'])(
  'a cart stored as %s is empty',
  async (text) => {
    // The text must be stored before the app opens, as the store reads a person's cart once and
    // then answers from memory.
    stored.set('b2b-cart:ana', text);
    expect((await openApp()).readCart('ana').items).toEqual([]);
  },
);
