import { normalizeText } from '@/shared/text';
import type { OwnRow } from '../../rules/ownRow';

export type Product = OwnRow<'produtos'> & {
  /** Only online: the device keeps the product's own columns. */
  grupo_nome?: string | null;
  linha_nome?: string | null;
};

/** What lists and pickers need of a product. */
export type ProductLabel = Pick<Product, 'id' | 'codigo' | 'nome'>;

export const unitOf = (product: { unidade?: string | null }) => product.unidade || 'UN';

const names = new Intl.Collator('pt-BR');

/** "Água" stands among the A's; a database may put every accented letter last. */
export const byName = <T extends { nome: string | null }>(a: T, b: T) =>
  names.compare(a.nome ?? '', b.nome ?? '');

type Searchable = Pick<Product, 'nome' | 'codigo' | 'categoria'>;

/**
 * Finds the products whose name, code or category contains a text; accents and capitals don't matter. The texts are
 * prepared once for the list: thousands are looked through with every letter typed.
 */
export function productFinder<T extends Searchable>(products: readonly T[]) {
  // Fields are kept apart by a sign that nobody types, so that no search runs over from one into the next.
  const texts = products.map(({ nome, codigo, categoria }) =>
    normalizeText([nome, codigo, categoria].join('\n')),
  );
  return (search: string): readonly T[] => {
    const term = normalizeText(search.trim());
    return term ? products.filter((_, index) => texts[index]!.includes(term)) : products;
  };
}
