/*
 * Ties the trade screens to the visits and photos that wait on this device: counts them, sends the
 * photos, and finds the picture for a block whether it is still here or already stored. The count
 * is read anew every 15 seconds, and arrivals refresh what is read from visitas and
 * trade_visita_itens, the count included.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { supabase } from '@/backend/client';
import { refreshTables, useQuery } from '@/backend/queries';
import {
  countPendingTradePhotos,
  flushTradePhotos,
  listPendingTradePhotos,
} from '@/offline/outbox/tradePhotos';
import { countUnsentTradeVisits, tradeArrivals } from '@/offline/outbox/tradeVisits';
import { isPhotoOf, type PhotoPlace, photoPathFrom } from '@/offline/rules/tradePhoto';

/** What of the promoter's work still waits on this device. */
export const useTradeOfflineQueue = () =>
  useQuery({
    queryKey: ['trade-offline-queue'],
    reads: ['visitas'],
    queryFn: async () => {
      const [visitasPendentes, fotosPendentes] = await Promise.all([
        countUnsentTradeVisits(),
        countPendingTradePhotos(),
      ]);
      // The total adds visits and photos as equals: 2 visits and 3 photos give 5.
      return { visitasPendentes, fotosPendentes, total: visitasPendentes + fotosPendentes };
    },
    staleTime: 0,
    refetchInterval: 15_000,
    meta: { keptOnDevice: false },
  });

/** Sends waiting photos as a trade screen opens, and keeps its figures true while they arrive. */
export function useTradePhotoSync() {
  const queryClient = useQueryClient();
  useEffect(() => {
    // Registered before the sending starts, so that a photo arriving at once is not missed. The
    // effect returns stop as its cleanup.
    const stop = tradeArrivals.add(() => void refreshTables(queryClient, 'visitas', 'trade_visita_itens'));
    void flushTradePhotos();
    return stop;
  }, [queryClient]);
}

const HOUR_S = 60 * 60;

/** The picture itself while it waits here, else a fresh address: stored ones stop opening after a year. */
async function findPhoto(visitId: string, place: PhotoPlace, stored: string): Promise<Blob | string> {
  // Shaped like a block record that holds this one photo, which isPhotoOf compares with the
  // waiting ones.
  const shown = { grupo_id: place.grupoId, sequencia: place.sequencia, [place.field]: stored };
  const waiting = (await listPendingTradePhotos(visitId)).find((photo) => isPhotoOf(photo, shown));
  if (waiting) return waiting.blob;
  const path = photoPathFrom(stored);
  if (!path) throw new Error('A foto ainda não chegou');
  const { data, error } = await supabase.storage.from('trade-fotos').createSignedUrl(path, HOUR_S);
  if (error) throw error;
  return data.signedUrl;
}

/**
 * An address works for an hour but counts as old after half of it, 1,800,000 ms, so one reused
 * from the cache before that has about 30 minutes or more left. The stored text is part of the
 * key, so a photo taken again is looked up anew.
 */
export const useTradePhoto = (visitId: string, place: PhotoPlace, stored: string | null | undefined) =>
  useQuery({
    queryKey: ['trade-foto', visitId, place, stored],
    reads: [],
    queryFn: () => findPhoto(visitId, place, stored!),
    enabled: Boolean(stored),
    staleTime: (HOUR_S * 1000) / 2,
    gcTime: (HOUR_S * 1000) / 2,
    meta: { keptOnDevice: false },
  });
