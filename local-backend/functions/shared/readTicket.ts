/*
 * Loads one ticket with its customer, order and messages in a single query under the caller's
 * rights, and offers the 404 reply that fits when there is none.
 */
import type { FunctionContext } from '../../server/functionRoutes';
import { bodyOf } from './bodyOf';

export type Ticket = {
  numero_chamado: number;
  titulo: string;
  descricao: string | null;
  status: string;
  prioridade: string;
  setor_destino: string;
  data_limite: Date | null;
  cliente: string | null;
  pedido: string | null;
  mensagens: string[];
};

/** As far as the caller may read it; null for a ticket out of his reach. */
export async function readTicket(request: Request, { asCaller }: FunctionContext): Promise<Ticket | null> {
  const { chamado_id } = await bodyOf<{ chamado_id?: unknown }>(request);
  // The id is compared as text, so a malformed or missing one finds no row instead of failing in a
  // cast. The left joins keep tickets without customer or order, and messages come oldest first.
  const [ticket] = await asCaller<Ticket>(
    `select t.numero_chamado, t.titulo, t.descricao, t.status, t.prioridade, t.setor_destino, t.data_limite,
       coalesce(c.nome_fantasia, c.razao_social) as cliente, p.numero as pedido,
       array(select mensagem from chamados_mensagens where chamado_id = t.id order by created_at, id) as mensagens
     from chamados_operacionais t
     left join clientes c on c.id = t.cliente_id
     left join pedidos p on p.id = t.pedido_id
     where t.id::text = $1`,
    [String(chamado_id)],
  );
  return ticket ?? null;
}

export const notFound = () => Response.json({ error: 'Chamado não encontrado' }, { status: 404 });
