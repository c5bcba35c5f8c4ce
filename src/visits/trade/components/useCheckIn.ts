/*
 * Records check-in and check-out in the header of the visit draft; nothing is sent from here. Both
 * wait for a position first and stamp the time after it. They differ in how strict they are: a
 * check-in needs a position, and one near enough where the rules ask for it, while a check-out
 * needs an earlier check-in but goes through without a position.
 */
import { useState } from 'react';
import { readPosition } from '@/shared/device';
import { errorMessageOf } from '@/shared/errors';
import { distanceMetres, positionOf } from '@/shared/geo';
import { notice } from '@/shared/notices';
import type { PontoDeVenda } from '../data/pontosDeVenda';
import type { TradeRules } from '../rules/blocks';
import type { VisitDraft } from './useVisitDraft';

/** Where the promoter is now; an earlier position proves nothing. */
const readFreshPosition = () => readPosition({ enableHighAccuracy: true, timeout: 15_000, maximumAge: 0 });

export function useCheckIn(
  { header, changeHeader }: VisitDraft,
  cliente: PontoDeVenda | undefined,
  { validaGps, distanciaMax }: TradeRules,
) {
  const [running, setRunning] = useState<'in' | 'out' | null>(null);

  async function checkIn() {
    setRunning('in');
    try {
      const { latitude, longitude } = await readFreshPosition();
      const shop = cliente && positionOf(cliente);
      // Null when the rules ask for no GPS check or the shop has no known position; the check-in
      // then passes without a comparison. With a distanciaMax of 100, a distance of 100 passes and
      // 101 is refused.
      const distance = validaGps && shop ? distanceMetres({ latitude, longitude }, shop) : null;
      if (distance !== null && distance > distanciaMax) {
        notice.error(`Você está a ${distance}m do PDV (máx ${distanciaMax}m)`);
        return;
      }
      changeHeader({
        checkin_hora: new Date().toISOString(),
        checkin_latitude: latitude,
        checkin_longitude: longitude,
        distancia_checkin_m: distance,
      });
      notice.success('Check-in registrado');
    } catch (error) {
      notice.error(`Falha no GPS: ${errorMessageOf(error)}`);
    } finally {
      setRunning(null);
    }
  }

  async function checkOut() {
    if (!header.checkin_hora) return notice.error('Faça o check-in primeiro');
    setRunning('out');
    // A failed reading becomes null, so the time is still recorded and the check-out coordinates
    // in the header stay as they were.
    const position = await readFreshPosition().catch(() => null);
    changeHeader({
      checkout_hora: new Date().toISOString(),
      ...(position && { checkout_latitude: position.latitude, checkout_longitude: position.longitude }),
    });
    if (position) notice.success('Check-out registrado');
    setRunning(null);
  }

  return { running, checkIn, checkOut };
}
