/*
 * Shows an order's status to the shopper, as a toned icon or a labelled pill, both taking their
 * tone from orderStatusLook so that they agree.
 */
import {
  IconBasket,
  IconCircleCheck,
  IconCircleX,
  IconClock,
  IconPackage,
  IconTruckDelivery,
  type TablerIcon,
} from '@tabler/icons-react';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { type OrderStatus, orderStatus, orderStatusLook } from '../../rules/orders';
import styles from './OrderStatus.module.css';

type Props = { status: string | null };

/**
 * Typed as a full Record, so a status added to OrderStatus does not compile until it has an icon.
 */
const icons: Record<OrderStatus, TablerIcon> = {
  pendente: IconClock,
  confirmado: IconCircleCheck,
  preparando: IconBasket,
  saiu_entrega: IconTruckDelivery,
  entregue: IconPackage,
  cancelado: IconCircleX,
};

/**
 * The padding grows with the icon: a size of 20 gets 9 pixels on each side.
 */
export function OrderStatusIcon({ status, size }: Props & { size: number }) {
  const Icon = icons[orderStatus(status)];
  return (
    <span
      className={`${styles.icon} ${toneClass(orderStatusLook(status).tone)}`}
      style={{ padding: size * 0.45 }}
    >
      <Icon size={size} aria-hidden />
    </span>
  );
}

export function OrderStatusPill({ status }: Props) {
  const { shopper, tone } = orderStatusLook(status);
  return <StatusPill tone={tone} label={shopper} />;
}
