/*
 * Fills the tables around a salesperson's day: visits from three weeks back to six days ahead,
 * goals, sales events with the actions proposed for them, stock warnings, stock counts, notices
 * and tickets. Visits, goals and signals are worked out from the orders and customers passed in,
 * so that they agree with one another. Ids are made here before inserting, which lets later rows
 * point at earlier ones without reading them back. Flex, territories and trade are left to their
 * own modules at the end.
 */
import type { VendedorId } from '@/shared/ids';
import type { Insert } from '../../src/backend/types';
import type { Calendar } from './calendar';
import type { Catalog } from './catalog';
import type { Customers } from './customers';
import { addFlex } from './flex';
import { insertRows, type Writer } from './insertRows';
import type { Orders } from './orders';
import type { People, Salesperson } from './people';
import { branchOf, type Random } from './random';
import { signalKinds, tellingCustomers } from './salesSignals';
import { shopGoods } from './shopGoods';
import { addTerritories } from './territories';
import { addTrade } from './trade';

/** Of a month's sales in the goal, so that towards its end one is above it, one nearly there and two below. */
const GOAL_SHARES = [1.2, 1.38, 0.98, 0.95];

/** Why a visit ended without an order, as people type it. */
const REASONS = ['Estoque do cliente cheio', 'Cliente sem necessidade no momento', 'Preço não competitivo'];

type Company = { people: People; catalog: Catalog; customers: Customers; orders: Orders };

