/*
 * Lays the products out in lines of as many columns as the window allows, or one below the other
 * in the list view, and leaves the drawing of lines to a virtual list. The cart is read once here,
 * and each card gets just its own amount and the shared addItem. Cards are keyed by column, not by
 * product, so they are reused as the products change.
 */
import { useMediaQuery } from '@mantine/hooks';
import { memo, useMemo } from 'react';
import { VirtualList } from '@/kit/lists/VirtualList';
import { chunksOf } from '@/shared/chunks';
import { useB2BCart } from '../data/B2BCartProvider';
import type { PortalProduct } from '../rules/product';
import { B2BProduct } from './B2BProduct';
import styles from './B2BProduct.module.css';

/**
 * The media query is read during the first render rather than in an effect, so a wide window
 * doesn't start with two columns and then jump.
 */
const useIsFrom = (width: string) =>
  useMediaQuery(`(min-width: ${width})`, false, { getInitialValueInEffect: false }) ?? false;

/**
 * Each width that is reached adds a column to the two of the narrowest window: at 70em the first
 * two match, which gives 4, and from 85em on there are 5.
 */
function useColumns() {
  const steps = [useIsFrom('48em'), useIsFrom('64em'), useIsFrom('85em')];
  return 2 + steps.filter(Boolean).length;
}

type Props = { products: readonly PortalProduct[]; view: 'cards' | 'lista' };

/** Drawn again with every letter of the search: only what is in sight, and each card takes the next product. */
export const ProductCards = memo(function ProductCards({ products, view }: Props) {
  const { items, addItem } = useB2BCart();
  const wanted = useColumns();
  // The number of columns is also the key of the list. As the cards have at least 2, a change of
  // view always builds the list anew.
  const columns = view === 'lista' ? 1 : wanted;
  const lines = useMemo(() => chunksOf(products, columns), [products, columns]);
  const inCart = useMemo(() => new Map(items.map((line) => [line.produtoId, line.quantidade])), [items]);
  return (
    <VirtualList
      key={columns}
      label="Produtos"
      items={lines}
      estimatedHeight={view === 'lista' ? 84 : 330}
      gap={view === 'lista' ? 8 : 12}
      renderItem={(line) => (
        <div className={styles.line} style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
          {line.map((product, column) => (
            <B2BProduct
              key={column}
              product={product}
              inCart={inCart.get(product.id) ?? 0}
              onAdd={addItem}
              isRow={view === 'lista'}
            />
          ))}
        </div>
      )}
    />
  );
});
