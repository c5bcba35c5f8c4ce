/*
 * Products are indexed once with their searchable text and price, and each search then walks that
 * index in its own order. A search gathers at most 500 matches, moves those bought before to the
 * front and returns the first 150.
 */
import { hasAllWords, searchableText, searchWords } from '@/shared/text';
import { toNumber } from '@/shared/toNumber';

type Searched = { id: string; codigo: string; nome: string; preco_base: number | string | null };

type PriceOf = (productId: string, basePrice: number) => number;

/** The products with text and price made ready: once for the list and its table, not at every key. */
export type ProductIndex<Product extends Searched> = readonly {
  product: Product;
  text: string;
  price: number;
}[];

export const indexProducts = <Product extends Searched>(
  products: readonly Product[],
  priceOf: PriceOf,
): ProductIndex<Product> =>
  products.map((product) => ({
    product,
    text: searchableText([product.nome, product.codigo]),
    price: priceOf(product.id, toNumber(product.preco_base)),
  }));

const MOST_CONSIDERED = 500;
const MOST_SHOWN = 150;

type Options = {
  search: string;
  onlyPriced: boolean;
  /** Codes of what the customer bought before: those products lead the list. */
  bought: ReadonlyMap<string, number>;
};

export type FoundProduct<Product> = { product: Product; price: number };

export function searchProducts<Product extends Searched>(
  index: ProductIndex<Product>,
  { search, onlyPriced, bought }: Options,
): { shown: FoundProduct<Product>[]; hiddenCount: number } {
  const words = searchWords(search);
  const found: FoundProduct<Product>[] = [];
  let hiddenCount = 0;
  for (const { product, text, price } of index) {
    if (!hasAllWords(text, words)) continue;
    const isWanted = found.length < MOST_CONSIDERED;
    // Without the price filter nothing has to be counted, so the walk can stop at the limit. With
    // it the walk goes on to the end, because hiddenCount covers the whole index.
    if (!onlyPriced && !isWanted) break;
    // The negated comparison also hides a price that is NaN, which `price <= 0` would let through.
    if (onlyPriced && !(price > 0)) hiddenCount += 1;
    else if (isWanted) found.push({ product, price });
  }
  const isBought = ({ product }: FoundProduct<Product>) => bought.has(product.codigo);
  // Both filters keep the index order within their group.
  const ordered =
    bought.size > 0 ? [...found.filter(isBought), ...found.filter((each) => !isBought(each))] : found;
  return { shown: ordered.slice(0, MOST_SHOWN), hiddenCount };
}
