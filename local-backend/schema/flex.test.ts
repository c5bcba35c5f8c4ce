/*
 * Runs the flex budget's SQL procedures against a test database filled with sample data and
 * compares balances, statements and order statuses after each scenario. Two property tests drive
 * random sequences of steps, and the rest play out single cases. `value` queries the database
 * directly, while `as` runs the same kind of query under a person's login, so rights count only
 * there. `faults` recomputes the balances from both statements and yields null when they agree,
 * because `jsonb_agg` over no rows is null. One database serves the tests in order: orders,
 * settings and month labels carry over, so a test has to set the flags that it depends on.
 */
import { randomUUID } from 'node:crypto';
import fc from 'fast-check';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { fillSample } from '../sample';
import { type Database, type Transaction, withClaims } from '../server/database';
import { createTestDatabase } from '../server/testDatabase';

let db: Database;
/**
 * Keyed by the part of the address before the @. `id` is the salesperson's id, and null for a
 * login that has no `vendedores` record, because the query joins that table from the left.
 */
const people: Record<string, { login: string; id: string | null }> = {};
/**
 * Ids in order of creation; an edit adds none. Tests take the latest with `at(-1)`, and one cuts
 * the list at a remembered length to see just its own orders.
 */
const orderIds: string[] = [];

beforeAll(async () => {
  db = await createTestDatabase({ fill: fillSample });
  const { rows } = await db.query<{ email: string; login: string; id: string | null }>(
    "select u.email, u.id as login, v.id from auth.users u left join vendedores v on v.user_id = u.id where u.email like '%@exemplo%'",
  );
  for (const { email, login, id } of rows) people[email.split('@')[0]!] = { login, id };
  // With no minimum value, small orders are not held back for their size. Negative balances start
  // out allowed, so tests of the limit switch that off for themselves.
  await db.exec(
    'update empresa_configuracoes set valor_minimo_pedido = 0; update flex_settings set flex_only_managers_transfer = false, flex_allow_negative_balance = true',
  );
  // These orders name no payment condition, which a debtor needs.
  await db.exec('delete from boletos');
}, 120_000);
// `db` is still undefined if the setup failed before its assignment; the optional call then keeps
// that failure from being joined by a second one.
afterAll(() => db?.close());

/**
 * Gives the first column of the first row, and undefined when there is no row. `T` is a claim by
 * the caller that nothing checks: sums arrive as strings, which is why callers wrap them in
 * `Number`.
 */
const value = async <T>(sql: string, args: unknown[] = [], tx: Pick<Transaction, 'query'> = db) =>
  Object.values((await tx.query<Record<string, T>>(sql, args)).rows[0] ?? {})[0] as T;
/**
 * The query must run on the `tx` that `withClaims` hands over; on `db` it would not carry the
 * claims. An unknown name fails at `people[who]!` before any SQL is sent.
 */
const as = <T>(who: string, sql: string, args: unknown[] = []) =>
  withClaims(db, { sub: people[who]!.login }, 'authenticated', (tx) => value<T>(sql, args, tx));

/**
 * The caller is the sender unless another is named, which lets a test try to move somebody else's
 * balance. A forbidden transfer comes back as `success: false` with a reason instead of being
 * thrown. The optional `id` identifies a request that is sent twice.
 */
const transfer = (from: string, to: string, amount: number, caller = from, id?: string) =>
  as<{ success: boolean; error: string | null }>(
    caller,
    'select transfer_flex_user_balance($1, $2, $3, $4, $5)',
    [people[from]!.id, people[to]!.id, amount, '', id],
  );
/**
 * Asks under the person's own login, so the answer is also what that person is allowed to see.
 */
const balanceOf = async (who: string) =>
  Number(await as<string>(who, 'select flex_saldo_mes($1)', [people[who]!.id]));
/**
 * Adds up the month's balance over the rows of `flex_account`, without a login. A transfer must
 * leave this sum as it was, whether it succeeds or is refused.
 */
const companyTotal = async () =>
  Number(await value<string>('select sum(flex_saldo_mes(vendedor_id)) from flex_account'));

