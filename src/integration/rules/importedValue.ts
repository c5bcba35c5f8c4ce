import { withoutAccents } from '@/shared/text';

const wordOf = (text: string) => withoutAccents(text).trim().toLowerCase();

const wordList = (text: string) => new Set(text.split(' '));
const yes = wordList('true 1 sim s yes y ativo ativa ativado a');
const no = wordList('false 0 nao n no inativo inativa desativado i');

/** "Sim", "S" and "Ativo" are true, "Não", "N" and "Inativo" false; undefined for what tells neither. */
export function truthOf(text: string): boolean | undefined {
  const word = wordOf(text);
  return yes.has(word) ? true : no.has(word) ? false : undefined;
}

const DAY_FIRST = /^(\d{1,2})[/.\-\s](\d{1,2})[/.\-\s](\d{4}|\d{2})(?!\d)(?:[\s,T-]+(?:às\s+)?)?(.*)$/;

/**
 * A day, with or without a time, as the database reads it right: it would take 05/03 for the third of May. A day that
 * doesn't exist is turned round as well, and so refused instead of being read the other way.
 */
export function importedDate(text: string): string {
  const [, day, month, year, time] = DAY_FIRST.exec(text) ?? [];
  if (!day || !month || !year) return text;
  const century = year.length === 4 ? '' : Number(year) < 70 ? '20' : '19';
  return `${century}${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')} ${time}`.trim();
}

const stateCodes = new Map(
  `AC acre, AL alagoas, AP amapa, AM amazonas, BA bahia, CE ceara, DF distrito federal, ES espirito santo, GO goias,
  MA maranhao, MT mato grosso, MS mato grosso do sul, MG minas gerais, PA para, PB paraiba, PR parana, PE pernambuco,
  PI piaui, RJ rio de janeiro, RN rio grande do norte, RS rio grande do sul, RO rondonia, RR roraima,
  SC santa catarina, SP sao paulo, SE sergipe, TO tocantins`
    .split(/,\s+/)
    .map((entry) => [entry.slice(3), entry.slice(0, 2)]),
);

const billStates = new Map(
  Object.entries({
    aberto: 'aberto|em aberto|a vencer|pendente|a',
    pago: 'pago|paga|quitado|liquidado|baixado|p|l',
    vencido: 'vencido|atrasado|v',
    cancelado: 'cancelado|estornado|c',
  }).flatMap(([state, words]) => words.split('|').map((word) => [word, state] as const)),
);

const smallWord = (text: string) => wordOf(text).replace(/\s+/g, '_');
const capitals = (text: string) => smallWord(text).toUpperCase();
const answer = (whenTrue: string, whenFalse: string) => (text: string) => {
  const truth = truthOf(text);
  return truth === undefined ? text : truth ? whenTrue : whenFalse;
};

const readers: { readonly [column: string]: (text: string) => string } = {
  'clientes.status': (text) => {
    const isActive = truthOf(text);
    return isActive === undefined ? wordOf(text) : isActive ? 'ativo' : 'inativo';
  },
  'boletos.status': (text) => billStates.get(wordOf(text)) ?? wordOf(text),
  'clientes.calcula_st': answer('S', 'N'),
  'clientes.frequencia_atendimento': smallWord,
  'clientes_prospeccao.status': smallWord,
  'condicao_pag_tabela.situacao': answer('1', '0'),
  'pedidos.status': (text) => (/^cancel(ad[oa]|l?ed)$/.test(wordOf(text)) ? 'cancelled' : text),
  'produtos.curva_abc': capitals,
  'produtos.papel_estrategico': capitals,
  'vendedores.cargo': smallWord,
  'vendedores.tipo': smallWord,
};

/**
 * Words by which the app finds and judges a record, as it writes them itself. Every import reads them here: files,
 * databases, REST sources, webhooks and backups. Anything else comes back as it was.
 */
export function importedValue<Value>(table: string, column: string, value: Value): Value | string {
  if (typeof value !== 'string' || value.trim() === '') return value;
  if (['uf', 'sg_uf', 'estado'].includes(column)) {
    const text = value.trim();
    return text.length === 2 ? text.toUpperCase() : (stateCodes.get(wordOf(text)) ?? text);
  }
  return readers[`${table}.${column}`]?.(value) ?? value;
}
