import {
  IconBolt,
  IconBuildingStore,
  IconHome,
  IconPackages,
  IconReceipt,
  IconRoute,
  type TablerIcon,
} from '@tabler/icons-react';
import type { ComponentType } from 'react';
import { Link, useLocation } from 'react-router';
import { useModulos } from '@/access/data/useModulos';
import { usePendingActionsCount, usePendingOutboxCount } from '../data/counts';
import { bottomNavLinks, isBottomNavHidden, isCurrentLink } from '../rules/menu';
import styles from './BottomNav.module.css';
import { CountBadge } from './CountBadge';

const icons: Record<string, TablerIcon> = {
  '/': IconHome,
  '/clientes': IconBuildingStore,
  '/acoes': IconBolt,
  '/pedidos': IconReceipt,
  '/roteiro': IconRoute,
  '/estoque': IconPackages,
};

export function PendingActionsBadge() {
  const { data: count = 0 } = usePendingActionsCount();
  return <CountBadge count={count} />;
}

export function OutboxBadge() {
  const count = usePendingOutboxCount();
  return <CountBadge count={count} isWaiting title={`${count} pedido(s) aguardando envio`} />;
}

const badges: Record<string, ComponentType> = { '/acoes': PendingActionsBadge, '/pedidos': OutboxBadge };

/** The main destinations, under the thumb. */
export function BottomNav() {
  const { pathname } = useLocation();
  const { estoquePermitido } = useModulos();
  if (isBottomNavHidden(pathname)) return null;
  return (
    <nav className={styles.bar} data-app-bottom-nav aria-label="Principal">
      <div className={styles.strip}>
        {bottomNavLinks(estoquePermitido).map(({ label, path }) => {
          const Icon = icons[path] ?? IconHome;
          const Badge = badges[path];
          return (
            <Link
              key={path}
              to={path}
              className={styles.entry}
              aria-current={isCurrentLink(path, pathname) ? 'page' : undefined}
            >
              <span className={styles.icon}>
                <Icon size={23} stroke={1.7} aria-hidden />
                {Badge && <Badge />}
              </span>
              {label}
            </Link>
          );
        })}
      </div>
    </nav>
  );
}
