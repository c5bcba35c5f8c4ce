/*
 * Shows a foldable box with the coordinates at which an order was taken, a map link and, where
 * there is a route link, the way to the customer. The links are derived from the order by a rule,
 * while the distance is computed here. Whether that distance is known decides how the route is
 * presented.
 */
import { IconChevronDown, IconChevronUp, IconMapPin } from '@tabler/icons-react';
import { useState } from 'react';
import { distanceKm } from '@/shared/geo';
import type { PedidoListRow } from '../../list/rules/orderRow';
import { formatDistance, mapLinks } from '../rules/orderFacts';
import styles from './detail.module.css';

/** Where the order was taken, and how far that is from the customer. */
export function OrderPlace({ order }: { order: PedidoListRow }) {
  const [isOpen, setIsOpen] = useState(false);
  const links = mapLinks(order);
  const { latitude, longitude, cliente_latitude, cliente_longitude } = order;
  // Compared with null and not by truthiness, because 0 is a valid coordinate. The check also
  // narrows both types, which the formatting to six decimals below relies on.
  if (!links || latitude === null || longitude === null) return null;
  const Chevron = isOpen ? IconChevronUp : IconChevronDown;
  // Null without a customer position. The box then shows the customer's address next to the route
  // link, so that the distance can be looked up on the map. Without a route link neither distance
  // nor address appears.
  const distance =
    cliente_latitude && cliente_longitude
      ? distanceKm({ latitude, longitude }, { latitude: cliente_latitude, longitude: cliente_longitude })
      : null;
  return (
    <div className={styles.box}>
      <button
        type="button"
        className={styles.toggle}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <IconMapPin size={18} aria-hidden />
        Localização do pedido
        <Chevron size={18} aria-hidden />
      </button>
      {isOpen && (
        <>
          <span className={styles.quiet}>
            {latitude.toFixed(6)}, {longitude.toFixed(6)}
          </span>
          <MapLink to={links.position}>Ver no mapa</MapLink>
          {distance !== null && links.route && (
            <>
              <span>Distância até o cliente: {formatDistance(distance)}</span>
              <MapLink to={links.route}>Ver rota no mapa</MapLink>
            </>
          )}
          {distance === null && links.route && (
            <>
              <MapLink to={links.route}>Ver distância até o cliente</MapLink>
              <span className={styles.address}>{order.cliente_endereco}</span>
            </>
          )}
        </>
      )}
    </div>
  );
}

/**
 * Opens a new tab so that the order stays on the screen; `rel` gives that tab no handle on this
 * page and sends no referrer.
 */
const MapLink = ({ to, children }: { to: string; children: string }) => (
  <a href={to} target="_blank" rel="noopener noreferrer" className={styles.link}>
    {children}
  </a>
);
