/*
 * Checks the yearly purchase summary, the credit state and the ranking of products at their
 * limits, with a fixed date in place of today.
 */
import { describe, expect, test } from 'vitest';
import { creditOf, type PurchaseOrder, summarizePurchases, topProducts } from './purchases';

/**
 * Months count from 0, so this is noon on 20 May 2026, and the twelve months reach back to 20 May
 * 2025.
 */
const now = new Date(2026, 4, 20, 12);
const order = (data_pedido: string, valor_total: number): PurchaseOrder => ({
  id: data_pedido,
  numero: '1',
  data_pedido,
  valor_total,
  status: 'delivered',
});

describe('twelve months of buying', () => {
  test('the newer half is held against the older one', () => {
    // Three orders of 600 in all give an average of 200. June to November holds 200, December to
    // May 400, so the trend is (400 - 200) / 200, or 100 percent.
    const summary = summarizePurchases(
      [
        order('2026-05-02', 300),
        order('2025-12-31', 100),
        order('2025-11-30', 200),
        order('2025-05-10', 999),
      ],
      now,
    );
    // The last one is older than twelve months, so that it neither counts nor moves the trend.
    expect(summary).toMatchObject({ pedidosCount: 3, ticketMedio: 200, trend: 100 });
    expect(summary?.lastPedido.data_pedido).toBe('2026-05-02');
    // The list runs from June 2025 to May 2026: November is at index 5 and December at 6, on
    // either side of the halves.
    expect(summary?.monthlyData.map(({ total }) => total)).toEqual([
      0, 0, 0, 0, 0, 200, 100, 0, 0, 0, 0, 300,
    ]);
  });

  test('who bought long ago has a last purchase and nothing else', () =>
    expect(summarizePurchases([order('2025-01-10', 50)], now)).toMatchObject({
      pedidosCount: 0,
      ticketMedio: 0,
      trend: 0,
      lastPedido: { valor_total: 50 },
    }));

  test('who never bought has no figures', () => expect(summarizePurchases([], now)).toBeNull());
});

// 799 of 1000 is 79.9 percent and still free, while 800 hits the mark exactly. Without a limit no
// usage is worked out, and a block outranks everything.
test.each([
  ['ativo', 0, 500, 'Liberado'],
  ['ativo', 1000, 799, 'Liberado'],
  ['ativo', 1000, 800, 'Atenção'],
  ['bloqueado', 1000, 0, 'Bloqueado'],
])('%s customer with a limit of %i who owes %i: %s', (status, limite_credito, saldo_devedor, label) =>
  expect(creditOf({ status, limite_credito, saldo_devedor }).state.label).toBe(label),
);

test('a product counts once, at the price of its newest purchase', () => {
  const line = (id: string, total: number, price: number, date: string) =>
    ({ id, codigo: id, quantity: 1, total, price, date }) as const;
  // The newest line of 'a' stands between older ones, so neither first nor last place may decide
  // its price.
  const products = topProducts([
    line('a', 10, 10, '2026-01-02'),
    line('b', 50, 50, '2026-01-01'),
    line('a', 90, 9, '2026-03-01'),
    line('a', 5, 11, '2026-02-01'),
  ]);
  expect(products.map(({ id, total, price, quantity }) => [id, total, price, quantity])).toEqual([
    ['a', 105, 9, 3],
    ['b', 50, 50, 1],
  ]);
});
