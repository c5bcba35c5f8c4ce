/*
 * Answers a request for a weekly visit plan: once refuseOutsider raises no objection and the
 * client list has proved non-empty, it hands the clients to sugerirRoteirizacaoLocal and returns
 * its suggestions. Field names of the request are translated into those of the planner on the way
 * in, and back on the way out.
 */
import { sugerirRoteirizacaoLocal } from '../../src/visits/plans/rules/localSuggestion';
import { usualWorkingDay } from '../../src/visits/plans/rules/visitDays';
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { refuseOutsider } from './shared/ownCompany';

type AskedClient = {
  id: string;
  latitude: number | null;
  longitude: number | null;
  city: string | null;
  visit_frequency: string | null;
};
/**
 * The type alone checks nothing at run time, hence the Array.isArray test before the list is used.
 */
type Asked = {
  clients?: AskedClient[];
  salespersonName?: string;
  includeSaturday?: boolean;
  tenantId?: string;
};

/** Stands in for the language model: the same portfolio always gets the same week. */
const suggestSchedule: EdgeFunction = async (request, context) => {
  const asked = await bodyOf<Asked>(request);
  const { clients, salespersonName = 'Vendedor', includeSaturday = false, tenantId } = asked;
  const refusal = await refuseOutsider(context, tenantId);
  if (refusal) return refusal;
  if (!Array.isArray(clients) || clients.length === 0)
    return Response.json({ error: 'Nenhum cliente para analisar' }, { status: 400 });
  // status is set after the spread, so each client is planned as active whatever was sent.
  const { suggestions, summary } = sugerirRoteirizacaoLocal(
    clients.map(({ city, visit_frequency, ...client }) => ({
      ...client,
      status: 'ativo',
      cidade: city,
      frequencia_atendimento: visit_frequency,
    })),
    { ...usualWorkingDay, incluirSabado: includeSaturday },
    () => 0,
  );
  return Response.json({
    suggestions: suggestions.map(({ clienteId, dias, frequenciaSugerida, motivo, ...weeks }) => ({
      ...weeks,
      clientId: clienteId,
      days: dias,
      suggested_frequency: frequenciaSugerida,
      reason: motivo,
    })),
    summary: `Semana de ${salespersonName}, por proximidade entre os clientes.\n${summary}`,
  });
};

export default suggestSchedule;
