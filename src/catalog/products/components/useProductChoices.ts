import { useMemo } from 'react';
import type { PickerOption } from '@/kit/pickerOptions';
import { useProdutos } from '../data/products';
import type { Product } from '../rules/product';

const NONE: Product[] = [];

/** The active products as the options of a picker. */
export function useProductOptions(enabled = true): readonly PickerOption[] {
  const { data = NONE } = useProdutos('', enabled);
  return useMemo(
    () => data.map(({ id, nome, codigo }) => ({ value: id, label: nome, description: codigo })),
    [data],
  );
}

/** The active products whose name or code contains the text, as the items of a list to tick. */
export function useProductItems(search: string, enabled = true) {
  const { data = NONE } = useProdutos('', enabled);
  return useMemo(() => {
    const term = search.toLowerCase();
    return data
      .filter(({ nome, codigo }) => `${nome}\n${codigo}`.toLowerCase().includes(term))
      .map(({ id, nome, codigo }) => ({ id, label: `${codigo} - ${nome}` }));
  }, [data, search]);
}
