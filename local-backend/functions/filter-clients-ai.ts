/*
 * Picks out of the customers sent in the request those that a typed sentence describes, and
 * explains the choice in words. The sentence becomes a list of conditions, each a test paired with
 * its wording, so filter and explanation come from the same list. Without a condition the whole
 * sentence is looked for in the customers' names. The customers come from the caller and no table
 * is read here.
 */
import { normalizeText } from '../../src/shared/text';
import { diasRoteiro } from '../../src/visits/rules/schedule';
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { refuseOutsider } from './shared/ownCompany';
import { type Names, readNames, UNCLEAR_NEGATION } from './shared/readNames';

type Client = {
  id: string;
  nome_fantasia: string | null;
  razao_social: string | null;
  cidade: string | null;
  uf: string | null;
  frequencia_atendimento: string | null;
  latitude: number | null;
  longitude: number | null;
  dias_atendimento: string[] | null;
};
type Condition = { words: string; holds: (client: Client) => boolean };

const plain = (text: string | null) => normalizeText(text ?? '');

/**
 * The key is what a customer's normalized frequency is compared with; the plural is only another
 * form to find in the sentence.
 */
const FREQUENCIES = { semanal: 'semanais', quinzenal: 'quinzenais', mensal: 'mensais' };

/** Everything that the sentence names, in the words to explain it with; null where its negation isn't understood. */
function conditionsOf(query: string, clients: readonly Client[]): Condition[] | null {
  const asked = normalizeText(query);
  // Cities are taken from the customers themselves, so a city where none of them is can't be
  // recognized. Empty ones drop out, since flatMap adds nothing for an empty array.
  const { named, isUnclear } = readNames(query, {
    cities: [...new Set(clients.flatMap(({ cidade }) => cidade || []))],
    frequencies: Object.entries(FREQUENCIES).flat(),
    days: diasRoteiro.map(({ label }) => label),
  });
  const found: Condition[] = [];
  const add = (isNamed: boolean, words: string, holds: Condition['holds']) => {
    if (isNamed) found.push({ words, holds });
  };
  // Singular and plural lead to the same condition. The left-out form is the plain opposite, so
  // "exceto semanal" also keeps customers that have no frequency at all.
  const addEitherWay = (kind: Names, forms: string[], words: string, holds: Condition['holds']) => {
    const isAmong = (names: string[]) => forms.some((form) => names.includes(form));
    add(isAmong(kind.wanted), words, holds);
    add(isAmong(kind.leftOut), `exceto ${words}`, (client) => !holds(client));
  };

  const { wanted, leftOut } = named.cities;
  add(wanted.length > 0, `de ${wanted.join(' ou ')}`, ({ cidade }) => wanted.includes(cidade ?? ''));
  add(leftOut.length > 0, `fora de ${leftOut.join(' e ')}`, ({ cidade }) => !leftOut.includes(cidade ?? ''));
  const without = /sem (visita|dia|atendimento)/.test(asked);
  // A missing list and an empty one both count as having no day.
  add(without, 'sem dia de atendimento', ({ dias_atendimento }) => !dias_atendimento?.length);
  const lost = /sem (geo|gps|localiza|coordenada|posicao)/.test(asked);
  // One missing coordinate is enough, and 0 counts as missing.
  add(lost, 'sem geolocalização', ({ latitude, longitude }) => !latitude || !longitude);
  add(/sem frequencia/.test(asked), 'sem frequência', (client) => !client.frequencia_atendimento);
  for (const [frequency, plural] of Object.entries(FREQUENCIES)) {
    const holds = (client: Client) => plain(client.frequencia_atendimento) === frequency;
    addEitherWay(named.frequencies, [frequency, plural], frequency, holds);
  }
  for (const { label, codigo } of diasRoteiro) {
    const holds = (client: Client) => client.dias_atendimento?.includes(codigo) ?? false;
    addEitherWay(named.days, [label], `de ${label}`, holds);
  }
  // Without a condition the words are looked for in the customers' names, where any may stand.
  return isUnclear && found.length > 0 ? null : found;
}

/** Stands in for the language model: finds cities, days, frequencies and what is missing, or else a name. */
const filterClients: EdgeFunction = async (request, context) => {
  const { query, clients } = await bodyOf<{
    query?: string;
    clients?: Client[];
  }>(request);
  const refusal = await refuseOutsider(context, null);
  if (refusal) return refusal;
  if (typeof query !== 'string' || !query.trim() || !Array.isArray(clients))
    return Response.json({ error: 'Descreva os clientes que procura' }, { status: 400 });
  const conditions = conditionsOf(query, clients);
  // Null means that a negation wasn't understood. An empty list is no error: it leads to the
  // search by name.
  if (!conditions) return Response.json({ error: UNCLEAR_NEGATION });
  const wanted = normalizeText(query.trim());
  // Conditions add up, so a customer must meet them all, whereas several cities share one
  // condition and any of them will do.
  const found = clients.filter((client) =>
    conditions.length > 0
      ? conditions.every(({ holds }) => holds(client))
      : plain(`${client.nome_fantasia} ${client.razao_social}`).includes(wanted),
  );
  // A city and a frequency together read like "Clientes de Santos, semanal".
  const described = conditions.map(({ words }) => words).join(', ') || `com "${query.trim()}" no nome`;
  return Response.json({ client_ids: found.map(({ id }) => id), explanation: `Clientes ${described}` });
};

export default filterClients;
