import fc from 'fast-check';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { fetchCartMarket } from '@/b2b/data/market';
import { sendB2BOrder } from '@/b2b/data/orders';
import { priceCart } from '@/b2b/rules/order';
import { newId } from '@/shared/ids';
import { BUYER, type Office, openOffice } from './office';
import { ids } from './rules';
import { anyStory, live, type Story } from './story';

// It would send what waits on the device before the story gets there.
vi.mock('@/offline/sync/scheduler', () => ({ requestSync: () => {} }));

/**
 * What the form announces is what the backend books: total, taxes, FLEX, who pays it and whether the order waits, whatever
 * the office's rules. `npx tsx bench/orders.ts --runs 20000` writes the orders that the unit suite has no time for.
 */
const SAVES = Number(process.env.ORDER_RUNS || 200);
const SECONDS = Number(process.env.ORDER_SECONDS || 3000);
/** The suite writes the same orders each time; a longer search writes others. */
const SEED = Number(process.env.ORDER_SEED) || (process.env.ORDER_RUNS ? undefined : 48);

let office: Office;

beforeAll(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  office = await openOffice();
  // A long search opens one in each process at once.
}, 300_000);

afterAll(() => office?.close());

/** The customer's own order costs what his cart has shown. */
async function buy(units: ReadonlyMap<string, number>): Promise<string | null> {
  await office.enter(BUYER);
  const market = await fetchCartMarket(ids.customer(0), [...units.keys()]);
  const lines = [...units].map(([produtoId, quantidade]) => ({
    produtoId,
    quantidade,
    produtoCodigo: '',
    produtoNome: '',
    precoUnitario: 0,
    unidade: 'UN',
  }));
  const cart = priceCart(lines, market);
  // The portal shows such a cart, and doesn't send it.
  if (!(cart.total > 0)) return null;
  const order = { cliente: market.cliente!, cart, observacoes: '', prazoMinimo: 2 };
  const asked = { status: 'pending', valor_total: cart.total, motivos_espera: null };
  const orderId = newId();
  expect(await sendB2BOrder(orderId, order), 'portal').toMatchObject(asked);
  return orderId;
}

test(`form and backend judge ${SAVES} honest orders alike`, {
  timeout: (SECONDS + 600) * 1000,
}, async () => {
  const tally = { saved: 0, waiting: 0, reopened: { typedDraft: 0, approved: 0, portal: 0, imported: 0 } };
  const endsAt = performance.now() + SECONDS * 1000;
  let hasFailed = false;
  const tell = async (story: Story) => {
    // Some stories end before an order is sent, others hold two.
    if (!hasFailed && (tally.saved >= SAVES || performance.now() > endsAt)) return;
    try {
      await live(office, story, tally, buy);
    } catch (error) {
      hasFailed = true;
      throw error;
    }
  };
  const outcome = await fc.check(fc.asyncProperty(anyStory, tell), { numRuns: SAVES * 3, seed: SEED });
  const reopened = Object.entries(tally.reopened).map(([kind, count]) => `${count} ${kind}`);
  process.stdout.write(
    `orders: ${tally.saved} saved, ${tally.waiting} waiting, reopened ${reopened.join(', ')}, seed ${outcome.seed}\n`,
  );
  if (outcome.failed) {
    throw new Error(`seed ${outcome.seed}, ${JSON.stringify(outcome.counterexample?.[0], null, 1)}`, {
      cause: outcome.errorInstance,
    });
  }
  // Stories that all end before their save would agree on everything.
  expect(tally.saved, 'saved').toBeGreaterThanOrEqual(performance.now() > endsAt ? 1 : SAVES);
  if (tally.saved >= 200)
    expect(Math.min(tally.waiting, ...Object.values(tally.reopened)), 'of each kind').toBeGreaterThan(0);
});
