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

/** Fields are kept apart by a sign that nobody types, so that no search runs over from one into the next. */
const searchableText = (cliente: Cliente) =>
  [
    cliente.razao_social,
    cliente.nome_fantasia,
    cliente.cnpj_cpf,
    cliente.cidade,
    cliente.codigo,
    cliente.bairro,
  ]
    .join('\n')
    .toLowerCase();

export const searchableClientes = (rows: readonly Cliente[]): SearchableCliente[] =>
  [...rows].sort(byRazaoSocial).map((cliente) => ({ cliente, text: searchableText(cliente) }));

/** What the backend would answer, found among rows that are at hand. */
export function findClientes(rows: readonly SearchableCliente[], request: ListRequest): Cliente[] {
  const search = request.search.trim().toLowerCase();
  const letter = request.letter.toUpperCase();
  const ids = request.customerIds && new Set(request.customerIds);
  return rows
    .filter(
      ({ cliente, text }) =>
        (request.includeInactive || !cliente.status || cliente.status === 'ativo') &&
        (!ids || ids.has(cliente.id)) &&
        (request.typeIds.length === 0 || request.typeIds.includes(cliente.tipo_cliente_id ?? '')) &&
        (!letter || cliente.razao_social?.[0]?.toUpperCase() === letter) &&
        (!search || text.includes(search)),
    )
    .map(({ cliente }) => cliente);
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
