import type { Insert } from '../../src/backend/types';
import type { Calendar } from './calendar';
import type { Writer } from './insertRows';
import type { People } from './people';

/** Nearly all orders sent to the ERP have had their answer: they are invoiced. */
export const hasErpAnswer = ({ numero, status }: Pick<Insert<'pedidos'>, 'numero' | 'status'>) =>
  ['delivered', 'shipped', 'sent_to_erp'].includes(status ?? '') && Number(numero?.slice(-4)) % 12 !== 0;

/** What came back from the ERP, and what a leader should notice in it. */
export async function addLeadership(db: Writer, calendar: Calendar, { tenantId, salespeople }: People) {
  // As `hasErpAnswer` tells them. The rest still stand as the app left them.
  await db.query(
    `update pedidos set
       status = case status
         when 'delivered' then 'completed' when 'shipped' then 'confirmed' else 'sent' end,
       situacao_codigo = case status when 'delivered' then 273 else 272 end
     where tenant_id = $1 and status in ('delivered', 'shipped', 'sent_to_erp')
       and data_pedido > $2::timestamptz - interval '65 days' and right(numero, 4)::int % 12 <> 0`,
    [tenantId, calendar.now],
  );
  // Whoever wasn't on the route of the last weeks was before them.
  await db.query(
    `insert into roteiros_visita (
       tenant_id, vendedor_id, cliente_id, cliente_codigo, data_programada, ordem_sequencia, data_visita, status,
       motivo_sem_venda, latitude, longitude)
     select c.tenant_id, v.user_id, c.id, c.codigo, day, 1, day + time '10:00', 'venda_sem_sucesso',
       'Cliente sem necessidade no momento', c.latitude, c.longitude
     from clientes c join clientes_vendedores l on l.cliente_id = c.id and l.ativo join vendedores v on v.id = l.vendedor_id
     cross join lateral (select $2::date - (22 + c.codigo::int % 6) as day) last
     where c.tenant_id = $1
       and not exists (select from roteiros_visita r where r.cliente_id = c.id and private.was_visited(r.status))`,
    [tenantId, calendar.day(0)],
  );
  // Customers are visited as agreed, but for one of each salesperson's who has been forgotten for a while.
  await db.query(
    `update clientes c set frequencia_visita_dias = case
       when waiting <= 10 or place = 1 then 7 when waiting <= 21 then 15 else 30 end
     from (
       select l.cliente_id, $2::date - max(r.data_programada) as waiting,
         row_number() over (partition by l.vendedor_id order by max(r.data_programada), l.cliente_id) as place
       from clientes_vendedores l join roteiros_visita r on r.cliente_id = l.cliente_id and private.was_visited(r.status)
       where l.tenant_id = $1
       group by l.cliente_id, l.vendedor_id
     ) visited where c.id = visited.cliente_id`,
    [tenantId, calendar.day(0)],
  );
  // One of them sells far below the table.
  await db.query(
    `update itens_pedido i set preco_referencia = round(i.preco_unitario / 0.84, 2)
     from pedidos o
     where o.id = i.pedido_id and o.vendedor_id = $1 and o.status not in ('draft', 'pending_approval', 'cancelled')`,
    [salespeople[2]!.id],
  );
}
