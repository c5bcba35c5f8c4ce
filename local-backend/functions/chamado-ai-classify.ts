/*
 * Suggests a sector and a priority for a ticket from its title and description. Both are joined
 * into one text, which sectorOf and priorityOf read independently of each other. Nothing is
 * written here; the caller decides what to do with the suggestion.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { refuseOutsider } from './shared/ownCompany';
import { priorityOf, sectorOf } from './shared/ticketWords';

/** Stands in for the language model: the same words always get the same answer. */
const classify: EdgeFunction = async (request, context) => {
  const refusal = await refuseOutsider(context, null);
  if (refusal) return refusal;
  const { titulo = '', descricao = '' } = await bodyOf<Record<string, string>>(request);
  const text = `${titulo} ${descricao}`;
  const { sector, name } = sectorOf(text);
  const priority = priorityOf(text);
  // The fields carry the plain values, and only the sentence for people gets the accent in
  // crítica.
  return Response.json({
    setor_sugerido: sector,
    prioridade_sugerida: priority,
    justificativa: `O assunto é tratado pelo setor ${name}; a urgência descrita indica prioridade ${priority.replace('critica', 'crítica')}.`,
  });
};

export default classify;
