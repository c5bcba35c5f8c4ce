/*
 * Builds the order history in memory, day by day from the oldest to today, and stores it in bulk
 * at the end. For each day and salesperson it picks the shops that have waited longest, draws
 * their goods, and derives totals, approvals and bills from the same order. Orders of yesterday
 * and today are stored as drafts, while the outcome meant for them is kept in a map. After
 * everything is inserted, sendNewest has the database judge those drafts, approves the chosen ones
 * and copies the resulting statuses back into the array that addOrders returns.
 */
import type { VendedorId } from '@/shared/ids';
import type { Insert } from '../../src/backend/types';
import type { Calendar } from './calendar';
import type { Catalog } from './catalog';
import type { Customers } from './customers';
import { inNameOf } from './inNameOf';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';
import { branchOf, cents, type Random } from './random';
import { shopGoods } from './shopGoods';

/**
 * Also the base of the growth formula and of the wait given to shops without an order, so a change
 * here shifts quantities and the first buyers as well.
 */
const HISTORY_DAYS = 182;
/**
 * A lost shop can still buy on day -75, but no longer from day -74 on.
 */
const LOST_SINCE_DAYS = 75;
/** So long one of them has given all that he may, and what only his leader may. */
const GENEROUS_DAYS = 35;
/** How much more a shop buys now than half a year ago. */
const GROWTH = 0.3;
/** Of this value on a state allows the discount that salespeople may not give without approval. */
const BIG_ORDER = 1000;
/**
 * Percentages. An order must be worth more than BIG_ORDER for the second; at exactly 1000 the
 * first still applies.
 */
const [USUAL_LIMIT, BEYOND_LIMIT] = [10, 12];

/**
 * The intersection demands these four fields on each order, so whoever uses the returned array
 * needn't check for them.
 */
type Order = Insert<'pedidos'> & {
  id: string;
  cliente_id: string;
  data_pedido: string;
  valor_total: number;
};

/** What became of an order that is so many days old. */
function statusAfter(random: Random, days: number): string {
  // Drawn before the age is looked at, so even today's orders can be cancelled.
  if (random.chance(0.04)) return 'cancelled';
  if (days > 5) return 'delivered';
  // Two to five days old. Repeated entries are weights: here each of the three statuses has a
  // chance of one in three.
  if (days > 1)
    return random.pick(['delivered', 'delivered', 'shipped', 'shipped', 'sent_to_erp', 'sent_to_erp']);
  // Only orders of today and yesterday get here, so 'pending_approval' never comes out for older
  // ones. For these the result is an aim, which sendNewest works towards.
  return random.pick(['pending', 'pending', 'approved', 'pending_approval', 'draft']);
}

