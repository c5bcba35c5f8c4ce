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

/** Made once for each product: thousands are looked through with every letter typed. */
const searchTexts = new WeakMap<Searchable, string>();

function searchTextOf(product: Searchable): string {
  let text = searchTexts.get(product);
  if (text === undefined) {
    // Fields are kept apart by a sign that nobody types, so that no search runs over from one into the next.
    text = [product.nome, product.codigo, product.categoria].join('\n').toLowerCase();
    searchTexts.set(product, text);
  }
  return text;
}

/** The products whose name, code or category contains the text. */
export function findProducts<T extends Searchable>(products: readonly T[], search: string): T[] {
  const term = search.trim().toLowerCase();
  return term ? products.filter((product) => searchTextOf(product).includes(term)) : [...products];
}
