import type { Seen } from './changedColumns';
import { formatDate, formatDateTime } from './dates';
import { isEmpty } from './mergeChanges';
import { formatNumber } from './numbers';
import { countOf } from './text';

/** Words of columns that read otherwise on the screen. */
const WORDS: Record<string, string> = {
  // The CRM's columns are English.
  name: 'nome',
  title: 'título',
  description: 'descrição',
  notes: 'observações',
  phone: 'telefone',
  value: 'valor',
  body: 'texto',
  content: 'texto',
  subject: 'assunto',
  active: 'ativo',
  expected: 'previsto',
  close: 'fechamento',
  date: 'data',
  due: 'vencimento',
  priority: 'prioridade',
  category: 'categoria',
  color: 'cor',
  probability: 'probabilidade',
  stage: 'etapa',
  contact: 'contato',
  account: 'conta',
  // These lack their accents, or say something about the column alone.
  titulo: 'título',
  observacoes: 'observações',
  codigo: 'código',
  preco: 'preço',
  inicio: 'início',
  minimo: 'mínimo',
  minima: 'mínima',
  maximo: 'máximo',
  maxima: 'máxima',
  endereco: 'endereço',
  numero: 'número',
  horario: 'horário',
  url: 'endereço',
  key: 'chave',
  status: 'situação',
  pct: '(%)',
  percentual: '(%)',
  percent: '(%)',
  id: '',
  is: '',
  html: '',
};

const withAccents = (word: string) => word.replace(/cao$/, 'ção').replace(/ao$/, 'ão');

/** "valor_minimo" → "Valor mínimo": for columns whose form doesn't say what it calls them. */
function columnName(column: string) {
  const words = column
    .split('_')
    .map((word) => WORDS[word] ?? withAccents(word))
    .filter(Boolean)
    .join(' ');
  return words.charAt(0).toUpperCase() + words.slice(1);
}

const UUID = /^[0-9a-f]{8}-[0-9a-f-]{27}$/i;
const LONGEST = 160;

type Options = readonly { value: string; label: string }[] | undefined;

/** `chosen` stands for a record whose name is not at hand. */
function shownValue(value: unknown, chosen: string, options: Options): string {
  const option = options?.find((one) => one.value === String(value));
  if (option) return option.label;
  if (isEmpty(value)) return 'vazio';
  if (typeof value === 'boolean') return value ? 'Sim' : 'Não';
  if (typeof value === 'number') return formatNumber(value, 4);
  if (Array.isArray(value) && value.every((item) => typeof item !== 'object')) return value.join(', ');
  if (Array.isArray(value)) return countOf(value.length, 'item', 'itens');
  const text = typeof value === 'string' ? value : JSON.stringify(value);
  if (UUID.test(text)) return chosen;
  if (/^\d{4}-\d\d-\d\d$/.test(text)) return formatDate(text);
  if (/^\d{4}-\d\d-\d\dT/.test(text)) return formatDateTime(text);
  return text.length > LONGEST ? `${text.slice(0, LONGEST)}…` : text;
}

/** How the question about a column that two people changed names it and its two values. */
export function describeChange(column: string, mine: unknown, theirs: unknown, fields: Seen['fields']) {
  const field = fields?.find(({ name }) => name === column);
  return {
    label: field?.label ?? columnName(column),
    mine: shownValue(mine, 'a que você escolheu', field?.options),
    theirs: shownValue(theirs, 'outra', field?.options),
  };
}
