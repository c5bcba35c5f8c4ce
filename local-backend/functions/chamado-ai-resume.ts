/*
 * Sums up a ticket in a few lines put together from its own fields. If readTicket finds none, the
 * answer is that of notFound.
 */
import {
  chamadoSetores,
  chamadoStatusLabels,
  wordOf,
} from '../../src/orders/backoffice/tickets/rules/vocabulary';
import type { EdgeFunction } from '../server/functionRoutes';
import { notFound, readTicket } from './shared/readTicket';

const summarize: EdgeFunction = async (request, context) => {
  const ticket = await readTicket(request, context);
  if (!ticket) return notFound();
  const { numero_chamado, titulo, descricao, cliente, pedido, mensagens, status, setor_destino } = ticket;
  // With only one of the two present, no separator is left over; with neither, the line is an
  // empty string.
  const about = [cliente && `Cliente: ${cliente}`, pedido && `Pedido: ${pedido}`].filter(Boolean).join(' · ');
  const last = mensagens.at(-1);
  const resumo = [
    `Chamado #${numero_chamado}: ${titulo}.`,
    about,
    descricao,
    `Está com o setor ${wordOf(chamadoSetores, setor_destino)}, situação "${wordOf(chamadoStatusLabels, status)}".`,
    last ? `Última mensagem (de ${mensagens.length}): ${last}` : 'Ainda sem resposta.',
  ];
  // Drops the empty parts, so that a ticket without customer, order or description leaves no blank
  // lines.
  return Response.json({ resumo: resumo.filter(Boolean).join('\n') });
};

export default summarize;
