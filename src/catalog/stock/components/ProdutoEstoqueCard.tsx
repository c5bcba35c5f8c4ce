/*
 * Draws one product as a card with its picture, name, badges, low-stock warning and figures. The
 * card takes the whole set of product actions and hands it on to ProductOpener and ProductButtons,
 * which decide what can be done. The status pill and the warning come from two separate rules over
 * the same product.
 */
import { IconAlertTriangle, IconPackage } from '@tabler/icons-react';
import { memo } from 'react';
import parts from '@/kit/look/parts.module.css';
import { Picture } from '@/kit/marks/Picture';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { unitOf } from '../../products/rules/product';
import { getEstoqueStatus, isRunningLow } from '../rules/stockStatus';
import { type ProductActions, ProductButtons, ProductOpener } from './ProductButtons';
import styles from './StockProduct.module.css';

/**
 * memo compares each prop by reference, so the card skips a redraw only while the caller passes
 * the same product object and the same handlers. A handler made anew on each render would redraw
 * every card.
 */
export const ProdutoEstoqueCard = memo(function ProdutoEstoqueCard(product: ProductActions) {
  const { produto } = product;
  // The category gets a badge only when it differs from the group, so a product with the same word
  // in both shows it once.
  const { codigo, categoria, grupo_nome, estoque_disponivel, estoque_minimo } = produto;
  const unit = unitOf(produto);
  const status = getEstoqueStatus(produto);
  return (
    <article className={styles.card}>
      <div className={styles.head}>
        {/* Its own for each address: the last product's picture would stay until the next one has come. */}
        <Picture key={produto.imagem_url} src={produto.imagem_url} alt="" size={44} fallback={IconPackage} />
        <div className={styles.names}>
          <span className={styles.name}>
            <ProductOpener {...product} />
          </span>
          <span className={parts.quiet}>Cód: {codigo}</span>
        </div>
      </div>
      <div className={parts.line}>
        <div className={styles.badges}>
          {grupo_nome && <span className={styles.badge}>{grupo_nome}</span>}
          {categoria && categoria !== grupo_nome && (
            <span className={styles.badge} data-outlined>
              {categoria}
            </span>
          )}
        </div>
        <ProductButtons {...product} />
      </div>
      {isRunningLow(produto) && (
        <span className={styles.warning}>
          <IconAlertTriangle size={16} aria-hidden />
          Abaixo do estoque mínimo
        </span>
      )}
      <div className={styles.figures}>
        <Figure label="Preço" value={formatMoney(produto.preco_base ?? 0)} />
        <Figure label="Disponível" value={`${formatNumber(estoque_disponivel ?? 0, 3)} ${unit}`} />
        <Figure label="Mínimo" value={`${formatNumber(estoque_minimo ?? 0, 3)} ${unit}`} />
        <StatusPill size="sm" tone={status.tone} label={status.label} />
      </div>
    </article>
  );
});

/**
 * Takes finished text, so formatting and units are up to the caller. The card turns a null price
 * or quantity into 0 before it formats it.
 */
const Figure = ({ label, value }: { label: string; value: string }) => (
  <span>
    <span className={parts.quiet}>{label}</span>
    <b>{value}</b>
  </span>
);