/** Half a year of orders with their lines, and the bills that followed from them; the newest are yet to be decided. */
export async function addOrders(
  db: Writer,
  random: Random,
  calendar: Calendar,
  people: People,
  { products, tables, terms, operations, branches, unit, box, priceOf }: Catalog,
  { customers: firstTeamCustomers, secondTeamCustomers, types }: Customers,
) {
  const { tenantId, leader, salespeople, secondTeam } = people;
  // Late payers and lost shops are chosen by their index in this array, so its order decides who
  // they are.
  const customers = [...firstTeamCustomers, ...secondTeamCustomers];
  const orders: Order[] = [];
  const approvals: Insert<'historico_aprovacoes'>[] = [];
  const lines: Insert<'itens_pedido'>[] = [];
  const bills: Insert<'boletos'>[] = [];
  /** With what is to become of them. */
  const sent = new Map<string, string>();
  // Every shop has its usual goods and comes back to them.
  const assortment = new Map(
    customers.map(({ id, tipo_cliente_id }) => [
      id,
      random.sample(shopGoods(products, types, tipo_cliente_id), random.whole(10, 24)),
    ]),
  );
  // The same ones owe whatever the day: the others can always be sold to on credit.
  const latePayers = new Set(customers.filter((_, index) => index % 6 === 1).map(({ id }) => id));
  // A few went to somebody else, and are to be won back.
  const lost = new Set(customers.filter((_, index) => index % 30 === 11).map(({ id }) => id));
  // Day of each shop's latest order, as an offset from today. Cancelled orders count too.
  const lastOrder = new Map<string, number>();
  /** Shops buy again when their shelves run out, not by chance; today's don't depend on the weekday. */
  const buyersOf = (ofDay: Random, sellerId: VendedorId, day: number) => {
    const portfolio = customers.filter(
      ({ id, vendedor_id, status }) =>
        vendedor_id === sellerId && status === 'ativo' && !(lost.has(id) && day > -LOST_SINCE_DAYS),
    );
    // Today ignores the waiting times and draws from those who aren't late payers.
    if (day === 0)
      return ofDay.sample(
        portfolio.filter(({ id }) => !latePayers.has(id)),
        4,
      );
    // At most a tenth of the portfolio, rounded up: with 23 shops no more than 3 buy, and with
    // none the count is 0.
    const count = Math.min(ofDay.whole(2, 5), Math.ceil(portfolio.length / 10));
    // A shop without an order counts as having bought on day -202, so on day -182 it has waited 20
    // days. The random 0 to 8 days let a shop pass another that has waited slightly longer. They
    // are drawn once per shop before sorting, which keeps the comparisons consistent.
    return portfolio
      .map((customer) => ({
        customer,
        wait: day - (lastOrder.get(customer.id) ?? -HISTORY_DAYS - 20) + ofDay.between(0, 8),
      }))
      .sort((one, other) => other.wait - one.wait)
      .slice(0, count)
      .map(({ customer }) => customer);
  };

  // Must run forwards in time: the waits rely on lastOrder from earlier days, and order numbers
  // follow the sequence of pushes.
  for (let day = -HISTORY_DAYS; day <= 0; day++) {
    // Taken before the Sunday check, so a skipped day takes its branch too and the calls don't
    // depend on where the Sundays fall.
    const ofDay = branchOf(random);
    // Nobody sells on Sundays, but a sample opened on one should still show today's work.
    if (calendar.weekday(day) === 0 && day < -1) continue;
    for (const seller of [...salespeople, ...secondTeam.salespeople]) {
      for (const customer of buyersOf(ofDay, seller.id, day)) {
        lastOrder.set(customer.id, day);
        const id = ofDay.id();
        const status = statusAfter(ofDay, -day);
        const isBargain = ofDay.chance(0.05);
        // Orders that are to wait for approval, and those of the first team's third salesperson in
        // the last 35 days, get the full limit as discount on their lines, gifts excepted.
        const isGenerous =
          status === 'pending_approval' || (seller === salespeople[2] && day > -GENEROUS_DAYS);
        // Quantities grow in a straight line: the factor is 1 on day -182, 1.15 on day -91 and 1.3
        // today, so a usual 20 becomes 23 halfway. Gifts don't grow and stay between 1 and 3
        // pieces; they take their price from the last table instead of the customer's.
        const goods = ofDay.sample(assortment.get(customer.id)!, ofDay.whole(3, 7)).map((product) => {
          const isGift = ofDay.chance(0.004);
          const isBox = !isGift && ofDay.chance(0.4);
          const pieces = isBox ? product.boxSize : 1;
          const usual = isBox ? ofDay.whole(1, 4) : ofDay.whole(4, 30);
          return {
            product,
            isGift,
            isBox,
            pieces,
            quantity: isGift ? 1 + (usual % 3) : Math.round(usual * (1 + GROWTH * (1 + day / HISTORY_DAYS))),
            price: isGift
              ? priceOf(product, pieces, tables.at(-1)!.id)
              : priceOf(product, pieces, customer.tabela_preco_id, customer.condicao_pagamento_id),
            discount: !isGift && isBargain ? ofDay.whole(1, 8) : 0,
          };
        });
        const worth = goods.reduce((sum, { price, quantity }) => sum + price * quantity, 0);
        // Raises small orders that are to wait for approval: a worth of 500 gives 3, so 1500. The
        // factor 1.2 leaves room for the discount, since 1200 less 12 percent is 1056 and still
        // above 1000.
        const times = status === 'pending_approval' ? Math.ceil((BIG_ORDER * 1.2) / worth) : 1;
        const limit = worth * times > BIG_ORDER ? BEYOND_LIMIT : USUAL_LIMIT;
        // At the latest 17:30, so that the decision at 18:00 and the transfer to the ERP at 19:00
        // come after it.
        const data_pedido = calendar.at(day, ofDay.between(8, 17.5));
        // Includes the gifts; givenAway holds their part of it.
        let total = 0;
        let givenAway = 0;
        for (const [
          place,
          { product, isGift, isBox, pieces, quantity, price, discount },
        ] of goods.entries()) {
          const quantidade = isGift ? quantity : quantity * times;
          // For a generous order the limit replaces the bargain discount and isn't added to it.
          const percentual_desconto = isGenerous && !isGift ? limit : discount;
          // Rounded per line, so that the order's total is the sum of the stored lines. Six pieces
          // at 10.00 with 12 percent off give 52.80.
          const value = cents(quantidade * price * (1 - percentual_desconto / 100));
          total += value;
          if (isGift) givenAway += value;
          // The unit price stays the one before the discount, while valor_total is after it.
          // Adding the place as milliseconds to created_at lets the lines be sorted in the order
          // they were entered.
          lines.push({
            tenant_id: tenantId,
            pedido_id: id,
            produto_id: product.id,
            produto_codigo: product.codigo,
            quantidade,
            preco_unitario: price,
            preco_referencia: price,
            percentual_desconto,
            valor_total: value,
            unidade_id: (isBox ? box : unit).id,
            fator_conversao: pieces,
            is_bonificado: isGift,
            created_at: new Date(Date.parse(data_pedido) + place).toISOString(),
          });
        }
        // Older orders are never 'pending_approval', so in effect this concerns the generous
        // salesperson's big orders.
        const isApproved = isGenerous && limit === BEYOND_LIMIT && day < -1;
        const decidedAt = calendar.at(day, 18);
        // Counted before the push, so the first order is PED-000001 and the numbers have no gaps.
        const numero = `PED-${String(orders.length + 1).padStart(6, '0')}`;
        orders.push({
          id,
          tenant_id: tenantId,
          numero,
          cliente_id: customer.id,
          cliente_codigo: customer.codigo,
          vendedor_id: seller.id,
          digitado_por_user_id: seller.userId,
          // The newest are sent below, and judged.
          status: day < -1 || status === 'cancelled' ? status : 'draft',
          valor_total: cents(total),
          valor_bonificacao: cents(givenAway),
          data_pedido,
          created_at: data_pedido,
          data_entrega: calendar.day(day + 2),
          condicao_pagamento_id: customer.condicao_pagamento_id,
          forma_pagamento_id: customer.forma_pagamento_id,
          tabela_preco_id: customer.tabela_preco_id,
          operacao_id: operations[0]!.id,
          filial_id: branches[0]!.id,
          enviado_erp_em: ['sent_to_erp', 'shipped', 'delivered'].includes(status)
            ? calendar.at(day, 19)
            : null,
          aprovado_por: isApproved ? leader.userId : null,
          data_aprovacao: isApproved ? decidedAt : null,
          motivo_cancelamento: status === 'cancelled' ? 'Cliente desistiu da compra' : null,
          data_cancelamento: status === 'cancelled' ? calendar.at(day, 18) : null,
          latitude: customer.latitude,
          longitude: customer.longitude,
        });
        if (isApproved)
          approvals.push({
            pedido_id: id,
            usuario_id: leader.userId,
            usuario_nome: leader.nome,
            acao: 'aprovado',
            created_at: decidedAt,
          });
        // What was to be cancelled or to remain a draft is left out, and so is never sent.
        if (day >= -1 && !['cancelled', 'draft'].includes(status)) sent.set(id, status);

        // Bills exist only for delivered orders of the last 100 days.
        if (status !== 'delivered' || day < -100) continue;
        const term = terms.find((each) => each.id === customer.condicao_pagamento_id)!;
        for (let part = 0; part < term.parcelas; part++) {
          // Counted from the delivery two days after the order. Ordered on day -40 with a first
          // part after 28 days and 14 between parts, the bills fall due on days -10 and 4.
          const due = day + 2 + term.dias_primeira_parcela + part * term.intervalo_parcelas;
          // Past bills count as paid, except that a late payer leaves about 40 percent of those
          // from the last 39 days open. A bill due today is not yet paid and counts as 'aberto'.
          const isPaid = due < 0 && !(due > -40 && latePayers.has(customer.id) && ofDay.chance(0.4));
          const valor = cents(total / term.parcelas);
          bills.push({
            tenant_id: tenantId,
            cliente_id: customer.id,
            cliente_codigo: customer.codigo,
            pedido_id: id,
            numero_boleto: `${numero.slice(4)}-${part + 1}`,
            parcela: part + 1,
            total_parcelas: term.parcelas,
            valor,
            valor_saldo: isPaid ? 0 : valor,
            data_emissao: calendar.day(day + 2),
            data_vencimento: calendar.day(due),
            data_pagamento: isPaid ? calendar.day(due) : null,
            status: isPaid ? 'pago' : due < 0 ? 'vencido' : 'aberto',
          });
        }
      }
    }
  }

  // Orders go first because lines, approvals and bills refer to them by pedido_id.
  await insertRows(db, 'pedidos', orders);
  await insertRows(db, 'itens_pedido', lines);
  // Taxes are told of what may still be looked up with the ERP.
  await db.query(
    `select private.sum_order(id, valor_total) from pedidos o
     where tenant_id = $1 and data_pedido > $2::timestamptz - interval '60 days' and exists (
       select from itens_pedido i join impostos_produto t on t.produto_codigo::text = i.produto_codigo
       where i.pedido_id = o.id)`,
    [tenantId, calendar.now],
  );
  await insertRows(db, 'historico_aprovacoes', approvals);
  await insertRows(db, 'boletos', bills);
  // Stores the last number used above, so this must equal the count of orders.
  await db.query(`insert into private.numeradores values ($1, 'pedido', $2)`, [tenantId, orders.length]);
  // Sums what is unpaid, overdue or not, so it has to follow the insert of the bills. Customers
  // without bills keep the balance they had.
  await db.query(
    `update clientes c set saldo_devedor = b.total
     from (select cliente_id, sum(valor_saldo) as total from boletos where tenant_id = $1 group by cliente_id) b
     where b.cliente_id = c.id`,
    [tenantId],
  );

  // Works on the stored rows, hence after the inserts, and changes the statuses in orders before
  // they are returned.
  await sendNewest(db, calendar, people, orders, sent);
  return orders;
}

