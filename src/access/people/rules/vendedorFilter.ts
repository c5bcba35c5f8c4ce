/*
 * Narrows a list of salespeople by status and search text; both must match.
 */
import { matchesSearch } from '@/shared/text';

type Listed = { nome: string; codigo: string; email: string | null; ativo: boolean | null };

export type StatusFilter = 'all' | 'ativo' | 'inativo';

export const statusFilterOptions: readonly { value: StatusFilter; label: string }[] = [
  { value: 'all', label: 'Todos' },
  { value: 'ativo', label: 'Ativos' },
  { value: 'inativo', label: 'Inativos' },
];

export function filterVendedores<Person extends Listed>(
  people: readonly Person[],
  search: string,
  status: StatusFilter,
): Person[] {
  // Only `ativo === true` counts as active: under 'inativo' a null mark compares false with false,
  // so it is listed there and not under 'ativo'.
  return people.filter(
    ({ nome, codigo, email, ativo }) =>
      (status === 'all' || (ativo === true) === (status === 'ativo')) &&
      matchesSearch([nome, codigo, email], search),
  );
}