/** One line at a share of its table price: above 1 it earns budget, below it spends. */
async function placeOrder(seller: string, share: number, orderId?: string, quantity = 3) {
  // Takes the seller's first active customer and the first product with more than 200 in stock, in
  // order of code. At a table price of 10.00, a share of 0.93 and a quantity of 3 give a unit
  // price of 9.30 and a total of 27.90. If no row fits, `value` yields undefined and this
  // destructuring throws.
  const [order, lines] = await value<[Record<string, unknown>, object[]]>(
    `select jsonb_build_array(
       jsonb_build_object('cliente_id', c.id, 'tabela_preco_id', c.tabela_preco_id, 'vendedor_id', c.vendedor_id,
         'status', 'pending', 'idempotency_key', gen_random_uuid(), 'valor_total', round(t.preco * $2::numeric, 2) * $3::int),
       jsonb_build_array(jsonb_build_object('produto_id', p.id, 'quantidade', $3::int, 'preco_referencia', t.preco,
         'preco_unitario', round(t.preco * $2::numeric, 2), 'valor_total', round(t.preco * $2::numeric, 2) * $3::int)))
     from clientes c join precos_produto t on t.tabela_preco_id = c.tabela_preco_id join produtos p on p.id = t.produto_id
     where c.vendedor_id = $1 and c.status = 'ativo' and p.estoque_disponivel > 200 order by c.codigo, p.codigo limit 1`,
    [people[seller]!.id, share, quantity],
  );
  const args = [JSON.stringify(order), JSON.stringify(lines)];
  // With an id the existing order is rewritten under the seller's login, so `seller` has to be
  // someone who may edit it. Without one a new order is created and its id remembered.
  if (orderId) {
    await as(seller, 'select update_pedido_com_itens($3, $1, $2)', [...args, orderId]);
  } else {
    orderIds.push(await as<string>(seller, 'select (create_pedido_com_itens($1, $2)).id', args));
  }
}

/**
 * Runs without a login, for status changes that are not themselves under test. Where the right to
 * make the change matters, tests go through `as` instead.
 */
const setStatus = (order: string | undefined, status: string) =>
  db.query('update pedidos set status = $2 where id = $1', [order, status]);

/** Everything recorded so far becomes one month older. */
async function passMonth() {
  // The clock stays where it is and the labels move: '2025-01' becomes '2024-12'. Rows of
  // `flex_user_month_close` keep their label, and `created_at` is not touched, so a closing still
  // belongs to the calendar month for which it was made.
  for (const table of ['flex_account', 'flex_transaction', 'flex_user_transaction']) {
    await db.exec(
      `update ${table} set reference_month = to_char(to_date(reference_month, 'YYYY-MM') - interval '1 month', 'YYYY-MM')`,
    );
  }
}

/** Accounts whose balance is not what either statement adds up to, and cancelled orders that still move something. */
const faults = () =>
  value(
    `select jsonb_agg(fault) from (
       select jsonb_build_object('account', a.vendedor_id, 'balance', a.current_balance, 'user', u.current_balance,
         'movements', m.total, 'userMovements', s.total) as fault
       from flex_account a join flex_user_account u using (tenant_id, vendedor_id),
       lateral (select coalesce(sum(private.flex_effect(transaction_type, amount)), 0) as total from flex_transaction t
         where t.vendedor_id = a.vendedor_id and t.reference_month = a.reference_month) m,
       lateral (select coalesce(sum(case transaction_type when 'TRANSFER_OUT' then -amount when 'MONTH_RESET' then 0 else amount end), 0) as total
         from flex_user_transaction t where t.vendedor_id = a.vendedor_id and t.reference_month = a.reference_month) s
       where a.current_balance <> m.total or u.current_balance <> m.total or s.total <> m.total
       union all
       select jsonb_build_object('cancelled', o.numero, 'effect', sum(private.flex_effect(transaction_type, amount)))
       from flex_transaction t join pedidos o on o.id = t.pedido_id where o.status = 'cancelled'
       group by o.numero having sum(private.flex_effect(transaction_type, amount)) <> 0
     ) found`,
  );