/** By their salespeople, so that each is judged like any other; their leaders approve what is to go on. */
async function sendNewest(
  db: Writer,
  calendar: Calendar,
  { leader, salespeople, secondTeam }: People,
  orders: Order[],
  outcomes: ReadonlyMap<string, string>,
) {
  // Pairs each team with its own leader, who is recorded as the one who approved.
  for (const [boss, team] of [
    [leader, salespeople],
    [secondTeam.leader, secondTeam.salespeople],
  ] as const) {
    for (const { id: sellerId, userId } of team) {
      const own = orders.filter(({ id, vendedor_id }) => vendedor_id === sellerId && outcomes.has(id));
      const ids = own.map(({ id }) => id);
      await inNameOf(db, userId, () =>
        db.query(`select private.judge_order(id, 'offline') from unnest($1::uuid[]) id`, [ids]),
      );
      // The right-hand sides of an update see the old row, so requer_aprovacao_preco can be
      // cleared and still decide who approved. Orders that didn't need approval get no approver,
      // and therefore no line in the history.
      await db.query(
        `with decided as (
           update pedidos set status = 'approved', requer_aprovacao_preco = false,
             aprovado_por = case when requer_aprovacao_preco then $2::uuid end,
             data_aprovacao = case when requer_aprovacao_preco then $4::timestamptz end
           where id = any ($1) returning id, aprovado_por, data_aprovacao)
         insert into historico_aprovacoes (pedido_id, usuario_id, usuario_nome, acao, created_at)
         select id, aprovado_por, $3, 'aprovado', data_aprovacao from decided where aprovado_por is not null`,
        [ids.filter((id) => outcomes.get(id) === 'approved'), boss.userId, boss.nome, calendar.now],
      );
    }
  }
  const { rows } = await db.query<{ id: string; status: string }>(
    'select id, status from pedidos where id = any ($1)',
    [[...outcomes.keys()]],
  );
  const statuses = new Map(rows.map(({ id, status }) => [id, status]));
  // Orders that weren't sent aren't in the map and keep their status.
  for (const order of orders) order.status = statuses.get(order.id) ?? order.status;
}

export type Orders = Awaited<ReturnType<typeof addOrders>>;
