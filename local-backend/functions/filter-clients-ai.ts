import { normalizeText } from '../../src/shared/text';
import { diasRoteiro } from '../../src/visits/rules/schedule';
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { refuseOutsider } from './shared/ownCompany';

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

/** Everything that the sentence names, in the words to explain it with. */
function conditionsOf(query: string, clients: readonly Client[]): Condition[] {
  const asked = normalizeText(query);
  const names = (word: string) => new RegExp(`(^|[^a-z0-9])${word}s?([^a-z0-9]|$)`).test(asked);
  const found: Condition[] = [];
  const add = (isNamed: boolean, words: string, holds: Condition['holds']) => {
    if (isNamed) found.push({ words, holds });
  };

  const cities = [...new Set(clients.flatMap(({ cidade }) => cidade || []))];
  const named = cities.filter((city) => asked.includes(plain(city)));
  add(named.length > 0, `de ${named.join(' ou ')}`, ({ cidade }) => named.includes(cidade ?? ''));
  const without = /sem (visita|dia|atendimento)/.test(asked);
  add(without, 'sem dia de atendimento', ({ dias_atendimento }) => !dias_atendimento?.length);
  const lost = /sem (geo|gps|localiza|coordenada|posicao)/.test(asked);
  add(lost, 'sem geolocalização', ({ latitude, longitude }) => !latitude || !longitude);
  add(/sem frequencia/.test(asked), 'sem frequência', (client) => !client.frequencia_atendimento);
  for (const frequency of ['semanal', 'quinzenal', 'mensal']) {
    const isNamed = names(frequency) || names(frequency.replace(/al$/, 'ai'));
    add(isNamed, frequency, (client) => plain(client.frequencia_atendimento) === frequency);
  }
  for (const { label, codigo } of diasRoteiro)
    add(names(plain(label)), `de ${label}`, (client) => client.dias_atendimento?.includes(codigo) ?? false);
  return found;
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
  const wanted = normalizeText(query.trim());
  const found = clients.filter((client) =>
    conditions.length > 0
      ? conditions.every(({ holds }) => holds(client))
      : plain(`${client.nome_fantasia} ${client.razao_social}`).includes(wanted),
  );
  const described = conditions.map(({ words }) => words).join(', ') || `com "${query.trim()}" no nome`;
  return Response.json({ client_ids: found.map(({ id }) => id), explanation: `Clientes ${described}` });
};

export default filterClients;
