/*
 * Fills the discount budget of the sample company for months -5 to 0, counted from the current
 * one. Settings and shares are written first, then the placed orders of that span are judged, and
 * after that the movements are booked from the terms of their lines together with the monthly
 * grants. The order of the last three steps matters: the five past months are booked, month -1 is
 * closed, and the current month is booked on top. Orders, customers and people must already be
 * stored.
 */
import type { VendedorId } from '@/shared/ids';
import type { Insert } from '../../src/backend/types';
import type { Calendar } from './calendar';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';
import type { Random } from './random';

type Movement = Pick<
  Insert<'flex_transaction'>,
  'vendedor_id' | 'transaction_type' | 'amount' | 'description'
> & { contraparte_vendedor_id?: VendedorId; effective_at: string };

const FIRST_MONTH = -5;
/** What somebody who gives little away gets by on. */
const ALLOWANCE = 250;
/** For whoever sells below the table by his leader's leave. */
const CAMPAIGN_BUDGET = 8000;

/** Half a year of the discount budget, with the last month closed. */
export async function addFlex(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { tenantId, adminId, leader, salespeople, secondTeam }: People,
) {
  await insertRows(db, 'flex_settings', [
    {
      tenant_id: tenantId,
      flex_enabled: true,
      flex_margin_percent: 2,
      flex_policy_types_excluded: ['COMBO', 'MIX'],
    },
  ]);
  // One row for each cargo, those with a share of zero included; the four shares add up to 100.
  await insertRows(
    db,
    'flex_distribution_config',
    Object.entries({ vendedor: 80, coordenador: 0, gerente: 20, diretor: 0 }).map(([cargo, percentual]) => ({
      tenant_id: tenantId,
      cargo,
      percentual,
    })),
  );

  /** What the office grants, and what the leader passes on. */
  const grantsOf = (offset: number): Movement[] => {
    // startOf is defined further down, which works because grantsOf first runs inside book, when
    // both exist.
    const start = startOf(offset);
    const allowance = (vendedor_id: VendedorId, amount: number): Movement => ({
      vendedor_id,
      transaction_type: 'ADJUSTMENT',
      amount,
      description: 'Verba do mês',
      // After the balance that the month before leaves.
      effective_at: start.replace('T00:00:00', 'T00:00:01'),
    });
    // Drawn once for each month, so that the giving and the receiving entry below share one amount
    // and one receiver.
    const gift = { amount: random.whole(3, 12) * 10, receiver: random.pick(salespeople.slice(0, 3)) };
    // One minute past midnight, so the leader's allowance of one second past midnight is booked
    // before he gives from it.
    const transfer = {
      transaction_type: 'REVERSAL',
      description: 'Bonificação por atingir a meta',
      effective_at: start.replace('T00:00', 'T00:01'),
    };
    // The third salesperson gets 8000 in months -1 and 0 and 250 in months -5 to -2; the leaders
    // get 150 each. The two transfer entries name each other as counterpart and cancel out, for
    // instance -70 and 70.
    return [
      ...[leader, secondTeam.leader].map(({ id }) => allowance(id, 150)),
      ...[...salespeople, ...secondTeam.salespeople].map((seller) =>
        allowance(seller.id, seller === salespeople[2] && offset >= -1 ? CAMPAIGN_BUDGET : ALLOWANCE),
      ),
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
    ];
  };
  // The replacements in grantsOf look for this exact time text, so a change of format here would
  // leave the grants at midnight without an error.
  const startOf = (offset: number) => `${calendar.month(offset).text}-01T00:00:00-03:00`;

  // Sold before there was a budget to judge by.
  const judged = `select o from pedidos o where o.tenant_id = $1 and o.data_pedido >= $2 and private.is_placed(o.status)`;
  // Fills $1 and $2 of the judged fragment, which both statements below embed; their parameters
  // must keep this order.
  const span = [tenantId, startOf(FIRST_MONTH)];
  await db.query(
    `update private.termos_itens set origem = null where pedido_id in (select (o).id from (${judged}) placed)`,
    span,
  );
  // An order without a discounted or bonus line is not judged here.
  await db.query(
    `select private.judge_lines(o, 'offline') from (${judged}) placed
     where exists (
       select from itens_pedido where pedido_id = (o).id and (percentual_desconto > 0 or is_bonificado))`,
    span,
  );
  // Gathers the reasons of an order's lines, in line order, into one list on the order: lines with
  // {A, B} and {C} give {A, B, C}. Lines without reasons yield no rows, so an order that has none
  // keeps its null. Reasons already present are left alone.
  await db.query(
    `update pedidos p set motivos_espera = told.reasons
     from (
       select t.pedido_id, array_agg(reason order by i.created_at, i.id) as reasons
       from private.termos_itens t join itens_pedido i on i.id = t.item_pedido_id cross join unnest(t.motivos) reason
       group by 1) told
     where told.pedido_id = p.id and p.aprovado_por is not null and p.motivos_espera is null`,
  );
  /** By the backend's own booking, each on its day, so that balances and both statements agree. */
  const book = async (first: number, past: number) => {
    // The end is exclusive: -5 and 0 give -5 to -1, and 0 and 1 give just the current month.
    const months = Array.from({ length: past - first }, (_, index) => first + index);
    // Nothing may be booked ahead of now. Thirty seconds into a month its allowances are kept, but
    // its transfer, due at one minute, is dropped.
    const grants = months
      .flatMap(grantsOf)
      .filter(({ effective_at }) => Date.parse(effective_at) <= calendar.now.getTime());
    // Grants and order lines are merged and sorted by time before booking, since balances build on
    // one another. The order's own date replaces both times of a line's movement, and the lines
    // obey the same month bounds as the grants.
    await db.query(
      `select private.book_flex(movement) from (
         select granted as movement from jsonb_populate_recordset(null::flex_transaction, $1) granted
         union all
         select jsonb_populate_record(
           private.line_movement(o, t), jsonb_build_object('effective_at', o.data_pedido, 'created_at', o.data_pedido))
         from pedidos o join private.termos_itens t on t.pedido_id = o.id
         where o.tenant_id = $2 and private.is_placed(o.status) and t.custo_flex > 0
           and o.data_pedido >= $3 and o.data_pedido < $4
       ) movements order by (movement).effective_at`,
      [
        JSON.stringify(
          grants.map((grant) => ({ ...grant, tenant_id: tenantId, created_at: grant.effective_at })),
        ),
        tenantId,
        startOf(first),
        startOf(past),
      ],
    );
  };

  await book(FIRST_MONTH, 0);
  await db.query('select private.record_flex_close($1, $2, $3, $4)', [
    tenantId,
    calendar.month(-1).text,
    adminId,
    'Conferido com o financeiro.',
  ]);
  await book(0, 1);
}
