import type { EdgeFunction } from '../server/functionRoutes';
import { priorityOf, sectorOf } from './shared/ticketWords';

/** Stands in for the language model: the same words always get the same answer. */
const classify: EdgeFunction = async (request) => {
  const { titulo = '', descricao = '' } = (await request.json().catch(() => ({}))) as Record<string, string>;
  const text = `${titulo} ${descricao}`;
  const { sector, name } = sectorOf(text);
  const priority = priorityOf(text);
  return Response.json({
    setor_sugerido: sector,
    prioridade_sugerida: priority,
    justificativa: `O assunto é tratado pelo setor ${name}; a urgência descrita indica prioridade ${priority.replace('critica', 'crítica')}.`,
  });
};

export default classify;
