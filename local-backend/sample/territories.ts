/*
 * Draws active customers at random and writes one transfer request for each, whose state, reason
 * and dates follow from its place in the draw. The list of reasons also sets how many are drawn,
 * so adding a reason adds a request.
 */
import type { Calendar } from './calendar';
import type { Customers } from './customers';
import { insertRows, type Writer } from './insertRows';
import type { People } from './people';
import type { Random } from './random';

type Company = Pick<People, 'tenantId' | 'adminId' | 'leader' | 'salespeople'> & Pick<Customers, 'customers'>;

const reasons = [
  'Fica no caminho da rota de terça',
  'Cliente pediu atendimento presencial',
  null,
  'Mudou de endereço',
  'Atendido pelo mesmo dono de outra loja',
  'Carteira acima da capacidade',
];

/** Requests to move customers, the latest still undecided. */
export async function addTerritories(
  db: Writer,
  random: Random,
  calendar: Calendar,
  { tenantId, adminId, leader, salespeople, customers }: Company,
) {
  // Without a current salesperson there would be nobody to move the customer from or, once
  // approved, to.
  const active = customers.filter(({ status, vendedor_id }) => status === 'ativo' && vendedor_id);
  await insertRows(
    db,
    'rezoneamentos',
    random.sample(active, reasons.length).map((customer, index) => {
      // Places 0 to 2 stay open, 4 is rejected, 3 and 5 are approved.
      const status = index < 3 ? 'pendente' : index === 4 ? 'rejeitado' : 'aprovado';
      const isOpen = status === 'pendente';
      // Needs a second salesperson, or there is nobody to pick.
      const others = salespeople.filter(({ id }) => id !== customer.vendedor_id);
      // What was approved has happened: the customer is with the new salesperson.
      const [from, to] = [customer.vendedor_id, random.pick(others).id];
      // A decision falls two days after its request: place 3 is asked on day -10 and decided on
      // day -8.
      return {
        tenant_id: tenantId,
        cliente_id: customer.id,
        vendedor_origem_id: status === 'aprovado' ? to : from,
        vendedor_destino_id: status === 'aprovado' ? from : to,
        motivo: reasons[index]!,
        status,
        criado_por: leader.userId,
        aprovado_por: isOpen ? null : adminId,
        aprovado_em: isOpen ? null : calendar.at(-index * 3 + 1, 15),
        created_at: calendar.at(-index * 3 - 1, 10),
      };
    }),
  );
}
