import type { VendedorId } from '@/shared/ids';
import type { Insert } from '../../src/backend/types';
import type { Calendar } from './calendar';
import type { Catalog } from './catalog';
import type { Customers } from './customers';
import { addFlex } from './flex';
import { insertRows, type Writer } from './insertRows';
import type { Orders } from './orders';
import type { People } from './people';
import { branchOf, type Random } from './random';
import { shopGoods } from './shopGoods';
import { addTerritories } from './territories';
import { addTrade } from './trade';

type Company = { people: People; catalog: Catalog; customers: Customers; orders: Orders };

/** The visits of the last weeks, of today and of the days ahead, with goals and what the system proposes. */
export async function addDailyWork(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { people, catalog, customers: { customers, types }, orders }: Company,
) {
  const { tenantId, adminId, salespeople, leader, team } = people;
  const portfolioOf = (sellerId: VendedorId) =>
    customers.filter((customer) => customer.vendedor_id === sellerId && customer.status === 'ativo');

  const visits: Insert<'roteiros_visita'>[] = [];
  for (const person of team) {
    const portfolio = person === leader ? customers.slice(0, 20) : portfolioOf(person.id);
    for (let day = -21; day <= 6; day++) {
      const ofDay = branchOf(random);
      if (calendar.weekday(day) % 6 === 0 && day !== 0) continue;
      ofDay.sample(portfolio, person === leader ? 3 : 8).forEach((customer, index) => {
        const hour = 8 + index;
        const order = orders.find(
          (each) => each.cliente_id === customer.id && each.data_pedido.slice(0, 10) === calendar.day(day),
        );
        const isDone = day < 0 || (day === 0 && hour + 1 < calendar.hourNow && index < 3);
        const outcome = order ? 'realizada' : ofDay.pick(['realizada', 'nao_realizada', 'venda_sem_sucesso']);
        const status = isDone ? outcome : 'programada';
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
          motivo_sem_venda: status === 'venda_sem_sucesso' ? 'Estoque cheio' : null,
          latitude: isDone ? customer.latitude : null,
          longitude: isDone ? customer.longitude : null,
        });
      });
    }
  }
  await insertRows(db, 'roteiros_visita', visits);

  await insertRows(
    db,
    'metas_vendas',
    // The administrator's home shows the whole company's sales, as the leader's does.
    [...team.map(({ userId }) => userId), adminId].flatMap((vendedor_id) =>
      [-2, -1, 0, 1].map((offset) => {
        const { ano, mes } = calendar.month(offset);
        const isWhole = vendedor_id === leader.userId || vendedor_id === adminId;
        const valor_meta = isWhole ? 520_000 : random.whole(22, 32) * 5000;
        return { tenant_id: tenantId, vendedor_id, ano, mes, valor_meta };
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

  const reasons = [
    ['risco_churn', 'critico', 'Reativar', 'Não compra há mais de 30 dias, e antes comprava toda semana.'],
    ['queda_volume', 'alto', 'Recuperar volume de', 'Comprou 40% menos que na média de três meses.'],
    ['mix_empobrecido', 'medio', 'Ampliar mix de', 'Deixou de comprar produtos de limpeza.'],
    [
      'crescimento_anormal',
      'baixo',
      'Negociar volume com',
      'Cresceu acima da média: ofereça preço por quantidade.',
    ],
  ] as const;
  const signals = salespeople.flatMap((seller) =>
    random.sample(portfolioOf(seller.id), 8).map((customer, index) => {
      const [tipo_evento, prioridade, verb, descricao] = reasons[index % reasons.length]!;
      const titulo = `${verb} ${customer.nome_fantasia}`;
      const created_at = calendar.at(-index, 7);
      const shared = {
        tenant_id: tenantId,
        cliente_id: customer.id,
        vendedor_id: seller.id,
        titulo,
        descricao,
      };
      const event = {
        ...shared,
        id: random.id(),
        tipo_evento,
        prioridade,
        valor_referencia: 4000,
        valor_detectado: tipo_evento === 'crescimento_anormal' ? 5600 : 2400,
        variacao_percentual: tipo_evento === 'crescimento_anormal' ? 40 : -40,
        created_at,
      };
      const action = {
        ...shared,
        evento_id: event.id,
        prioridade,
        status: index < 5 ? 'sugerida' : (['aceita', 'convertida', 'dispensada'][index - 5] ?? 'sugerida'),
        prazo_execucao: calendar.day(2 + index),
        valor_potencial: random.whole(4, 30) * 100,
        created_at,
      };
      return { event, action };
    }),
  );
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
      random.sample(portfolioOf(seller.id), 9).map((customer, index) => {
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

  await addFlex(db, branchOf(random), calendar, { people, orders });
  await addOfficeWork(db, random, calendar, { people, orders });
  await addTerritories(db, branchOf(random), calendar, { ...people, customers });
  await addTrade(db, branchOf(random), calendar, { ...people, ...catalog, customers });
}

/** Notices and tickets. */
async function addOfficeWork(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { people: { tenantId, adminId, leader, salespeople, team }, orders }: Pick<Company, 'people' | 'orders'>,
) {
  const recent = orders.slice(-30);
  await insertRows(
    db,
    'notificacoes',
    [adminId, ...team.map(({ userId }) => userId)].flatMap((usuario_id) =>
      [
        ['success', 'Pedido aprovado', `O pedido ${recent[0]!.numero} foi aprovado.`],
        ['info', 'Nova campanha', 'Compre 12 e ganhe 1 na linha de lavanderia.'],
        [
          'error',
          'Pedido rejeitado',
          `O pedido ${recent[1]!.numero} foi rejeitado: desconto acima do combinado.`,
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
  await db.query(`update chamados_operacionais set status = 'resolvido' where id = any ($1::uuid[])`, [
    tickets.slice(0, 4).map(({ id }) => id),
  ]);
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