test('after any sequence of orders, edits, cancellations, transfers and closings the books agree', async () => {
  const seller = fc.constantFrom('vendedor', 'fernanda', 'rafael');
  // The first two shares spend budget, 1 is neutral and the last two earn.
  const share = fc.constantFrom(0.93, 0.97, 1, 1.08, 1.333);
  // `pick` is any natural number here, since the number of open orders is known only when the step
  // runs. Transfer amounts are in cents, from -5.00 to 900.00, and `to` may equal `seller`, so
  // forbidden transfers come up as well.
  const step = fc.oneof(
    fc.record({ do: fc.constant('order' as const), seller, share }),
    fc.record({ do: fc.constant('edit' as const), seller, share, pick: fc.nat() }),
    fc.record({ do: fc.constantFrom('invoice' as const, 'cancel' as const), pick: fc.nat() }),
    fc.record({
      do: fc.constant('transfer' as const),
      seller,
      to: seller,
      amount: fc.integer({ min: -500, max: 90_000 }),
    }),
    fc.record({ do: fc.constantFrom('close' as const, 'reopen' as const, 'month' as const) }),
    fc.record({ do: fc.constant('rules' as const), hierarchy: fc.boolean(), carries: fc.boolean() }),
  );
  // The database is not reset between runs, so each sequence starts from the books that the one
  // before it left. When a failure is shrunk, the shorter sequences also run on this changed state
  // and need not fail in the same way.
  await fc.assert(
    fc.asyncProperty(fc.array(step, { minLength: 6, maxLength: 14 }), async (steps) => {
      for (const each of steps) {
        // Read anew at each step, because earlier steps and runs change which orders are still
        // open. The result is null when none is.
        const openOrders = await value<{ id: string; email: string }[] | null>(
          `select jsonb_agg(jsonb_build_object('id', o.id, 'email', u.email) order by o.numero) from pedidos o
           join vendedores v on v.id = o.vendedor_id join auth.users u on u.id = v.user_id
           where o.id = any ($1) and o.status in ('pending', 'pending_approval')`,
          [orderIds],
        );
        // The remainder maps any number to an open order: 7 with three open orders picks index 1.
        // With none open the step does nothing.
        const picked = 'pick' in each ? openOrders?.[each.pick % openOrders.length] : undefined;
        const owner = picked?.email.split('@')[0];
        if (each.do === 'order') await placeOrder(each.seller, each.share);
        // The edit is sent by the order's owner; the seller drawn for the step is not used here.
        if (each.do === 'edit' && picked) await placeOrder(owner!, each.share, picked.id);
        if (each.do === 'invoice' && picked) await setStatus(picked.id, 'invoiced');
        if (each.do === 'cancel' && picked) {
          await as('admin', `update pedidos set status = 'cancelled' where id = $1`, [picked.id]);
        }
        if (each.do === 'transfer') {
          const amount = each.amount / 100;
          // Both figures must be read before the transfer, since they decide what it may do and
          // what it has to preserve.
          const [own, total] = [await balanceOf(each.seller), await companyTotal()];
          const { success } = await transfer(each.seller, each.to, amount);
          // Success is expected exactly when the two people differ, the amount is positive and the
          // sender's balance covers it. With 20.00 in hand, 20.00 goes through and 20.01 does not.
          expect(success).toBe(each.seller !== each.to && amount > 0 && amount <= own);
          expect(await companyTotal()).toBe(total);
        }
        if (each.do === 'close') await as('admin', `select close_flex_month(to_char(now(), 'YYYY-MM'))`);
        if (each.do === 'reopen') {
          // A random sequence may reopen a month that nobody has closed, so a refusal is no
          // failure here. The check of the books below still applies.
          await as('admin', `select reopen_flex_month(to_char(now(), 'YYYY-MM'))`).catch(() => {});
        }
        if (each.do === 'month') await passMonth();
        if (each.do === 'rules') {
          // The rules change in the middle of a sequence, so an order can be credited under one
          // distribution and cancelled under the other.
          await db.query('update flex_settings set flex_distribution_mode = $1, flex_month_carryover = $2', [
            each.hierarchy ? 'HIERARQUICA' : 'VENDEDOR_100',
            each.carries,
          ]);
        }
        // Checked after each step, with the step as the message, so a failure names the step that
        // upset the books.
        expect(await faults(), JSON.stringify(each)).toBeNull();
      }
    }),
    { numRuns: 15 },
  );
}, 120_000);

