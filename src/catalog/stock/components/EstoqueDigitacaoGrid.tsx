/*
 * Lets an admin type counted stock down a list of products and offers a bar to save it. The counts
 * live outside, in a map by product id: each row gets its own entry and reports changes through
 * count, while the bar reads the size of the same map. The bar is a separate component, so it can
 * stand beside views other than the grid. On phones a row folds its texts into one block and the
 * column heads go away.
 */
import { Button } from '@mantine/core';
import { IconDeviceFloppy, IconPackage } from '@tabler/icons-react';
import { type KeyboardEvent, memo } from 'react';
import { DecimalField } from '@/kit/fields/DecimalField';
import { MessageCard } from '@/kit/lists/MessageCard';
import { VirtualList } from '@/kit/lists/VirtualList';
import parts from '@/kit/look/parts.module.css';
import { toneClass } from '@/kit/marks/tones';
import { ActionBar } from '@/kit/page/ActionBar';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { type Product, unitOf } from '../../products/rules/product';
import { COUNT_LIMITS, getEstoqueStatus } from '../rules/stockStatus';
import styles from './EstoqueDigitacaoGrid.module.css';
import type { StockCounts } from './useStockCounts';

type Props = Pick<StockCounts, 'counts' | 'count'> & { produtos: readonly Product[]; isAdmin: boolean };

export function EstoqueDigitacaoGrid({ produtos, isAdmin, counts, count }: Props) {
  // Called before the early return, as hooks must run in the same order on every draw.
  const isPhone = useIsPhone();
  // Repeats the admin check for itself instead of relying on the page to choose another view.
  if (!isAdmin) {
    return <MessageCard icon={IconPackage} title="Somente administradores podem editar o estoque." />;
  }
  // A row receives its own entry of counts and not the map. Typing in one row thus leaves the
  // props of the others equal, and memo can skip them as long as count keeps its identity.
  return (
    <>
      {produtos.length === 0 && <MessageCard icon={IconPackage} title="Nenhum produto encontrado" />}
      {!isPhone && produtos.length > 0 && (
        <div className={`${styles.row} ${styles.head}`}>
          <span>Código</span>
          <span>Produto</span>
          <span>Grupo</span>
          <span>UN</span>
          <span>Estoque Disponível</span>
        </div>
      )}
      <VirtualList
        label="Digitação de estoque"
        items={produtos}
        itemKey={(product) => product.id}
        renderItem={(product) => (
          <CountRow product={product} counted={counts.get(product.id)} onCount={count} />
        )}
        estimatedHeight={62}
        gap={6}
      />
    </>
  );
}

/** Stays in sight in every view while something that was counted is not saved. */
export function StockCountsBar({ counts, save, isSaving }: StockCounts) {
  // The number is that of products in the map, not of those in view: counted rows hidden by a
  // filter are included.
  if (counts.size === 0) return null;
  return (
    <ActionBar summary={`${counts.size} produto(s) modificado(s)`}>
      <Button leftSection={<IconDeviceFloppy size={18} aria-hidden />} loading={isSaving} onClick={save}>
        Salvar Todos
      </Button>
    </ActionBar>
  );
}

/** Counting goes down the list with one hand on the figures. */
function goToNextRow(event: KeyboardEvent<HTMLInputElement>) {
  // Other keys keep their usual effect in the field.
  if (event.key !== 'Enter') return;
  // Relies on the list wrapping each row in an li with one input. On the last row, or where the
  // next one is not in the page, there is nothing to find and the field merely loses focus.
  const next = event.currentTarget.closest('li')?.nextElementSibling?.querySelector('input');
  if (!next) return event.currentTarget.blur();
  // The browser's own scrolling is held back, so that the next line alone decides where the row
  // lands.
  next.focus({ preventScroll: true });
  next.scrollIntoView({ block: 'center' });
}

type RowProps = {
  product: Product;
  /**
   * undefined means not counted; 0 is a real count.
   */
  counted: number | undefined;
  onCount: (id: string, quantity: number) => void;
};

/**
 * An emptied field reports 0 and not null, so the product then counts as changed to no stock.
 */
const CountRow = memo(function CountRow({ product, counted, onCount }: RowProps) {
  const isPhone = useIsPhone();
  // With 12 in stock and no count the field shows 12; after a count of 0 it shows 0, because ??
  // passes over null and undefined only.
  const quantity = counted ?? product.estoque_disponivel ?? 0;
  // The status is worked out from the typed figure, so the colour changes before anything is
  // saved.
  const { tone } = getEstoqueStatus({ ...product, estoque_disponivel: quantity });
  return (
    <div className={`${styles.row} ${toneClass(tone)}`} data-modified={counted !== undefined || undefined}>
      {isPhone ? (
        <span>
          <span className={styles.name}>{product.nome}</span>
          <br />
          <span className={parts.quiet}>
            {product.codigo} · {product.grupo_nome ?? '-'} · {unitOf(product)}
          </span>
        </span>
      ) : (
        <>
          <span className={parts.quiet}>{product.codigo}</span>
          <span className={styles.name}>{product.nome}</span>
          <span className={parts.quiet}>{product.grupo_nome ?? '-'}</span>
          <span className={parts.quiet}>{unitOf(product)}</span>
        </>
      )}
      <DecimalField
        label={isPhone ? 'Disponível' : undefined}
        aria-label={`Estoque disponível de ${product.nome}`}
        {...COUNT_LIMITS}
        value={quantity}
        enterKeyHint="next"
        onKeyDown={goToNextRow}
        onChange={(value) => onCount(product.id, value ?? 0)}
      />
    </div>
  );
});
