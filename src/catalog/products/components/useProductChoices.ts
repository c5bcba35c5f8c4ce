import { useMemo } from 'react';
import { stateOfOptions } from '@/kit/pickers/pickerOptions';
import { textFinder } from '@/shared/text';
import { useProdutos } from '../data/products';
import type { Product } from '../rules/product';

const NONE: Product[] = [];

/** The active products for a picker. */
export function useProductOptions(enabled = true) {
  const products = useProdutos(enabled);
  const { data = NONE } = products;
  const options = useMemo(
    () => data.map(({ id, nome, codigo }) => ({ value: id, label: nome, description: codigo })),
    [data],
  );
  return { options, ...stateOfOptions(products, 'Nenhum produto encontrado.') };
}

/** The active products whose name or code fits the text, for a list to tick. */
export function useProductItems(search: string, emptyText: string, enabled = true) {
  const products = useProdutos(enabled);
  const { data = NONE } = products;
  const find = useMemo(() => textFinder(data, ({ nome, codigo }) => [nome, codigo]), [data]);
  const items = useMemo(
    () => find(search).map(({ id, nome, codigo }) => ({ id, label: `${codigo} - ${nome}` })),
    [find, search],
  );
  return { items, ...stateOfOptions(products, emptyText) };
}