test('salespeople earn nothing but by invoiced orders, whatever they cancel after the month has turned', async () => {
  await db.exec(`update flex_settings set flex_allow_negative_balance = false, flex_month_carryover = true`);
  // Debts are forgiven when a month turns; from here on nobody can make any.
  await companyTotal();
  await passMonth();
  const start = await companyTotal();
  // Orders from this index on belong to this test; `earned` and the picks below leave older ones
  // alone.
  const before = orderIds.length;
  // Counts credits of this test's orders that are invoiced at this moment. An order that is
  // cancelled later drops out of the sum, and the ceiling falls with it.
  const earned = async () =>
    Number(
      await value<string>(
        `select coalesce(sum(t.amount), 0) from flex_transaction t join pedidos o on o.id = t.pedido_id
         where o.id = any ($1) and o.status = 'invoiced' and t.transaction_type = 'CREDIT'`,
        [orderIds.slice(before)],
      ),
    );
  const seller = fc.constantFrom('vendedor', 'fernanda');
  const share = fc.constantFrom(0.93, 1.333, 2);
  const pick = fc.nat();
  const step = fc.oneof(
    fc.record({ do: fc.constant('order' as const), seller, share }),
    fc.record({ do: fc.constantFrom('cancel' as const, 'ship' as const, 'invoice' as const), seller, pick }),
    fc.record({ do: fc.constant('give all' as const), seller }),
    fc.record({ do: fc.constant('month' as const) }),
  );
  // The element type is inferred from `step`, so the handwritten sequence below has to have the
  // same shape as the generated ones.
  const run = async (steps: (typeof step extends fc.Arbitrary<infer Step> ? Step : never)[]) => {
    for (const each of steps) {
      if (each.do === 'order') {
        await placeOrder(each.seller, each.share);
        // The seller also asks for the order to be processed directly, with an empty list. That
        // must not bring in a credit ahead of the invoice.
        await as(each.seller, `select process_order_flex_batch($1, '[]')`, [orderIds.at(-1)]);
      }
      if ('pick' in each && orderIds.length > before) {
        // With 20 older orders and 3 of this test, a pick of 7 gives index 20 + 1 = 21.
        const order = orderIds[before + (each.pick % (orderIds.length - before))];
        // The seller may well be refused a status. Either outcome is acceptable, as long as the
        // total stays under the ceiling.
        const bySeller = (status: string) =>
          as(each.seller, 'update pedidos set status = $2 where id = $1', [order, status]).catch(() => {});
        if (each.do === 'cancel') await bySeller('cancelled');
        if (each.do === 'ship') for (const status of ['approved', 'shipped']) await bySeller(status);
        if (each.do === 'invoice') {
          await db.query(
            `update pedidos set status = 'invoiced' where id = $1 and status not in ('draft', 'cancelled')`,
            [order],
          );
        }
      }
      if (each.do === 'give all') {
        const receiver = each.seller === 'vendedor' ? 'fernanda' : 'vendedor';
        // Empties the whole balance. With nothing to give the transfer is refused, and the result
        // is deliberately not looked at.
        await transfer(each.seller, receiver, await balanceOf(each.seller));
      }
      if (each.do === 'month') await passMonth();
      // An upper bound and not an equality, because orders below the price lower the total. The
      // 0.001 absorbs rounding of floating-point sums.
      expect(await companyTotal(), JSON.stringify(each)).toBeLessThanOrEqual(
        start + (await earned()) + 0.001,
      );
    }
  };
  // A fixed sequence goes first: earn, give it all away, let the month turn, then cancel the order
  // behind it. `pick: 0` means the order just placed only because no other order of this test
  // exists yet.
  await run([
    { do: 'order', seller: 'vendedor', share: 2 },
    { do: 'give all', seller: 'vendedor' },
    { do: 'month' },
    { do: 'cancel', seller: 'vendedor', pick: 0 },
  ]);
  await fc.assert(fc.asyncProperty(fc.array(step, { minLength: 6, maxLength: 14 }), run), { numRuns: 10 });
  await db.exec('update flex_settings set flex_allow_negative_balance = true');
}, 120_000);

