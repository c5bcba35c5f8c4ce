/*
 * Makes the first salesperson a promoter as well and gives him three rounds of visits to his own
 * active customers, then a stock count of five products for each visit. Ids of the promoter and
 * the visits are drawn before inserting, because later rows point to them. That is also why the
 * inserts go from promoter to visits to counts.
 */
import type { Calendar } from './calendar';
import type { Catalog } from './catalog';
import type { Customers } from './customers';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';
import type { Random } from './random';

type Company = Pick<People, 'tenantId' | 'salespeople'> &
  Pick<Customers, 'customers'> &
  Pick<Catalog, 'products'>;

/** A salesperson who also looks after the shelves of his customers, and the visits of the last weeks. */
export async function addTrade(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { tenantId, salespeople, customers, products }: Company,
) {
  await insertRows(db, 'trade_config', [
    { tenant_id: tenantId, valida_gps_checkin: true, distancia_gps_max_m: 300 },
  ]);
  const [seller] = salespeople;
  const promoter = {
    id: random.id(),
    tenant_id: tenantId,
    codigo: '1',
    nome: seller!.nome,
    email: 'vendedor@exemplo.com.br',
    user_id: seller!.userId,
  };
  await insertRows(db, 'promotores', [promoter]);
  await insertRows(
    db,
    'operacoes_promotor',
    ['Abastecimento de gôndola', 'Ponto extra', 'Troca de preço', 'Recolhimento de avarias'].map(
      (descricao, index) => ({ tenant_id: tenantId, codigo: String(index + 1), descricao, ordem: index + 1 }),
    ),
  );

  const portfolio = customers.filter(
    ({ vendedor_id, status }) => vendedor_id === seller!.id && status === 'ativo',
  );
  // Rounds are 14 days apart and at most 12 customers are drawn, so no two visits share a day: the
  // rounds cover days -2 to -13, -16 to -27 and -30 to -41.
  const visits = random.sample(portfolio, 12).flatMap((customer, place) =>
    [-2, -16, -30].map((before, round) => {
      const day = before - place;
      // Only places 0, 4 and 8 of the latest round are open, on days -2, -6 and -10; they have no
      // checkout and are not marked as sent.
      const isOpen = round === 0 && place % 4 === 0;
      return {
        id: random.id(),
        tenant_id: tenantId,
        tipo: 'trade',
        cliente_id: customer.id,
        promotor_id: promoter.id,
        data_visita: calendar.day(day),
        checkin_hora: calendar.at(day, 9 + (place % 6)),
        checkin_latitude: customer.latitude,
        checkin_longitude: customer.longitude,
        distancia_checkin_m: random.whole(5, 80),
        checkout_hora: isOpen ? null : calendar.at(day, 9.5 + (place % 6)),
        enviado: !isOpen,
      };
    }),
  );
  await insertRows(db, 'visitas', visits);
  // The first product drawn for a visit is out of stock and the others have at least one piece, so
  // each visit shows exactly one shortage.
  await insertRows(
    db,
    'trade_visita_rupturas',
    visits.flatMap(({ id }) =>
      random.sample(products, 5).map((product, index) => ({
        tenant_id: tenantId,
        visita_id: id,
        produto_id: product.id,
        qt_estoque: index === 0 ? 0 : random.whole(1, 40),
        status_ruptura: index === 0 ? 'ruptura' : 'ok',
      })),
    ),
  );
}
