import { hasAllWords, searchableText, searchWords } from '@/shared/text';
import { byRazaoSocial, type Cliente } from './customer';

export const clientesPageSize = 50;

export type ClientesPageResult = { data: Cliente[]; nextPage: number | undefined; totalCount: number };

export type ListRequest = {
  search: string;
  letter: string;
  /** Null asks for no portfolio in particular. */
  customerIds: readonly string[] | null;
  includeInactive: boolean;
  typeIds: readonly string[];
};

/** A row with the text that searches look through, made once for thousands of keystrokes. */
export type SearchableCliente = { cliente: Cliente; text: string };

/** The fields that the backend searches, too. */
export const searchedFieldsOf = (cliente: Cliente) => [
  cliente.codigo,
  cliente.razao_social,
  cliente.nome_fantasia,
  cliente.cnpj_cpf,
  cliente.cidade,
  cliente.bairro,
  cliente.telefone,
];

export const searchableClientes = (rows: readonly Cliente[]): SearchableCliente[] =>
  [...rows]
    .sort(byRazaoSocial)
    .map((cliente) => ({ cliente, text: searchableText(searchedFieldsOf(cliente)) }));

/** One portfolio is asked about with every letter typed. */
const idSets = new WeakMap<readonly string[], ReadonlySet<string>>();

function idSetOf(ids: readonly string[]): ReadonlySet<string> {
  const set = idSets.get(ids) ?? new Set(ids);
  idSets.set(ids, set);
  return set;
}

/** What the backend would answer, found among rows that are at hand. */
export function findClientes(rows: readonly SearchableCliente[], request: ListRequest): Cliente[] {
  const { includeInactive, customerIds, typeIds } = request;
  const words = searchWords(request.search);
  const letter = request.letter.toUpperCase();
  const ids = customerIds && idSetOf(customerIds);
  const found: Cliente[] = [];
  for (const { cliente, text } of rows) {
    // The search first: it leaves the fewest to be looked at any further.
    if (!hasAllWords(text, words)) continue;
    if (!includeInactive && cliente.status && cliente.status !== 'ativo') continue;
    if (letter && cliente.razao_social?.[0]?.toUpperCase() !== letter) continue;
    if (typeIds.length > 0 && !typeIds.includes(cliente.tipo_cliente_id ?? '')) continue;
    if (ids && !ids.has(cliente.id)) continue;
    found.push(cliente);
  }
  return found;
}

export function pageOf(found: readonly Cliente[], page: number): ClientesPageResult {
  const from = page * clientesPageSize;
  const isLast = found.length <= from + clientesPageSize;
  return {
    data: found.slice(from, from + clientesPageSize),
    nextPage: isLast ? undefined : page + 1,
    totalCount: found.length,
  };
}

export const initialLettersOf = (rows: readonly Cliente[]): Set<string> =>
  new Set(
    rows
      .filter(({ status }) => status === 'ativo')
      .map(({ razao_social }) => razao_social?.[0]?.toUpperCase() ?? '')
      .filter((letter) => /^[A-Z]$/.test(letter)),
  );
