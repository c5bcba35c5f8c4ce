/*
 * Joins the links given by the menu rules with icons and badges, both looked up by path, and hands
 * them to the bottom bar. The address decides which link is current and whether there is a bar at
 * all. The badges read their own counts, so a new count need not redraw the bar.
 */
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
import { useLocation } from 'react-router';
import { useModulos } from '@/access/data/useModulos';
import { usePendingActionsCount, usePendingOutboxCount } from '../data/counts';
import { bottomNavLinks, isBottomNavHidden, isCurrentLink } from '../rules/menu';
import { BottomBar } from './BottomBar';
import { CountBadge } from './CountBadge';

/**
 * A path without an entry here falls back to the house icon.
 */
const icons: Record<string, TablerIcon> = {
  '/': IconHome,
  '/clientes': IconBuildingStore,
  '/acoes': IconBolt,
  '/pedidos': IconReceipt,
  '/roteiro': IconRoute,
  '/estoque': IconPackages,
};

/**
 * Counts as zero until the query has data, and so shows nothing.
 */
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
  // Stands after the hooks, which React needs in the same order at each drawing.
  if (isBottomNavHidden(pathname)) return null;
  return (
    <BottomBar
      label="Principal"
      entries={bottomNavLinks(estoquePermitido).map(({ label, path }) => ({
        label,
        path,
        icon: icons[path] ?? IconHome,
        badge: badges[path],
        isCurrent: isCurrentLink(path, pathname),
      }))}
    />
  );
}
