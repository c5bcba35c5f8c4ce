import type { VendedorId } from '@/shared/ids';
import type { Insert } from '../../src/backend/types';
import type { Calendar } from './calendar';
import type { Catalog } from './catalog';
import type { Customers } from './customers';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';
import { branchOf, cents, type Random } from './random';
import { shopGoods } from './shopGoods';

const HISTORY_DAYS = 182;
const LOST_SINCE_DAYS = 75;
/** How much more a shop buys now than half a year ago. */
const GROWTH = 0.3;

/** What became of an order that is so many days old. */
function statusAfter(random: Random, days: number): string {
  if (random.chance(0.04)) return 'cancelled';
  if (days > 5) return 'delivered';
  if (days > 1)
    return random.pick(['delivered', 'delivered', 'shipped', 'shipped', 'sent_to_erp', 'processing']);
  return random.pick(['pending', 'pending', 'approved', 'pending_approval', 'draft']);
}

/** Half a year of orders with their lines, and the bills that followed from them. */
export async function addOrders(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { tenantId, salespeople, secondTeam }: People,
  { products, terms, operations, branches, unit, box }: Catalog,
  { customers: firstTeamCustomers, secondTeamCustomers, types }: Customers,
) {
  const customers = [...firstTeamCustomers, ...secondTeamCustomers];
  const orders: (Insert<'pedidos'> & {
    id: string;
    cliente_id: string;
    data_pedido: string;
    valor_total: number;
  })[] = [];
  const lines: Insert<'itens_pedido'>[] = [];
  const bills: Insert<'boletos'>[] = [];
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
  const lastOrder = new Map<string, number>();
  /** Shops buy again when their shelves run out, not by chance; today's don't depend on the weekday. */
  const buyersOf = (ofDay: Random, sellerId: VendedorId, day: number) => {
    const portfolio = customers.filter(
      ({ id, vendedor_id, status }) =>
        vendedor_id === sellerId && status === 'ativo' && !(lost.has(id) && day > -LOST_SINCE_DAYS),
    );
    if (day === 0) return ofDay.sample(portfolio, 4);
    const count = Math.min(ofDay.whole(2, 5), Math.ceil(portfolio.length / 10));
    return portfolio
      .map((customer) => ({
        customer,
        wait: day - (lastOrder.get(customer.id) ?? -HISTORY_DAYS - 20) + ofDay.between(0, 8),
      }))
      .sort((one, other) => other.wait - one.wait)
      .slice(0, count)
      .map(({ customer }) => customer);
  };

  for (let day = -HISTORY_DAYS; day <= 0; day++) {
    const ofDay = branchOf(random);
    // Nobody sells on Sundays, but a sample opened on one should still show today's work.
    if (calendar.weekday(day) === 0 && day < -1) continue;
    for (const seller of [...salespeople, ...secondTeam.salespeople]) {
      for (const customer of buyersOf(ofDay, seller.id, day)) {
        lastOrder.set(customer.id, day);
        const id = ofDay.id();
        const status = statusAfter(ofDay, -day);
        let total = 0;
        let givenAway = 0;
        for (const product of ofDay.sample(assortment.get(customer.id)!, ofDay.whole(3, 7))) {
          const inBoxes = ofDay.chance(0.4);
          const factor = inBoxes ? product.boxSize : 1;
          const usual = inBoxes ? ofDay.whole(1, 4) : ofDay.whole(4, 30);
          const quantidade = Math.round(usual * (1 + GROWTH * (1 + day / HISTORY_DAYS)));
          const discount = ofDay.chance(0.25) ? ofDay.whole(1, 8) : 0;
          const isBonus = ofDay.chance(0.02);
          const reference = cents(product.price * factor);
          // What is held for approval was sold below its price.
          const flex = status === 'pending_approval' ? 4 + (quantidade % 5) * 2 : 0;
          const price = cents(reference * (1 - flex / 100));
          const value = cents(quantidade * price * (1 - discount / 100));
          total += value;
          if (isBonus) givenAway += value;
          lines.push({
            tenant_id: tenantId,
            pedido_id: id,
            produto_id: product.id,
            produto_codigo: product.codigo,
            quantidade,
            preco_unitario: price,
            preco_referencia: reference,
            percentual_flexibilidade: flex,
            percentual_desconto: discount,
            valor_total: value,
            unidade_id: (inBoxes ? box : unit).id,
            fator_conversao: factor,
            is_bonificado: isBonus,
          });
        }
        const data_pedido = calendar.at(day, ofDay.between(8, 17.5));
        const numero = `PED-${String(orders.length + 1).padStart(6, '0')}`;
        orders.push({
          id,
          tenant_id: tenantId,
          numero,
          cliente_id: customer.id,
          cliente_codigo: customer.codigo,
          vendedor_id: seller.id,
          digitado_por_user_id: seller.userId,
          status,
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
          requer_aprovacao_preco: status === 'pending_approval',
          enviado_erp_em: ['sent_to_erp', 'shipped', 'delivered'].includes(status)
            ? calendar.at(day, 19)
            : null,
          motivo_cancelamento: status === 'cancelled' ? 'Cliente desistiu da compra' : null,
          data_cancelamento: status === 'cancelled' ? calendar.at(day, 18) : null,
          latitude: customer.latitude,
          longitude: customer.longitude,
        });

        if (status !== 'delivered' || day < -100) continue;
        const term = terms.find((each) => each.id === customer.condicao_pagamento_id)!;
        for (let part = 0; part < term.parcelas; part++) {
          const due = day + 2 + term.dias_primeira_parcela + part * term.intervalo_parcelas;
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

  await insertRows(db, 'pedidos', orders);
  await insertRows(db, 'itens_pedido', lines);
  await db.query('select private.sum_order(id, valor_total) from pedidos where tenant_id = $1', [tenantId]);
  await insertRows(db, 'boletos', bills);
  await db.query(`insert into private.numeradores values ($1, 'pedido', $2)`, [tenantId, orders.length]);
  await db.query(
    `update clientes c set saldo_devedor = b.total
     from (select cliente_id, sum(valor_saldo) as total from boletos where tenant_id = $1 group by cliente_id) b
     where b.cliente_id = c.id`,
    [tenantId],
  );
  return orders;
}

export type Orders = Awaited<ReturnType<typeof addOrders>>;