test('a transfer that the rules forbid is refused with its reason, and moves nothing', async () => {
  const rules = (allowed: boolean, onlyManagers: boolean) =>
    db.query('update flex_settings set flex_allow_transfers = $1, flex_only_managers_transfer = $2', [
      allowed,
      onlyManagers,
    ]);
  await rules(true, true);
  const total = await companyTotal();
  expect(await transfer('vendedor', 'fernanda', 1)).toMatchObject({
    error: expect.stringMatching(/^Somente coordenadores/),
  });
  // The leader passes the rule about managers here, but is stopped because the balance is not his
  // own.
  expect(await transfer('vendedor', 'fernanda', 1, 'lider')).toMatchObject({
    error: expect.stringMatching(/próprio saldo/),
  });
  await rules(false, false);
  expect(await transfer('lider', 'fernanda', 1)).toMatchObject({
    error: expect.stringMatching(/desativadas/),
  });
  await rules(true, false);
  // A tenth of a cent is positive and yet no amount that can be moved; only the refusal is
  // checked, not its wording.
  expect(await transfer('lider', 'fernanda', 0.001)).toMatchObject({ success: false });
  expect(await transfer('lider', 'fernanda', 1e6)).toMatchObject({
    error: expect.stringMatching(/^Saldo insuficiente/),
  });
  expect(await companyTotal()).toBe(total);
});

test('a credit waits for the invoice, is shared up the hierarchy, and comes back from everybody when the order is cancelled', async () => {
  await db.exec(`update flex_settings set flex_distribution_mode = 'HIERARQUICA'`);
  const before = [await balanceOf('vendedor'), await balanceOf('lider')] as const;
  const pendingOf = async (who: string) =>
    Number(await as<string>(who, 'select flex_creditos_pendentes($1)', [people[who]!.id]));
  const waited = await pendingOf('vendedor');
  await placeOrder('vendedor', 1.5);
  expect([await balanceOf('vendedor'), await balanceOf('lider')]).toEqual(before);
  // Credits still waiting from earlier orders are subtracted, which leaves what this order alone
  // promises.
  const pending = (await pendingOf('vendedor')) - waited;
  // The status 'confirmed' is already enough to book the credit.
  await setStatus(orderIds.at(-1), 'confirmed');
  const earned = [(await balanceOf('vendedor')) - before[0], (await balanceOf('lider')) - before[1]] as const;
  expect(earned[0]).toBeGreaterThan(0);
  expect(earned[0]).toBeCloseTo(pending);
  expect(await pendingOf('vendedor')).toBeCloseTo(waited);
  // The leader's part of the whole is one fifth: of 10.00 earned, 8.00 go to the salesperson and
  // 2.00 to the leader.
  expect(earned[1] / (earned[0] + earned[1])).toBeCloseTo(0.2, 2);
  await as('admin', `update pedidos set status = 'cancelled' where id = $1`, [orderIds.at(-1)]);
  expect([await balanceOf('vendedor'), await balanceOf('lider')]).toEqual(before);
});

test('a sale above the price earns nothing where the platform does not allow it', async () => {
  await db.exec('update tenants set flex_allow_credit_above_base = false');
  await placeOrder('vendedor', 1.5);
  const waiting = await value(
    'select count(*)::int from private.creditos_flex_pendentes where pedido_id = $1',
    [orderIds.at(-1)],
  );
  // The flag is restored before the assertion, so a failure does not leave it off for the tests
  // that follow.
  await db.exec('update tenants set flex_allow_credit_above_base = true');
  expect(waiting).toBe(0);
});

test('closed again, a month keeps its notes; only administrators close it', async () => {
  const notes = () =>
    value(
      `select array_agg(distinct observacoes) from flex_user_month_close where reference_month = '2020-02'`,
    );
  await as('admin', `select close_flex_month('2020-02', 'Conferido')`);
  await as('admin', `select close_flex_month('2020-02')`);
  expect(await notes()).toEqual(['Conferido']);
  await expect(as('lider', `select reopen_flex_month('2020-02')`)).rejects.toMatchObject({ code: '42501' });
  await as('admin', `select reopen_flex_month('2020-02')`);
  // `array_agg` gives null only when there are no rows; a closing without notes would give an
  // array holding null. So reopening has removed the month's closings.
  expect(await notes()).toBeNull();
});

