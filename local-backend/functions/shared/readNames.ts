import { normalizeText } from '../../../src/shared/text';

/** Words and commas, each with a blank on both sides. */
const spaced = (text: string) =>
  ` ${(normalizeText(text).match(/[a-z0-9]+|,/g) ?? []).join(' ')} `.replaceAll(/ feiras?\b/g, '');

const NEGATION =
  'nao|nem|nunca|nenhum|sem|fora|longe|diferentes?|exceto|excecao|salvo|(?:tir|ignor)(?:e|ar|ando)|remov(?:a|er)|excluindo|(?<!compr\\w* |pelo )menos';
const SMALL_WORD = 'd?[aeo]s?|em|n[ao]s?';
/** What may stand between a negation and its name: "não são da cidade de", "exceto os clientes que ficam em". */
const BETWEEN = `${SMALL_WORD}|aqueles|quem?|contar|incluir|sao|ser|sejam?|estao?|ficam?|moram?|atendidos?|clientes?|cidades?|estados?|regiao`;
/** Another name of the same kind. */
const NEXT = `(?: (?:${SMALL_WORD}))* #\\1:\\d+`;
/** It takes in the list that follows, while that is of one kind: "fora de Americana, Limeira e Sumaré". */
const LEFT_OUT = new RegExp(
  `\\b(?:${NEGATION})(?: (?:${BETWEEN}))* #(\\d+):\\d+(?:(?: ,${NEXT})* (?:e|ou)${NEXT}| , #\\1:\\d+)*`,
  'g',
);
/** "Não compram" speaks of purchases, not of a name. */
const OTHER_NEGATION =
  /\b(nao(?! (\w+ ){0,2}compr)|fora|exceto|excecao|salvo|tirando|exclu(a|ir|indo)|outras? cidades?|cidades? diferentes?)\b/;

export const UNCLEAR_NEGATION =
  'Não entendi o que deve ficar de fora. Diga quem procura, ou escreva "fora de" antes da cidade.';

export type Names = { wanted: string[]; leftOut: string[] };

/**
 * For each kind of names, such as cities or days, those that a sentence asks for and those that it leaves out.
 * `isUnclear`: it denies something else, and an answer might be the opposite of what was meant.
 */
export function readNames<Kind extends string>(sentence: string, kinds: Record<Kind, readonly string[]>) {
  const lists = Object.values<readonly string[]>(kinds);
  const marks = new Map<string, string>();
  let text = spaced(sentence);
  // Names give way to marks, long ones first: "Juiz de Fora" denies nothing, "Salto de Pirapora" is not "Salto".
  const names = lists.flatMap((list, kind) => list.map((name) => ({ kind, words: spaced(name).trim() })));
  for (const { kind, words } of names.sort((a, b) => b.words.length - a.words.length)) {
    if (!words || marks.has(words)) continue;
    const mark = `#${kind}:${marks.size}`;
    marks.set(words, mark);
    text = text.replaceAll(new RegExp(`(?<= )${words}s?(?= )`, 'g'), mark);
  }
  const denials = (text.match(LEFT_OUT) ?? []).join(' ');
  const standsIn = (words: string, name: string) =>
    words.split(' ').includes(marks.get(spaced(name).trim()) ?? '#');
  const sorted = (list: readonly string[]): Names => ({
    wanted: list.filter((name) => standsIn(text, name) && !standsIn(denials, name)),
    leftOut: list.filter((name) => standsIn(denials, name)),
  });
  const named = Object.fromEntries(Object.keys(kinds).map((kind) => [kind, sorted(kinds[kind as Kind])]));
  return {
    named: named as Record<Kind, Names>,
    isUnclear: OTHER_NEGATION.test(text.replaceAll(LEFT_OUT, ',')),
  };
}
