/*
 * Counts the tickets of the last days by sector and turns the counts into a short analysis with
 * recommendations. The query sorts the sectors by their number of tickets, and the texts rely on
 * that order: the first group is named as the main one and the first three are described.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { refuseOutsider } from './shared/ownCompany';
import { sectors } from './shared/ticketWords';

type Group = { setor_destino: string; total: number; atrasados: number; exemplo: string };

const LONGEST_DAYS = 365;

const findCauses: EdgeFunction = async (request, context) => {
  const refusal = await refuseOutsider(context, null);
  if (refusal) return refusal;
  const { dias } = await bodyOf<{ dias?: unknown }>(request);
  // Missing, unreadable or zero days become 30, -5 becomes 1 and 1000 becomes 365.
  const days = Math.min(LONGEST_DAYS, Math.max(1, Math.trunc(Number(dias)) || 30));
  // An unresolved ticket is measured against now(), so it counts as late as soon as its limit has
  // passed. One without data_limite never counts as late, because a comparison with null is not
  // true. The example is the newest title of the sector.
  const groups = await context.asCaller<Group>(
    `select setor_destino, count(*)::integer as total,
       (count(*) filter (where coalesce(data_resolucao, now()) > data_limite))::integer as atrasados,
       (array_agg(titulo order by created_at desc))[1] as exemplo
     from chamados_operacionais where created_at > now() - make_interval(days => $1::integer)
     group by setor_destino order by total desc, setor_destino`,
    [days],
  );
  const amostra = groups.reduce((sum, { total }) => sum + total, 0);
  // Without this exit groups[0] would be undefined below.
  if (amostra === 0) {
    return Response.json({ analise: 'Nenhum chamado no período.', recomendacoes: [], amostra });
  }
  // A sector missing from the list is shown by its raw value.
  const nameOf = (value: string) => sectors.find(({ sector }) => sector === value)?.name ?? value;
  const lines = groups
    .slice(0, 3)
    .map(
      ({ setor_destino, total, atrasados, exemplo }) =>
        `• ${nameOf(setor_destino)}: ${total} chamado(s), ${atrasados} fora do prazo. Exemplo: ${exemplo}.`,
    );
  // Filtering keeps the order, so the two sectors named below are the late ones with the most
  // tickets, not those with the most delays.
  const late = groups.filter(({ atrasados }) => atrasados > 0);
  return Response.json({
    analise: `A maior parte dos chamados se concentra em ${nameOf(groups[0]!.setor_destino)}.\n${lines.join('\n')}`,
    recomendacoes: [
      `Revise com ${nameOf(groups[0]!.setor_destino)} as causas que mais se repetem.`,
      ...late.slice(0, 2).map((group) => `Reforce ${nameOf(group.setor_destino)} até os atrasos zerarem.`),
    ],
    amostra,
  });
};

export default findCauses;