/** The visits of the last weeks, of today and of the days ahead, with goals and what the system proposes. */
export async function addDailyWork(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { people, catalog, customers: { customers, secondTeamCustomers, types }, orders }: Company,
) {
  const { tenantId, adminId, salespeople, leader, team, secondTeam } = people;
  // Takes three hours off before cutting the date, as the day is meant at UTC-3. An order at 01:30
  // UTC was made at 22:30 there and counts for the day before.
  const dayOf = (moment: string) => new Date(Date.parse(moment) - 3 * 3_600_000).toISOString().slice(0, 10);
  // Searches both teams, and leaves out blocked and inactive customers.
  const portfolioOf = (sellerId: VendedorId) =>
    [...customers, ...secondTeamCustomers].filter(
      (customer) => customer.vendedor_id === sellerId && customer.status === 'ativo',
    );

  const visits: Insert<'roteiros_visita'>[] = [];
  for (const person of [...team, secondTeam.leader, ...secondTeam.salespeople]) {
    const portfolio = person.isLeader ? customers.slice(0, 20) : portfolioOf(person.id);
    // Orders that are drafts, cancelled or awaiting approval do not count as the result of a
    // visit.
    const sold = orders.filter(
      ({ vendedor_id, status }) =>
        vendedor_id === person.id && !['draft', 'cancelled', 'pending_approval'].includes(status ?? ''),
    );
    for (let day = -21; day <= 6; day++) {
      // Taken before the weekend check, so that all 28 days ask for a branch, whatever weekday
      // today is.
      const ofDay = branchOf(random);
      // The remainder is 0 for weekdays 0 and 6, the two ends of the week. Today is exempt, so
      // there is a round to show even on a weekend.
      if (calendar.weekday(day) % 6 === 0 && day !== 0) continue;
      const count = person.isLeader ? 2 : 8;
      // Past days are finished, days ahead are not begun, and today is half done: the first 4 of 8
      // visits, or 1 of 2 for a leader.
      const done = day < 0 ? count : day === 0 ? count / 2 : 0;
      const ordersOfDay = sold.filter(({ data_pedido }) => dayOf(data_pedido) === calendar.day(day));
      // Today's other orders came by telephone: not every visit ends in one.
      const withOrder = new Map(
        ordersOfDay.slice(0, day === 0 ? 2 : count).map((order) => [order.cliente_id, order]),
      );
      // Buyers come first in the round because the first places are the finished ones: a
      // salesperson has at most two today, ahead of the fourth visit. Orders of customers outside
      // the portfolio find no visit.
      const buyers = portfolio.filter(({ id }) => withOrder.has(id));
      // Leaves out whoever ordered that day, also those beyond the cut made for withOrder.
      // Otherwise a customer could show a failed visit and an order on the same day.
      const others = portfolio.filter(({ id }) => !ordersOfDay.some(({ cliente_id }) => cliente_id === id));
      // There are never more buyers than `count`, so the number asked for does not fall below 0.
      // The place gives the hour: a full round of eight runs from 08:00 to 15:00.
      [...buyers, ...ofDay.sample(others, count - buyers.length)].forEach((customer, index) => {
        const hour = 8 + index;
        const order = withOrder.get(customer.id);
        const isDone = index < done;
        // Without an order, three picks in four are a visit without a sale and one is a visit that
        // did not happen. It is drawn for open visits too, where 'programada' then replaces it.
        const outcome = order
          ? 'realizada'
          : ofDay.pick(['venda_sem_sucesso', 'venda_sem_sucesso', 'venda_sem_sucesso', 'nao_realizada']);
        const status = isDone ? outcome : 'programada';
        // What depends on the result stays null until the visit is done: the order, the time, half
        // an hour after the planned one, and the position. Each of the two reasons belongs to one
        // status, so a row never has both.
        visits.push({
          tenant_id: tenantId,
          vendedor_id: person.userId,
          cliente_id: customer.id,
          cliente_codigo: customer.codigo,
          data_programada: calendar.day(day),
          hora_programada: `${String(hour).padStart(2, '0')}:00`,
          ordem_sequencia: index + 1,
          status,
          pedido_id: isDone ? (order?.id ?? null) : null,
          data_visita: isDone ? calendar.at(day, hour + 0.5) : null,
          motivo_nao_visita: status === 'nao_realizada' ? 'Cliente fechado' : null,
          motivo_sem_venda: status === 'venda_sem_sucesso' ? REASONS[index % REASONS.length] : null,
          latitude: isDone ? customer.latitude : null,
          longitude: isDone ? customer.longitude : null,
        });
      });
    }
  }
  await insertRows(db, 'roteiros_visita', visits);

  const monthAgo = calendar.at(-30, 0);
  // Compares the moments as text, which works as long as data_pedido has the same format as
  // calendar.at. Only cancelled orders are left out, so drafts count here although they don't
  // count for visits.
  const monthlySales = (sellerId: VendedorId) =>
    orders
      .filter(
        (order) =>
          order.vendedor_id === sellerId && order.data_pedido > monthAgo && order.status !== 'cancelled',
      )
      .reduce((sum, { valor_total }) => sum + valor_total, 0);
  // Divides the sales by the wanted share and rounds up to a full thousand. Sales of 100,000 with
  // share 1.2 give 83,333 and a goal of 84,000, which is passed; with 0.95 the goal is 106,000,
  // which is missed. Shares go by position, so there must be one for each salesperson, or the goal
  // becomes NaN.
  const goalsOf = (salespeople: readonly Salesperson[], shares: readonly number[]) =>
    salespeople.map(({ id, userId }, place) => ({
      vendedor_id: userId,
      valor_meta: Math.ceil(monthlySales(id) / shares[place]! / 1000) * 1000,
    }));
  // A leader's goal is the sum of the team's.
  const withLeader = (leader: Salesperson, goals: ReturnType<typeof goalsOf>) => [
    { vendedor_id: leader.userId, valor_meta: goals.reduce((sum, { valor_meta }) => sum + valor_meta, 0) },
    ...goals,
  ];
  const goals = [
    ...withLeader(leader, goalsOf(salespeople, GOAL_SHARES)),
    ...withLeader(secondTeam.leader, goalsOf(secondTeam.salespeople, GOAL_SHARES)),
  ];
  // Adds up the two leaders alone. Their goals already contain those of their teams, so summing
  // all rows would count everything twice.
  const companyGoal = goals
    .filter(({ vendedor_id }) => [leader.userId, secondTeam.leader.userId].includes(vendedor_id))
    .reduce((sum, { valor_meta }) => sum + valor_meta, 0);
  // The same amounts are written for four months, from two months back to the next one.
  await insertRows(
    db,
    'metas_vendas',
    [...goals, { vendedor_id: adminId, valor_meta: companyGoal }].flatMap((goal) =>
      [-2, -1, 0, 1].map((offset) => {
        const { ano, mes } = calendar.month(offset);
        return { ...goal, tenant_id: tenantId, ano, mes };
      }),
    ),
  );
  const { ano, mes } = calendar.month(0);
  await insertRows(
    db,
    'metas_produtos',
    salespeople.flatMap(({ userId }) =>
      random.sample(catalog.products, 5).map(({ id }) => ({
        tenant_id: tenantId,
        vendedor_id: userId,
        produto_id: id,
        ano,
        mes,
        quantidade_meta: random.whole(5, 30) * 12,
      })),
    ),
  );

  const signals = salespeople.flatMap((seller) => {
    const telling = tellingCustomers(portfolioOf(seller.id), orders, calendar);
    return random.sample(telling, telling.length).map(({ customer, ...signal }, index, all) => {
      const created_at = calendar.at(-index, 7);
      // True for the first signal of its kind in this seller's list. That one stays 'sugerida',
      // while later ones take the outcome set for the kind: with kinds A, B, A the first two are
      // open and the third is settled. As the dates go back one day per place, the open one is
      // also the newest of its kind.
      const isFirst = all.findIndex(({ tipo_evento }) => tipo_evento === signal.tipo_evento) === index;
      const { verb, prioridade, outcome } = signalKinds[signal.tipo_evento];
      // Event and action both take these fields, so their title, text, priority and date cannot
      // differ.
      const shared = {
        tenant_id: tenantId,
        cliente_id: customer.id,
        vendedor_id: seller.id,
        titulo: `${verb} ${customer.nome_fantasia}`,
        descricao: signal.descricao,
        prioridade,
        created_at,
      };
      const event = {
        ...shared,
        id: random.id(),
        tipo_evento: signal.tipo_evento,
        valor_referencia: signal.usual,
        valor_detectado: signal.latest,
        variacao_percentual: signal.change,
      };
      // The deadline moves on with the place while created_at moves back: the third signal is from
      // two days ago and due in four days.
      const action = {
        ...shared,
        evento_id: event.id,
        status: isFirst ? 'sugerida' : outcome,
        prazo_execucao: calendar.day(2 + index),
        valor_potencial: random.whole(4, 30) * 100,
      };
      return { event, action };
    });
  });
  // Events go in before the actions, whose evento_id points at them.
  await insertRows(
    db,
    'sales_events',
    signals.map(({ event }) => event),
  );
  await insertRows(
    db,
    'recommend_actions',
    signals.map(({ action }) => action),
  );

  await insertRows(
    db,
    'rupture_alerts',
    salespeople.flatMap((seller) =>
      random.sample(portfolioOf(seller.id), 3).map((customer, index) => {
        // The three customers of a seller get one level each. Stock is days times daily use, so
        // that the figures fit together: 'medio' means 5 days, and at 4 units a day that is 20 in
        // stock.
        const nivel_risco = (['critico', 'medio', 'baixo'] as const)[index % 3]!;
        const days = { critico: 1, medio: 5, baixo: 10 }[nivel_risco];
        const perDay = random.whole(1, 6);
        return {
          tenant_id: tenantId,
          vendedor_id: seller.id,
          cliente_id: customer.id,
          produto_id: random.pick(shopGoods(catalog.products, types, customer.tipo_cliente_id)).id,
          nivel_risco,
          dias_cobertura_atual: days,
          data_estimada_ruptura: calendar.day(days),
          estoque_pdv: days * perDay,
          consumo_medio_diario: perDay,
        };
      }),
    ),
  );
  // Samples from all customers of the first team, whatever their status, so a count can belong to
  // somebody who is blocked.
  await insertRows(
    db,
    'stock_checks',
    random.sample(customers, 40).flatMap((customer) =>
      random.sample(shopGoods(catalog.products, types, customer.tipo_cliente_id), 3).map((product) => ({
        tenant_id: tenantId,
        cliente_id: customer.id,
        produto_id: product.id,
        quantidade_estoque: random.whole(0, 40),
        data_registro: calendar.at(-random.whole(0, 14), 11),
      })),
    ),
  );

  await addFlex(db, branchOf(random), calendar, people);
  // Draws from `random` itself, while the three calls around it each get a branch.
  await addOfficeWork(db, random, calendar, { people, orders });
  await addTerritories(db, branchOf(random), calendar, { ...people, customers });
  await addTrade(db, branchOf(random), calendar, { ...people, ...catalog, customers });
}

