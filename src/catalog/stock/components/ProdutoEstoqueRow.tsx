/*
 * Draws one product as a single line, the denser counterpart of the card. On a phone the group and
 * the minimum are left out and the buttons shrink to one menu; the name, the quantity and the
 * low-stock sign stay at every width.
 */
import { IconAlertTriangle } from '@tabler/icons-react';
import { memo } from 'react';
import parts from '@/kit/look/parts.module.css';
import { toneClass } from '@/kit/marks/tones';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { formatNumber } from '@/shared/numbers';
import { unitOf } from '../../products/rules/product';
import { getEstoqueStatus, isRunningLow } from '../rules/stockStatus';
import { type ProductActions, ProductButtons, ProductMenu, ProductOpener } from './ProductButtons';
import styles from './StockProduct.module.css';

/**
 * Spreading the actions as separate props lets memo compare them one by one; a single changed
 * handler is enough to redraw the line.
 */
export const ProdutoEstoqueRow = memo(function ProdutoEstoqueRow(product: ProductActions) {
  const { produto } = product;
  const isPhone = useIsPhone();
  // The tone colours the whole line through its class, and the label is the title of the dot. For
  // the kind 'normal' the quantity gets the neutral tone instead, so it does not take the line's
  // colour.
  const status = getEstoqueStatus(produto);
  return (
    <div className={`${styles.row} ${toneClass(status.tone)}`}>
      <span className={styles.dot} title={status.label} />
      <div className={styles.names}>
        <span className={styles.name}>
          <ProductOpener {...product} />
        </span>
        <span className={parts.quiet}>#{produto.codigo}</span>
      </div>
      {isRunningLow(produto) && (
        <IconAlertTriangle
          size={17}
          color="var(--warning)"
          role="img"
          aria-label="Abaixo do estoque mínimo"
          style={{ flex: 'none' }}
        />
      )}
      {!isPhone && <span className={`${parts.quiet} ${styles.group}`}>{produto.grupo_nome ?? '—'}</span>}
      <span className={`${styles.quantity} ${status.kind === 'normal' ? toneClass('neutral') : ''}`}>
        {formatNumber(produto.estoque_disponivel ?? 0, 3)} {unitOf(produto)}
      </span>
      {!isPhone && (
        <span className={`${parts.quiet} ${styles.minimum}`}>
          min: {formatNumber(produto.estoque_minimo ?? 0, 3)}
        </span>
      )}
      {isPhone ? <ProductMenu {...product} /> : <ProductButtons {...product} />}
    </div>
  );
});
