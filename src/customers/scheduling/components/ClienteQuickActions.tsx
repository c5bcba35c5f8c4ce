/*
 * Shows an order button and a visit button for a customer and leaves the action to the caller
 * through two callbacks. The icons are hidden from screen readers, so text and title have to name
 * each action.
 */
import { Button } from '@mantine/core';
import { IconMapPin, IconShoppingCart } from '@tabler/icons-react';
import styles from './scheduling.module.css';

type Props = { onPedido: () => void; onVisita: () => void };

/** What to do about a customer right away. */
export const ClienteQuickActions = ({ onPedido, onVisita }: Props) => (
  <div className={styles.quick}>
    <Button variant="default" size="sm" title="Novo pedido para este cliente" onClick={onPedido}>
      <IconShoppingCart size={18} aria-hidden />
      <span className={styles.label}>Pedido</span>
    </Button>
    <Button variant="default" size="sm" title="Agendar visita" onClick={onVisita}>
      <IconMapPin size={18} aria-hidden />
      <span className={styles.label}>Visita</span>
    </Button>
  </div>
);