test('a closed month keeps its figures, and what comes later stands in the next open one', async () => {
  // Taken from the database's clock, so that the labels match those that the procedures write.
  const month = (ago: number) =>
    value<string>(`select to_char(now() - make_interval(months => $1), 'YYYY-MM')`, [ago]);
  const [now, last] = [await month(0), await month(1)];
  const closedWith = (which: string) =>
    value<string>(
      'select closing_balance from flex_user_month_close where reference_month = $1 and vendedor_id = $2',
      [which, people.vendedor!.id],
    ).then(Number);
  const booked = (which: string) =>
    value<string>('select private.flex_month_balance($1, $2)', [people.vendedor!.id, which]).then(Number);
  await placeOrder('vendedor', 0.91);
  const order = orderIds.at(-1);
  await passMonth();
  const ended = await booked(last);
  await as('admin', 'select close_flex_month($1)', [last]);
  await placeOrder('vendedor', 0.91);
  // The cancelled order was booked in the month that is now closed. Closing that month a second
  // time must still find the old figure, both in the closing and in the bookings.
  await setStatus(order, 'cancelled');
  await as('admin', 'select close_flex_month($1)', [last]);
  expect([await closedWith(last), await booked(last)]).toEqual([ended, ended]);
  expect(await faults()).toBeNull();

  // The running month can be closed, too: orders go on, and move the next one.
  await as('admin', 'select close_flex_month($1)', [now]);
  const held = await booked(now);
  await placeOrder('vendedor', 0.91);
  expect(await booked(now)).toBe(held);
  await as('admin', 'select reopen_flex_month($1)', [now]);
  // The order placed during the closing spent budget, and its debit counts in the running month
  // once that is open again.
  expect(await booked(now)).toBeLessThan(held);
  expect(await faults()).toBeNull();
  await expect(as('admin', `select close_flex_month('2099-01')`)).rejects.toThrow('ainda não começou');
});

test('a new month reaches everybody before their first visit, and nobody of another company', async () => {
  await passMonth();
  const behind = `select count(*)::int from flex_account where reference_month < to_char(now(), 'YYYY-MM')`;
  // More than one account has to lag behind, or the check after the single call would prove
  // nothing about the others.
  expect(await value(behind)).toBeGreaterThan(1);
  await as('vendedor', 'select flex_abre_mes()');
  expect(await value(behind)).toBe(0);
  expect(await faults()).toBeNull();
});

test('an adjustment reaches a salesperson without customers, once for each id; a leader makes none', async () => {
  const id = randomUUID();
  const adjust = (who: string) =>
    as(
      who,
      `select process_flex_transaction(current_tenant_id(), null, null, null, 'ADJUSTMENT', 0, 0, 0, 1, 50, 'Verba', $1, $2)`,
      [people.rafael!.id, id],
    );
  const before = await balanceOf('rafael');
  await adjust('admin');
  // The repeated id makes the second call a repetition: the balance rises by 50, not by 100.
  await adjust('admin');
  expect(await balanceOf('rafael')).toBeCloseTo(before + 50);
  await expect(adjust('lider')).rejects.toMatchObject({ code: '42501' });
});

test('a transfer asked for again after a lost answer moves its amount once', async () => {
  await db.exec('update flex_settings set flex_allow_transfers = true, flex_only_managers_transfer = false');
  await fillUpTo(50);
  const id = randomUUID();
  // Both calls must report success, yet 50 - 30 leaves 20. A second booking would show in the
  // balance.
  for (const _try of [1, 2])
    expect(await transfer('vendedor', 'fernanda', 30, 'vendedor', id)).toMatchObject({ success: true });
  expect(await balanceOf('vendedor')).toBeCloseTo(20);
});

test('an order that the budget bore when it was sent goes on, however the balance moves afterwards', async () => {
  await placeOrder('rafael', 0.93);
  // Writes the balance past the statements, so `faults` would report these accounts. Later tests
  // that call it start with `beginAnew`.
  await db.exec(`update flex_settings set flex_allow_negative_balance = false;
    update flex_account set current_balance = -1000`);
  expect(await as('vendedor', 'select enforce_flex_saldo_pedido($1)', [orderIds.at(-1)])).toMatchObject({
    blocked: false,
  });
});

