/*
 * Plays back the ERP's answers to recent orders and then shapes visits so that some customers
 * stand out as neglected. The answers go through the same importer as real ones, with adapters
 * that run its SQL on the sample's own connection. After that, customers without a visit get an
 * old one, and the agreed frequency is derived from how long each has waited. That order matters,
 * since the frequencies are computed from visits and skip customers without one.
 */
import { openImport } from '../functions/shared/importRecords';
import type { RowsOf } from '../server/database';
import type { Calendar } from './calendar';
import { inNameOf } from './inNameOf';
import type { Writer } from './insertRows';
import type { People } from './people';

/** Nearly all orders of the last two months have come back from the ERP invoiced. */
async function importInvoices(db: Writer, calendar: Calendar, tenantId: string) {
  // The importer's way to query. The optional first statement runs before the main one on the same
  // connection, and its result is dropped.
  const rows: RowsOf = async <Row>(sql: string, values?: unknown[], first?: string) => {
    if (first) await db.query(first);
    return (await db.query<Row>(sql, values)).rows;
  };
  // Delivered becomes completed with 273; shipped becomes confirmed and sent_to_erp becomes sent,
  // both with 272. Orders whose last four digits divide by 12 are left out and stay as they are:
  // 0024 is skipped, 0025 is imported.
  const invoices = await rows(
    `select numero, case status when 'delivered' then 'completed' when 'shipped' then 'confirmed' else 'sent' end as situacao,
       case status when 'delivered' then 273 else 272 end as codigo
     from pedidos
     where tenant_id = $1 and status in ('delivered', 'shipped', 'sent_to_erp')
       and data_pedido > $2::timestamptz - interval '65 days' and right(numero, 4)::int % 12 <> 0`,
    [tenantId, calendar.now],
  );
  // The number is the key by which rows find their order, so the import updates status and code of
  // orders already stored.
  const importer = await openImport(
    {
      asService: rows,
      // Each query gets the user's claims and the role authenticated for itself alone; inNameOf
      // resets both afterwards.
      asPerson: (userId) => (sql, values, first) =>
        inNameOf(db, userId, () => rows(sql, values, first), 'authenticated'),
    },
    {
      tenantId,
      table: 'pedidos',
      keys: ['numero'],
      fields: [
        { source: 'numero', target: 'numero' },
        { source: 'situacao', target: 'status' },
        { source: 'codigo', target: 'situacao_codigo' },
      ],
    },
  );
  const { errors } = await importer.write(invoices);
  // The importer returns errors instead of throwing. Throwing here makes the surrounding
  // transaction undo the whole sample.
  if (errors.length > 0) throw new Error(`The ERP's answers were not taken: ${errors[0]}`);
}

/** What came back from the ERP, and what a leader should notice in it. */
export async function addLeadership(db: Writer, calendar: Calendar, { tenantId }: People) {
  // The visits added next are 22 to 27 days old: code 2003 leaves 5 when divided by 6, so 27. A
  // wait of 27 days then gives a frequency of 30, which is on time, but the longest-waiting
  // customer of each salesperson gets 7 and is overdue.
  await importInvoices(db, calendar, tenantId);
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
}
