/*
 * Draws one stock movement: an icon and a label for its type, then when it happened, the product,
 * the quantity and the stock before and after. The type goes through movementLook, which gives
 * label, tone and direction, and the direction picks the icon.
 */
import { IconAdjustments, IconArrowDownLeft, IconArrowUpRight } from '@tabler/icons-react';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { formatDateTime } from '@/shared/dates';
import { formatNumber } from '@/shared/numbers';
import type { StockMovement } from '../data/movements';
import { movementLook } from '../rules/movements';
import styles from './MovimentacoesEstoqueDialog.module.css';

/**
 * The keys are the directions movementLook returns, so a new direction needs an icon here. The
 * dialog for manual movements takes its icons from this map too.
 */
export const movementIcons = { in: IconArrowDownLeft, out: IconArrowUpRight, adjust: IconAdjustments };

/**
 * A missing figure reads as 0.
 */
const amount = (value: number | null) => formatNumber(value ?? 0, 3);

/**
 * The order number and the note appear only where the movement has them. The full note is also set
 * as the title, so it can be read on hover when the layout cuts it short.
 */
export function MovimentacaoItem({ movement }: { movement: StockMovement }) {
  const { label, tone, direction } = movementLook(movement.tipo);
  const Icon = movementIcons[direction];
  return (
    <div className={styles.item}>
      <span className={`${styles.icon} ${toneClass(tone)}`}>
        <Icon size={20} aria-hidden />
      </span>
      <div className={styles.body}>
        <StatusPill size="sm" tone={tone} label={label} />{' '}
        <span className={parts.quiet}>{formatDateTime(movement.created_at)}</span>
        <div>
          {movement.produto?.nome} ({movement.produto?.codigo})
        </div>
        <div className={parts.quiet}>
          Qtd: {amount(movement.quantidade)} · {amount(movement.quantidade_anterior)} →{' '}
          {amount(movement.quantidade_posterior)}
          {movement.pedido && ` · Pedido: ${movement.pedido.numero}`}
        </div>
        {movement.observacao && (
          <div className={`${parts.quiet} ${styles.note}`} title={movement.observacao}>
            {movement.observacao}
          </div>
        )}
      </div>
    </div>
  );
}
