import { compareTexts, textFinder } from '@/shared/text';
import type { OwnRow } from '../../rules/ownRow';

export type Product = OwnRow<'produtos'> & {
  /** Only online: the device keeps the product's own columns. */
  grupo_nome?: string | null;
  linha_nome?: string | null;
};

/** What lists and pickers need of a product. */
export type ProductLabel = Pick<Product, 'id' | 'codigo' | 'nome'>;

export const unitOf = (product: { unidade?: string | null }) => product.unidade || 'UN';

/** "Água" stands among the A's; a database may put every accented letter last. */
export const byName = <T extends { nome: string | null }>(a: T, b: T) =>
  compareTexts(a.nome ?? '', b.nome ?? '');

type Searchable = Pick<Product, 'nome' | 'codigo' | 'categoria'>;

/** Finds products by name, code and category. */
export const productFinder = <T extends Searchable>(products: readonly T[]) =>
  textFinder(products, ({ nome, codigo, categoria }) => [nome, codigo, categoria]);
