import type { VendedorId } from '@/shared/ids';
import type { Insert } from '../../src/backend/types';
import type { Calendar } from './calendar';
import { insertRows, type Writer } from './insertRows';
import { hasErpAnswer } from './leadership';
import type { Orders } from './orders';
import type { People } from './people';
import { cents, type Random } from './random';

type Movement = Pick<
  Insert<'flex_transaction'>,
  'vendedor_id' | 'transaction_type' | 'amount' | 'description' | 'cliente_id' | 'pedido_id'
> & { contraparte_vendedor_id?: VendedorId; effective_at: string };

/** How much more than the others somebody gives away: the last one lives beyond the budget. */
const GENEROSITY = [0.8, 1, 1.4, 6];

/** Half a year of the discount budget, with the last month closed. */
export async function addFlex(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { people, orders }: { people: People; orders: Orders },
) {
  const { tenantId, adminId, leader, salespeople } = people;
  await insertRows(db, 'flex_settings', [
    {
      tenant_id: tenantId,
      flex_enabled: true,
      flex_margin_percent: 2,
      flex_policy_types_excluded: ['COMBO', 'MIX'],
    },
  ]);
  await insertRows(
    db,
    'flex_distribution_config',
    Object.entries({ vendedor: 80, coordenador: 0, gerente: 20, diretor: 0 }).map(([cargo, percentual]) => ({
      tenant_id: tenantId,
      cargo,
      percentual,
    })),
  );

  const movementsOf = (offset: number): Movement[] => {
    const { text } = calendar.month(offset);
    const start = `${text}-01T00:00:00-03:00`;
    const allowance = (vendedor_id: VendedorId, amount: number): Movement => ({
      vendedor_id,
      transaction_type: 'ADJUSTMENT',
      amount,
      description: 'Verba do mês',
      // After the balance that the month before leaves.
      effective_at: start.replace('T00:00:00', 'T00:00:01'),
    });
    const isFirst = offset === -5;
    const fromOrders = salespeople.flatMap((seller, place) => {
      const placed = orders.filter(
        ({ vendedor_id, status, data_pedido }) =>
          vendedor_id === seller.id &&
          calendar.monthOf(data_pedido) === text &&
          !['draft', 'cancelled'].includes(status ?? ''),
      );
      const discounted = random.sample(placed, 4);
      const invoiced = placed.filter((order) => hasErpAnswer(order) && !discounted.includes(order));
      return [...discounted, ...random.sample(invoiced, 8)].map((order, index): Movement => {
        const isDiscount = index < discounted.length;
        const reason = isDiscount
          ? 'Desconto concedido abaixo da margem'
          : 'Venda acima do preço de referência';
        return {
          vendedor_id: seller.id,
          transaction_type: isDiscount ? 'DEBIT' : 'CREDIT',
          amount: cents(isDiscount ? random.between(15, 45) * GENEROSITY[place % 4]! : random.between(4, 30)),
          description: `${reason} (Pedido ${order.numero})`,
          cliente_id: order.cliente_id,
          pedido_id: order.id,
          effective_at: order.data_pedido,
        };
      });
    });
    const gift = { amount: random.whole(3, 12) * 10, receiver: random.pick(salespeople.slice(0, 3)) };
    const transfer = {
      transaction_type: 'REVERSAL',
      description: 'Bonificação por atingir a meta',
      effective_at: start.replace('T00:00', 'T00:01'),
    };
    return [
      allowance(leader.id, isFirst ? 500 : 150),
      ...salespeople.map(({ id }) => allowance(id, isFirst ? 600 : 60)),
      {
        ...transfer,
        vendedor_id: leader.id,
        contraparte_vendedor_id: gift.receiver.id,
        amount: -gift.amount,
      },
      {
        ...transfer,
        vendedor_id: gift.receiver.id,
        contraparte_vendedor_id: leader.id,
        amount: gift.amount,
      },
      ...fromOrders,
    ];
  };
  /** By the backend's own booking, so that balances and both statements agree. */
  const book = (movements: Movement[]) =>
    db.query(
      `select private.book_flex(m) from (
         select * from jsonb_populate_recordset(null::flex_transaction, $1) order by effective_at
       ) m`,
      [
        JSON.stringify(
          movements.map((movement) => ({
            ...movement,
            tenant_id: tenantId,
            created_at: movement.effective_at,
          })),
        ),
      ],
    );

  await book([-5, -4, -3, -2, -1].flatMap(movementsOf));
  await db.query('select private.record_flex_close($1, $2, $3, $4)', [
    tenantId,
    calendar.month(-1).text,
    adminId,
    'Conferido com o financeiro.',
  ]);
  await book(movementsOf(0).filter(({ effective_at }) => Date.parse(effective_at) <= calendar.now.getTime()));
  // Each on the dearest line of its order, by which the filters find it.
  await db.query(
    `update flex_transaction t set item_pedido_id = (
       select i.id from itens_pedido i where i.pedido_id = t.pedido_id order by i.valor_total desc, i.id limit 1)
     where tenant_id = $1 and pedido_id is not null`,
    [tenantId],
  );
}
