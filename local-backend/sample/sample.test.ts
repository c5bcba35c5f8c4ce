/*
 * Fills a fresh database as of a given moment and reads back what the first screens show. The test
 * does this for two very different dates and expects equal results, which holds only if chance in
 * the sample is independent of the calendar. Nothing may be dated after the moment itself.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createTestDatabase } from '../server/testDatabase';
import { fillSample } from './index';

afterEach(() => vi.useRealTimers());

/** What people see first: today's route, today's orders, proposals, tickets, who owes. */
async function companyOn(moment: string) {
  const now = new Date(moment);
  // The database goes by the same clock: it judges the newest orders.
  vi.useFakeTimers({ toFake: ['Date'], now });
  // Opened once the clock is set. Only Date is replaced, so real timers go on running for whatever
  // waits on them.
  const db = await createTestDatabase();
  try {
    await fillSample(db, now);
    // Each list has a fixed order, as the comparison of arrays depends on it.
    const { rows } = await db.query<{ seen: unknown }>(
      `select json_build_object(
         'visits', (select json_agg(cliente_codigo order by vendedor_id, ordem_sequencia)
           from roteiros_visita where data_programada = $1::timestamptz::date),
         'orders', (select json_agg(json_build_array(cliente_codigo, status, valor_total, motivos_espera) order by id)
           from pedidos where data_pedido::date = $1::timestamptz::date),
         -- Whom they are about follows from what was bought up to this day.
         'signals', (select json_agg(id order by id) from sales_events),
         'tickets', (select json_agg(titulo order by id) from chamados_operacionais),
         'future', (select count(*) from pedidos where data_pedido > $1) +
           (select count(*) from flex_transaction where effective_at > $1)
       ) as seen`,
      [now],
    );
    return rows[0]!.seen as { visits: unknown[]; orders: unknown[]; future: number };
  } finally {
    // Closes the database even when filling or reading fails.
    await db.close();
  }
}

/**
 * Covers both fillings, since they run one after the other within a single test.
 */
const FILLING_TWICE_MS = 180_000;

test(
  'the company is the same on a Sunday that begins a month, just after midnight, as on any workday',
  async () => {
    const workday = await companyOn('2026-10-14T15:00:00-03:00');
    // Fixed numbers, because two empty companies would be equal as well.
    expect(workday.visits).toHaveLength(52);
    expect(workday.orders).toHaveLength(24);
    expect(workday.future).toBe(0);
    expect(await companyOn('2026-11-01T00:01:00-03:00')).toEqual(workday);
  },
  FILLING_TWICE_MS,
);
