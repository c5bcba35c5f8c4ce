/*
 * Lays the products out as lines or as cards, both through VirtualList. Lines go in one by one,
 * while cards are first grouped so that one item of the list is a full row of the grid. Both
 * spread the same actions into each product.
 */
import { useMediaQuery } from '@mantine/hooks';
import { memo, useMemo } from 'react';
import { VirtualList } from '@/kit/lists/VirtualList';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { chunksOf } from '@/shared/chunks';
import type { Product } from '../../products/rules/product';
import type { ProductActions } from './ProductButtons';
import { ProdutoEstoqueCard } from './ProdutoEstoqueCard';
import { ProdutoEstoqueRow } from './ProdutoEstoqueRow';
import styles from './StockProduct.module.css';

type Props = { products: readonly Product[]; actions: Omit<ProductActions, 'produto'> };

export const StockRows = memo(({ products, actions }: Props) => (
  <VirtualList
    label="Produtos"
    items={products}
    renderItem={(product) => <ProdutoEstoqueRow produto={product} {...actions} />}
    estimatedHeight={57}
  />
));

export const StockCards = memo(function StockCards({ products, actions }: Props) {
  // Reads the media query during the first render instead of after it, so a wide screen doesn't
  // start with two columns and then regroup.
  const isWide = useMediaQuery('(min-width: 75em)', false, { getInitialValueInEffect: false });
  const isPhone = useIsPhone();
  // The phone check goes first and wins over the width.
  const columns = isPhone ? 1 : isWide ? 3 : 2;
  // Seven products in three columns make rows of 3, 3 and 1. The grouping is kept until the
  // products or the column count change.
  const lines = useMemo(() => chunksOf(products, columns), [products, columns]);
  return (
    <VirtualList
      label="Produtos"
      items={lines}
      renderItem={(line) => (
        <div className={styles.cards} style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
          {line.map((product, column) => (
            // Not the product's id: a card takes the next product much quicker than a new one is made.
            <ProdutoEstoqueCard key={column} produto={product} {...actions} />
          ))}
        </div>
      )}
      estimatedHeight={190}
      gap={12}
    />
  );
});