test('an order beyond the budget stays a draft, and waits for an approver once it is sent all the same', async () => {
  await db.exec('update flex_settings set flex_allow_negative_balance = false');
  await db.exec('delete from flex_transaction');
  const statusOf = (order: string | undefined) => value('select status from pedidos where id = $1', [order]);
  await placeOrder('fernanda', 0.93);
  const order = orderIds.at(-1);
  expect(await statusOf(order)).toBe('draft');
  const enforce = (who: string) => as(who, 'select enforce_flex_saldo_pedido($1)', [order]);
  expect(await enforce('fernanda')).toMatchObject({ blocked: true });
  // Asking whether the budget covers the order changes nothing; only sending it asks for approval.
  expect(await value('select requer_aprovacao_preco from pedidos where id = $1', [order])).toBe(false);
  await as('fernanda', `update pedidos set status = 'pending' where id = $1`, [order]);
  expect(await statusOf(order)).toBe('pending_approval');
  const missing = () => as('lider', 'select flex_faltante_pedido($1)', [order]).then(Number);
  expect(await missing()).toBeGreaterThan(0);
  // Once approved it stays so, whoever asks.
  await as('lider', `update pedidos set status = 'pending', requer_aprovacao_preco = false where id = $1`, [
    order,
  ]);
  expect(await enforce('rafael')).toMatchObject({ blocked: false });
  expect([await statusOf(order), await missing()]).toEqual(['pending', 0]);
  // Only now does the budget pay for it.
  expect(await value('select count(*)::int from flex_transaction where pedido_id = $1', [order])).toBe(1);
});

/** With stock enough, each edit is of the same product. */
const beginAnew = (carries: boolean) =>
  db.exec(`delete from flex_user_month_close; delete from flex_user_transaction; delete from flex_account;
    update produtos set estoque_disponivel = 10000;
    update flex_settings set flex_allow_negative_balance = true, flex_month_carryover = ${carries}`);

/**
 * Books the difference between the target and the present balance, so it also takes away: from 80
 * to a target of 50 it adjusts by -30. No id is passed, so repeated calls are separate
 * adjustments.
 */
const fillUpTo = async (amount: number) =>
  as(
    'admin',
    `select process_flex_transaction(current_tenant_id(), null, null, null, 'ADJUSTMENT', 0, 0, 0, 1, $2, 'Verba', $1)`,
    [people.vendedor!.id, amount - (await balanceOf('vendedor'))],
  );

// Only a month that has turned without carry-over keeps what was paid. The order can still use
// that payment, but a cheaper edit returns nothing.
test.each([
  { month: 'has turned', carries: true, givesBack: true },
  { month: 'has turned', carries: false, givesBack: false },
  { month: 'was closed', carries: true, givesBack: true },
  { month: 'was closed', carries: false, givesBack: true },
])(
  'an edit after the month $month pays only what the order costs more (carry-over: $carries)',
  async ({ month, carries, givesBack }) => {
    await beginAnew(carries);
    const seller = people.vendedor!.id;
    await placeOrder('vendedor', 0.93, undefined, 100);
    const order = orderIds.at(-1);
    const cost = () => as('vendedor', 'select custo from flex_custos_pedido($1)', [order]).then(Number);
    const paid = await cost();
    await fillUpTo(0);
    await db.exec('update flex_settings set flex_allow_negative_balance = false');
    if (month === 'has turned') await passMonth();
    else await as('admin', `select close_flex_month(to_char(now(), 'YYYY-MM'))`);

    // The form reckons with these.
    expect(
      await as('vendedor', 'select to_jsonb(p) from flex_pago_pedido($1, $2) p', [order, seller]),
    ).toMatchObject(givesBack ? { devolvido: paid, retido: 0 } : { devolvido: 0, retido: paid });
    const edit = async (quantity: number) => {
      // Reversing right after the save tries to get the cost back a second time; the balances
      // expected below leave no room for it.
      await placeOrder('vendedor', 0.93, order, quantity);
      await as('vendedor', 'select reverse_pedido_flex($1)', [order]);
      expect(await faults()).toBeNull();
      return value('select status from pedidos where id = $1', [order]);
    };
    // If 100 pieces cost 40, then 10 are left. 110 pieces cost 44 and leave 6. 90 cost 36 and
    // leave 14, or 10 where nothing is given back. 130 cost 52, more than the 40 paid and the 10
    // left, so the order becomes a draft.
    await fillUpTo(paid / 4);
    const left = await balanceOf('vendedor');
    expect(await edit(110)).toBe('pending');
    expect(await balanceOf('vendedor')).toBeCloseTo(left + paid - (await cost()));
    expect(await edit(90)).toBe('pending');
    expect(await balanceOf('vendedor')).toBeCloseTo(givesBack ? left + paid - (await cost()) : left);
    expect(await edit(130)).toBe('draft');
  },
);

