/*
 * Makes a plan for each salesperson but the last, and a stop for each weekday on which one of his
 * active customers is served. The weekdays come from the customers themselves, so plan and
 * portfolio agree. Both lists are gathered in memory under ids drawn beforehand, then written in
 * two steps.
 */
import type { Insert } from '../../src/backend/types';
import { codigosParaDiasRoteiro } from '../../src/visits/rules/schedule';
import type { Calendar } from './calendar';
import type { Customers } from './customers';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';
import type { Random } from './random';

const states = ['aprovado', 'pendente', 'rejeitado'] as const;

/** A weekly plan for most of the salespeople, as their customers are served already. */
export async function addRoutePlans(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { tenantId, adminId, salespeople }: People,
  { customers }: Customers,
) {
  const plans: Insert<'roteiros'>[] = [];
  const stops: Insert<'roteiro_itens'>[] = [];
  // The last salesperson is left without a plan, and so is a lone one.
  for (const [index, seller] of salespeople.slice(0, -1).entries()) {
    const id = random.id();
    const portfolio = customers.filter(
      ({ vendedor_id, status }) => vendedor_id === seller.id && status === 'ativo',
    );
    // Goes by position: the first three plans are approved, pending and rejected, and the fourth
    // is approved again. A rejected plan counts as decided too.
    const status = states[index % states.length]!;
    const isDecided = status !== 'pendente';
    plans.push({
      id,
      tenant_id: tenantId,
      nome: `Roteiro ${seller.nome}`,
      vendedor_id: seller.id,
      data_inicio: calendar.day(-7 * index),
      status,
      aprovado_por: isDecided ? adminId : null,
      aprovado_em: isDecided ? calendar.at(-7 * index - 1, 16) : null,
      distancia_total_km: isDecided ? random.whole(900, 2400) / 10 : null,
      tempo_estimado_minutos: isDecided ? random.whole(900, 1900) : null,
      criado_por: adminId,
      created_at: calendar.at(-7 * index - 2, 10),
    });
    // A customer served on two weekdays gives two stops.
    const days = portfolio.flatMap(({ id: cliente_id, dias_atendimento }) =>
      codigosParaDiasRoteiro(dias_atendimento).map((dia_semana) => ({ cliente_id, dia_semana })),
    );
    // The sequence runs on through the whole plan and does not begin again with each weekday.
    stops.push(
      ...days.map((day, place) => ({
        ...day,
        tenant_id: tenantId,
        roteiro_id: id,
        ordem_sequencia: place + 1,
      })),
    );
  }
  // Plans go first, because the stops refer to them by roteiro_id.
  await insertRows(db, 'roteiros', plans);
  await insertRows(db, 'roteiro_itens', stops);
}
