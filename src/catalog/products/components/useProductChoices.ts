import { useMemo } from 'react';
import { textFinder } from '@/shared/text';
import { useProdutos } from '../data/products';
import type { Product } from '../rules/product';

const NONE: Product[] = [];

const toOption = ({ id, nome, codigo }: Product) => ({ value: id, label: nome, description: codigo });

/** The active products for a picker. */
export const useProductOptions = (enabled = true) => ({
  query: useProdutos(enabled),
  toOption,
  emptyText: 'Nenhum produto encontrado.',
});

/** The active products whose name or code fits the text, for a list to tick. */
export function useProductItems(search: string, emptyText: string, enabled = true) {
  const products = useProdutos(enabled);
  const { data = NONE } = products;
  const find = useMemo(() => textFinder(data, ({ nome, codigo }) => [nome, codigo]), [data]);
  const items = useMemo(
    () => find(search).map(({ id, nome, codigo }) => ({ id, label: `${codigo} - ${nome}` })),
    [find, search],
  );
  return { items, query: products, emptyText };
}
