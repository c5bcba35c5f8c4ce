import { useMemo } from 'react';
import { textFinder } from '@/shared/text';
import { useAllProdutos, useProdutos } from '../data/products';
import { byName, type Product } from '../rules/product';

const toOption = ({ id, nome, codigo }: Product) => ({ value: id, label: nome, description: codigo });

/** The active products for a picker. */
export const useProductOptions = (enabled = true) => ({
  query: useProdutos(enabled),
  toOption,
  emptyText: 'Nenhum produto encontrado.',
});

/** The products whose name or code fits the text, for a list to tick: the active ones, and those ticked before. */
export function useProductItems(
  search: string,
  emptyText: string,
  selected: readonly string[],
  enabled = true,
) {
  const products = useAllProdutos(enabled);
  const { data } = products;
  const find = useMemo(
    () => textFinder([...(data ?? [])].sort(byName), ({ nome, codigo }) => [nome, codigo]),
    [data],
  );
  const found = useMemo(
    () =>
      find(search).map(({ id, nome, codigo, ativo }) => ({
        id,
        ativo,
        label: `${codigo} - ${nome}${ativo ? '' : ' (inativo)'}`,
      })),
    [find, search],
  );
  const ticked = new Set(selected);
  const items = found.filter(({ id, ativo }) => ativo || ticked.has(id));
  return { items, query: products, emptyText };
}
