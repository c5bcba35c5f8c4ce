import type { Insert } from '../../src/backend/types';
import type { Calendar } from './calendar';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';

/** Nearly all orders sent to the ERP have had their answer: they are invoiced. */
export const hasErpAnswer = ({ numero, status }: Pick<Insert<'pedidos'>, 'numero' | 'status'>) =>
  ['delivered', 'shipped', 'sent_to_erp'].includes(status ?? '') && Number(numero?.slice(-4)) % 12 !== 0;

/** What came from the ERP and from the nightly jobs, and what a leader should notice in it. */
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
       latitude, longitude)
     select c.tenant_id, v.user_id, c.id, c.codigo, day, 1, day + time '10:00', 'realizada', c.latitude, c.longitude
     from clientes c join clientes_vendedores l on l.cliente_id = c.id and l.ativo join vendedores v on v.id = l.vendedor_id
     cross join lateral (select $2::date - (22 + c.codigo::int % 6) as day) last
     where c.tenant_id = $1
       and not exists (select from roteiros_visita r where r.cliente_id = c.id and r.status = 'realizada')`,
    [tenantId, calendar.day(0)],
  );
  // Customers are visited as agreed, but for one of each salesperson's who has been forgotten for a while.
  await db.query(
    `update clientes c set frequencia_visita_dias = case
       when waiting <= 10 or place = 1 then 7 when waiting <= 21 then 15 else 30 end
     from (
       select l.cliente_id, $2::date - max(r.data_programada) as waiting,
         row_number() over (partition by l.vendedor_id order by max(r.data_programada), l.cliente_id) as place
       from clientes_vendedores l join roteiros_visita r on r.cliente_id = l.cliente_id and r.status = 'realizada'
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
  await db.query(
    `update roteiros_visita
     set motivo_sem_venda = (array['Estoque do cliente cheio', 'Cliente sem necessidade no momento', 'Preço não competitivo'])[1 + ordem_sequencia % 3]
     where tenant_id = $1 and status = 'realizada' and pedido_id is null`,
    [tenantId],
  );
  await db.query(
    `insert into pedido_mix_score (tenant_id, pedido_id, percentual_mix, status, created_at)
     select tenant_id, id, score,
       case when score < 40 then 'VERMELHO' when score < 70 then 'AMARELO' else 'VERDE' end, data_pedido
     from (
       select *, 22 + right(numero, 4)::int * 7 % 40 + coalesce(array_position($2, vendedor_id), 2) * 9 as score from pedidos
       where tenant_id = $1 and data_pedido > $3::timestamptz - interval '40 days'
         and status not in ('draft', 'cancelled')
     ) scored`,
    [tenantId, salespeople.map(({ id }) => id), calendar.now],
  );
  await insertRows(
    db,
    'smart_order_kpis',
    [0, -1, -2].flatMap((offset) =>
      salespeople.map(({ id }, place): Insert<'smart_order_kpis'> => {
        const orders = 62 - 6 * place + 3 * offset;
        const suggested = orders * 6;
        const accepted = Math.round(suggested * (0.74 - 0.13 * place));
        const edited = Math.round(suggested * 0.15);
        return {
          tenant_id: tenantId,
          vendedor_id: id,
          periodo_referencia: calendar.month(offset).text,
          total_pedidos: orders,
          pedidos_com_sugestao: Math.round(orders * (0.9 - 0.1 * place)),
          pedidos_aplicou_tudo: Math.round(orders * 0.3),
          total_itens_sugeridos: suggested,
          itens_aceitos: accepted,
          itens_editados: edited,
          itens_zerados: suggested - accepted - edited,
          soma_sugerido: suggested * 12,
          soma_comprado: suggested * 11,
          soma_erro_absoluto: suggested * (2 + place),
          total_nbo_exibidos: orders * 2,
          nbo_aceitos: Math.round(orders * (0.8 - 0.15 * place)),
          mix_score_medio: 78 - 9 * place,
        };
      }),
    ),
  );
}
