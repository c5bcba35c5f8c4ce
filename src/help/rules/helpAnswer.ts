import { normalizeText } from '@/shared/text';
import type { ChatMessage } from './chat';
import { helpTexts } from './helpSections';

/** They stand in every question and tell nothing about it. */
const EMPTY_WORDS = new Set(
  `a o as os um uma uns umas de do da dos das em no na nos nas num numa por pelo pela para pra com sem sob sobre
  e ou mas se que qual quais quem quando quanto quantos onde como porque por-que e-que ao aos à
  eu voce ele ela nos eles elas me meu minha meus minhas seu sua seus suas este esta esse essa isso isto aquilo
  ser sou é sao era foi esta estao estou ter tem tenho ha existe existem fazer faco faz feito posso pode podem
  consigo quero queria preciso gostaria devo deve da dar fica ficam vejo ver encontro acho achar funciona funcionam
  serve usar uso usa explique explica explicar diga dizer fala falar ajuda ajude favor saber significa significam
  so ja mais muito tambem aqui la sistema app aplicativo tela oi ola`
    .split(/\s+/)
    .flatMap((word) => normalizeText(word).split('-')),
);

/** What people say, and what the texts say. */
const OTHER_WORDS: Readonly<Record<string, string>> = {
  gps: 'localizacao',
  geolocalizacao: 'localizacao',
  atrasado: 'vencido',
  atrasados: 'vencidos',
  devedor: 'inadimplente',
  funcionario: 'vendedor',
  forecast: 'previsao',
  acabando: 'acabar',
  mudar: 'definir',
  mudo: 'definir',
  trocar: 'definir',
  alterar: 'definir',
  alguem: 'pessoa',
};

/** Long enough to tell "confiança" from "configurar", short enough to join "aprovo" and "aprovação". */
const STEM_LENGTH = 6;

const stemOf = (word: string) =>
  word
    .replace(/s$/, '')
    .slice(0, STEM_LENGTH)
    .replace(/(?<=..)[aeiou]+[rm]?$/, '');

const stemsOf = (text: string) =>
  new Set(
    (normalizeText(text).match(/[a-z0-9]+/g) ?? [])
      .filter((word) => word.length > 1 && !EMPTY_WORDS.has(word))
      .map((word) => stemOf(OTHER_WORDS[word] ?? word)),
  );

const entries = helpTexts.flatMap(({ title, content }) =>
  content.map(({ question, answer }) => ({
    question,
    answer,
    asked: stemsOf(question),
    title: stemsOf(title),
    all: stemsOf(`${title} ${question} ${answer}`),
  })),
);
type Entry = (typeof entries)[number];

/** A word that stands in few answers says more about what is meant; one that stands in none counts most. */
const weightOf = (stem: string) =>
  Math.log(1 + entries.length / (1 + entries.filter(({ all }) => all.has(stem)).length));

const nearnessTo = (entry: Entry, stem: string) =>
  entry.asked.has(stem) ? 1 : entry.title.has(stem) ? 0.8 : entry.all.has(stem) ? 0.6 : 0;

/** Anything can be created: what, must stand in the question that is answered. */
const CREATE = stemOf('criar');
const isOfSameThing = ({ asked }: Entry, stems: readonly string[]) =>
  !stems.includes(CREATE) || stems.some((stem) => stem !== CREATE && asked.has(stem));

/** Below it the texts speak of something else. */
const LEAST_SCORE = 0.55;
const MOST_RELATED = 2;

function entriesAbout(text: string) {
  const stems = [...stemsOf(text)];
  const whole = stems.reduce((sum, stem) => sum + weightOf(stem), 0);
  const scoreOf = (entry: Entry) =>
    stems.reduce((sum, stem) => sum + weightOf(stem) * nearnessTo(entry, stem), 0) / whole;
  return (
    entries
      .filter((entry) => isOfSameThing(entry, stems))
      .map((entry) => ({ entry, score: scoreOf(entry) }))
      .filter(({ score }) => score >= LEAST_SCORE)
      // Of two that say it all, the one that is asked in fewer other words.
      .sort((a, b) => b.score - a.score || a.entry.asked.size - b.entry.asked.size)
      .map(({ entry }) => entry)
  );
}

const UNKNOWN = `Não encontrei isso nos textos de ajuda. Tente com outras palavras, ou pergunte sobre um destes assuntos:
${helpTexts.map(({ title }) => `• ${title}`).join('\n')}`;

/** Answers the last question of a talk from the help texts alone, or says that they don't know. */
export function helpAnswer(messages: readonly ChatMessage[]): string {
  const questions = messages.filter(({ role }) => role === 'user').map(({ content }) => content);
  const asked = questions.at(-1) ?? '';
  if (/^\W*(muito )?(obrigad[oa]|valeu)\b/i.test(asked))
    return 'De nada! Se surgir outra dúvida, é só perguntar.';
  // "E onde fica?" goes on about what was asked before.
  const meant = questions.findLast((text) => stemsOf(text).size > 0);
  if (!meant) return 'Olá! Pergunte sobre um módulo do sistema, como o Pedido Inteligente ou o FLEX.';
  const [best, ...others] = entriesAbout(meant);
  if (!best) return UNKNOWN;
  const related = others.slice(0, MOST_RELATED).map(({ question }) => `• ${question}`);
  // A question in other words may have been meant otherwise: whoever reads sees what is answered.
  const isAsked = normalizeText(best.question) === normalizeText(meant.trim());
  const answer = `${isAsked ? '' : `${best.question}\n`}${best.answer.replaceAll('**', '')}`;
  return related.length > 0 ? `${answer}\n\nVeja também na Central de Ajuda:\n${related.join('\n')}` : answer;
}