/** Notices, of the kinds that the app itself writes, and tickets. */
async function addOfficeWork(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { people: { tenantId, adminId, leader, salespeople, team }, orders }: Pick<Company, 'people' | 'orders'>,
) {
  const recent = orders.slice(-30);
  // The administrator and each member of the first team get the same three notices, dated today,
  // yesterday and the day before. The oldest is the one already read.
  await insertRows(
    db,
    'notificacoes',
    [adminId, ...team.map(({ userId }) => userId)].flatMap((usuario_id) =>
      [
        ['success', 'Prospecção aprovada', 'Seu cadastro de "Empório Girassol" foi aprovado.'],
        ['automacao', 'Importante: Cliente parado', 'Um cliente da carteira está há 30 dias sem comprar.'],
        [
          'error',
          'Prospecção rejeitada',
          'Cadastro "Adega do Porto" foi rejeitado. Motivo: já é cliente de outro vendedor.',
        ],
      ].map(([tipo, titulo, mensagem], index) => ({
        tenant_id: tenantId,
        usuario_id,
        tipo,
        titulo: titulo!,
        mensagem,
        lida: index === 2,
        created_at: calendar.at(-index, 10),
      })),
    ),
  );

  // The rows mix text and numbers, so each value has the type string | number and is converted
  // back. `ordem` is the place in this list.
  const types = [
    ['Boleto em atraso', 'financeiro', 24],
    ['Produto em falta', 'estoque', 8],
    ['Erro na nota fiscal', 'fiscal', 24],
    ['Entrega atrasada', 'logistica', 12],
  ].map(([nome, setor, hours], ordem) => ({
    id: random.id(),
    tenant_id: tenantId,
    nome: String(nome),
    setor_padrao: String(setor),
    sla_horas: Number(hours),
    ordem,
  }));
  await insertRows(db, 'chamados_tipos', types);
  // Makes the leader an approver in every sector named above. The four sectors differ; two types
  // sharing one would give the leader the same membership twice.
  await insertRows(
    db,
    'chamados_setor_membros',
    types.map(({ setor_padrao }) => ({
      tenant_id: tenantId,
      user_id: leader.userId,
      setor: setor_padrao,
      pode_aprovar: true,
    })),
  );
  // Each ticket is about one of the last 30 orders and takes customer and order from it. Types,
  // priorities and salespeople go round by place, so ticket 5 again has the first type and
  // priority.
  const tickets = random.sample(recent, 12).map((order, index) => {
    const type = types[index % types.length]!;
    return {
      id: random.id(),
      tenant_id: tenantId,
      titulo: type.nome,
      descricao: 'O cliente pediu uma posição ainda hoje.',
      tipo_id: type.id,
      setor_destino: type.setor_padrao,
      prioridade: ['normal', 'alta', 'critica', 'baixa'][index % 4],
      cliente_id: order.cliente_id,
      pedido_id: order.id,
      sla_horas: type.sla_horas,
      usuario_solicitante_id: salespeople[index % salespeople.length]!.userId,
      created_at: calendar.at(-(index % 5), 9),
    };
  });
  await insertRows(db, 'chamados_operacionais', tickets);
  // The tickets go in without a status and take the column's default; the first four are settled
  // afterwards by their ids.
  await db.query(`update chamados_operacionais set status = 'resolvido' where id = any ($1::uuid[])`, [
    tickets.slice(0, 4).map(({ id }) => id),
  ]);
  // Uses the same day formula as the tickets with hour 10 instead of 9, so each answer comes an
  // hour after its ticket. Both formulas have to change together.
  await insertRows(
    db,
    'chamados_mensagens',
    tickets.slice(0, 8).map(({ id }, index) => ({
      chamado_id: id,
      usuario_id: leader.userId,
      mensagem: 'Estamos verificando com o setor responsável.',
      created_at: calendar.at(-(index % 5), 10),
    })),
  );
}
