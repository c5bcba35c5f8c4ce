import { Button } from '@mantine/core';
import { type ComponentType, useEffect, useState } from 'react';
import { PageSpinner } from '../page/PageSpinner';
import styles from './MapView.module.css';
import type { MapProps } from './mapThings';

/** Loaded on first use, and kept on the device by the worker: most days begin without a map. */
const loadMap = () => import('./LeafletMap');

/** A map that can be moved and zoomed, with thousands of markers. Without its tiles it shows them on plain ground. */
export function MapView(props: MapProps) {
  const [Loaded, setLoaded] = useState<ComponentType<MapProps> | null>(null);
  const [hasFailed, setHasFailed] = useState(false);
  useEffect(() => {
    if (hasFailed) return;
    let isGone = false;
    loadMap().then(
      ({ LeafletMap }) => !isGone && setLoaded(() => LeafletMap),
      (error) => {
        console.error('O mapa não carregou:', error);
        if (!isGone) setHasFailed(true);
      },
    );
    return () => {
      isGone = true;
    };
  }, [hasFailed]);
  return (
    <section className={styles.frame} style={{ height: props.height ?? 350 }} aria-label={props.label}>
      {Loaded && <Loaded {...props} />}
      {!Loaded && !hasFailed && <PageSpinner label="Carregando o mapa" />}
      {hasFailed && (
        <p className={styles.failure} role="alert">
          Erro ao carregar o mapa
          <Button variant="default" size="sm" onClick={() => setHasFailed(false)}>
            Tentar novamente
          </Button>
        </p>
      )}
    </section>
  );
}
