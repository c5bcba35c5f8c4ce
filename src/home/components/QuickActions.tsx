/*
 * Draws a row of link buttons to the main tasks, straight from a fixed table.
 */
import { Button } from '@mantine/core';
import { IconChartBar, IconSearch, IconShoppingCartPlus, IconTarget } from '@tabler/icons-react';
import { Link } from 'react-router';
import styles from './QuickActions.module.css';

/**
 * The path is also the React key, so two entries must not share one. as const keeps each variant a
 * literal type instead of a plain string.
 */
const quickActionEntries = [
  { label: 'Novo Pedido', path: '/pedidos', icon: IconShoppingCartPlus, variant: 'filled' },
  { label: 'Buscar Cliente', path: '/clientes', icon: IconSearch, variant: 'default' },
  { label: 'Relatórios', path: '/relatorios', icon: IconChartBar, variant: 'default' },
  { label: 'Metas', path: '/metas', icon: IconTarget, variant: 'default' },
] as const;

/**
 * The heading's id names the nav for screen readers, so both must change together and the id must
 * stay unique on the page.
 */
export const QuickActions = () => (
  <nav aria-labelledby="acoes-rapidas">
    <h2 id="acoes-rapidas" className={styles.title}>
      Ações Rápidas
    </h2>
    <div className={styles.actions}>
      {quickActionEntries.map(({ label, path, icon: Icon, variant }) => (
        <Button key={path} component={Link} to={path} variant={variant} className={styles.action}>
          <Icon size={23} stroke={1.7} aria-hidden />
          {label}
        </Button>
      ))}
    </div>
  </nav>
);
