/*
 * Asks the device for its position and shows how the request stands. `usePositionFix` holds the
 * state and `ask`; `PositionPanel` takes the hook's whole result as props, so its retry button
 * runs the same `ask` as the component that owns the hook. Nothing is requested until `ask` is
 * called.
 */
import { Button, Loader } from '@mantine/core';
import { IconMapPin, IconMapPinOff } from '@tabler/icons-react';
import { useCallback, useRef, useState } from 'react';
import { hasPositionService, readPosition } from '@/shared/device';
import { errorMessageOf } from '@/shared/errors';
import type { Position } from '@/shared/geo';
import styles from './visits.module.css';

type Fix = { position: Position | null; isAsking: boolean; error: string | null };
const NOTHING: Fix = { position: null, isAsking: false, error: null };

/** One fresh position at a time; `ask` begins anew, and what an earlier request still answers is dropped. */
export function usePositionFix() {
  const [fix, setFix] = useState(NOTHING);
  // A ref, not state: late answers must see the newest number at once, and counting should not
  // cause a render.
  const request = useRef(0);
  // Uses only the ref and the setter, so it keeps its identity and can serve as an effect
  // dependency.
  const ask = useCallback(() => {
    const mine = ++request.current;
    // If request 2 starts while 1 is pending, the answer to 1 finds 1 !== 2 and changes nothing.
    // Spreading over `NOTHING` clears the rest, so a position also ends `isAsking` and removes an
    // old error.
    const tell = (found: Partial<Fix>) => mine === request.current && setFix({ ...NOTHING, ...found });
    if (!hasPositionService()) return tell({ error: 'Geolocalização não suportada pelo navegador' });
    tell({ isAsking: true });
    // `maximumAge: 0` refuses a cached position, and after ten seconds without one the error
    // branch runs.
    readPosition({ enableHighAccuracy: true, timeout: 10_000, maximumAge: 0 }).then(
      ({ latitude, longitude }) => tell({ position: { latitude, longitude } }),
      (error) => {
        console.warn('Geolocation error:', errorMessageOf(error));
        tell({ error: 'Não foi possível obter localização' });
      },
    );
  }, []);
  return { ...fix, ask };
}

export function PositionPanel({ position, isAsking, error, ask }: ReturnType<typeof usePositionFix>) {
  return (
    <div className={styles.position} role="status">
      {isAsking && (
        <>
          <Loader size={18} /> Obtendo localização...
        </>
      )}
      {position && (
        <>
          <IconMapPin size={18} aria-hidden /> Localização capturada
        </>
      )}
      {!isAsking && !position && (
        <>
          <IconMapPinOff size={18} aria-hidden />
          <span>{error ?? 'Sem localização'}</span>
          <Button variant="subtle" size="sm" onClick={ask}>
            Tentar novamente
          </Button>
        </>
      )}
    </div>
  );
}
