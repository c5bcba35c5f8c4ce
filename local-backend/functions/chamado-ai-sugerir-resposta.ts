/*
 * Proposes a reply to a ticket: one fixed sentence, filled with the order, if there is one, and
 * with the step that fits the sector. If readTicket finds no ticket, the answer is that of
 * notFound.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { notFound, readTicket } from './shared/readTicket';

/**
 * Looked up by setor_destino. A sector without an entry gets the general wording below, so it
 * still receives a whole sentence.
 */
const nextSteps: Record<string, string> = {
  financeiro: 'verificando a situação financeira do cliente',
  estoque: 'conferindo o saldo em estoque',
  fiscal: 'revisando os dados fiscais',
  faturamento: 'conferindo a nota fiscal',
  logistica: 'confirmando a posição da entrega com a transportadora',
  comercial: 'avaliando a condição comercial',
  cadastro: 'atualizando o cadastro',
};

const suggest: EdgeFunction = async (request, context) => {
  const ticket = await readTicket(request, context);
  if (!ticket) return notFound();
  const about = ticket.pedido ? ` sobre o pedido ${ticket.pedido}` : '';
  const step = nextSteps[ticket.setor_destino] ?? 'analisando o caso';
  return Response.json({
    sugestao: `Olá! Recebemos seu chamado${about}. Estamos ${step} e retornamos com uma posição ainda hoje.`,
  });
};

export default suggest;