test('what an edit moved while the running month was closed still counts when it is opened again', async () => {
  await beginAnew(true);
  await fillUpTo(500);
  await placeOrder('vendedor', 0.93, undefined, 100);
  await passMonth();
  await as('admin', `select close_flex_month(to_char(now(), 'YYYY-MM'))`);
  // The running month is closed at this point, so the refund for ten pieces has to be booked
  // outside it. Reopening must neither lose nor double it.
  await placeOrder('vendedor', 0.93, orderIds.at(-1), 90);
  const left = await balanceOf('vendedor');
  await as('admin', `select reopen_flex_month(to_char(now(), 'YYYY-MM'))`);
  expect([await balanceOf('vendedor'), await faults()]).toEqual([left, null]);
});

test('a debit is told from the refund before it, also where the clock has not moved on', async () => {
  await beginAnew(true);
  await placeOrder('vendedor', 0.93, undefined, 100);
  const order = orderIds.at(-1);
  await placeOrder('vendedor', 0.93, order, 90);
  // Puts the earlier entries an hour ahead, so those of the next edits carry older times. Code
  // that sorted by time alone would take them in the wrong order.
  await db.query(
    `update flex_transaction set created_at = created_at + interval '1 hour' where pedido_id = $1`,
    [order],
  );
  await placeOrder('vendedor', 0.93, order, 80);
  await fillUpTo(0);
  await db.exec('update flex_settings set flex_allow_negative_balance = false');
  await placeOrder('vendedor', 0.93, order, 70);
  expect(await value('select sum(amount) from private.booked_flex($1)', [order]).then(Number)).toBe(
    await as('vendedor', 'select custo from flex_custos_pedido($1)', [order]).then(Number),
  );
  expect(await value('select status from pedidos where id = $1', [order])).toBe('pending');
});

test('what was refunded while an earlier month was closed is not taken away when that is opened again', async () => {
  await beginAnew(false);
  await placeOrder('vendedor', 0.93, undefined, 100);
  await passMonth();
  const lastMonth = `to_char(now() - interval '1 month', 'YYYY-MM')`;
  await as('admin', `select close_flex_month(${lastMonth})`);
  await placeOrder('vendedor', 0.93, orderIds.at(-1), 90);
  // Without carry-over last month's debt is gone, and the balance is just the refund for ten
  // pieces. Ten more after the reopening must make it exactly twice that.
  const forTen = await balanceOf('vendedor');
  await as('admin', `select reopen_flex_month(${lastMonth})`);
  await placeOrder('vendedor', 0.93, orderIds.at(-1), 80);
  expect(await balanceOf('vendedor')).toBeCloseTo(2 * forTen);
});

test('the form is told what a month that ended in debt keeps of a refund', async () => {
  await beginAnew(true);
  await placeOrder('vendedor', 0.93, undefined, 100);
  await fillUpTo(-2);
  await passMonth();
  const order = orderIds.at(-1);
  // Asked before the cancellation, so it is a forecast, which is then compared with what really
  // comes back. The debt of 2 at the month's end is the part withheld.
  const told = await as('vendedor', 'select to_jsonb(p) from flex_pago_pedido($1, $2) p', [
    order,
    people.vendedor!.id,
  ]);
  await setStatus(order, 'cancelled');
  const back = await balanceOf('vendedor');
  expect(told).toEqual({ devolvido: back, retido: 2, retido_apos: back });
});
