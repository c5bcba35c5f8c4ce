/*
 * Turns customer addresses into coordinates through the `geocode` function and stores them in
 * `clientes`, for one customer or for a batch. A batch reads the active customers that have a city
 * but lack a coordinate, then waits, looks up and saves them one by one. A failed lookup or save
 * comes back as undefined or false, so one bad address is counted and the loop goes on. The hook
 * holds its newest run in a ref whose flag stops the loop, and chains its runs on a promise so
 * that they follow each other.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { updateRow } from '@/backend/rowWrites';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import { notice } from '@/shared/notices';
import { countOf } from '@/shared/text';
import { addressLineOf, getGeocodingDelay } from '../rules/providers';

export type Coordinates = { lat: number; lon: number };

/** Never throws: no position is an answer that every caller has to live with. */
export async function geocodeAddress(address: string): Promise<Coordinates | undefined> {
  try {
    const { data, error } = await supabase.functions.invoke<{
      success: boolean;
      data?: Coordinates;
      error?: string;
    }>('geocode', { body: { address } });
    // A failed call arrives as `error`; a call that went through but found no position arrives as
    // a body without `success` or `data`.
    if (error) console.error('Geocode function error:', error);
    else if (data?.success && data.data) return data.data;
    else console.warn('Geocoding failed:', data?.error);
  } catch (error) {
    console.error('Geocoding error:', error);
  }
  return undefined;
}

export type BatchGeocodeProgress = {
  total: number;
  processed: number;
  success: number;
  failed: number;
  current: string;
};

type Run = { isCancelled: boolean };

/**
 * One missing coordinate is enough to be picked. Ordering by `id` keeps the pages from repeating
 * or skipping rows, and the batch saves nothing until all of them are read.
 */
const fetchWithoutPosition = () =>
  fetchAllPages((from, to) =>
    supabase
      .from('clientes')
      .select('id, razao_social, endereco, numero, bairro, cidade, uf, cep')
      .eq('status', 'ativo')
      .or('latitude.is.null,longitude.is.null')
      .not('cidade', 'is', null)
      .order('id')
      .range(from, to),
  );

/**
 * False covers both no position and a failed save, so a batch counts them alike.
 */
export async function placeCliente(id: string, address: string): Promise<boolean> {
  const found = await geocodeAddress(address);
  if (!found) return false;
  try {
    await updateRow('clientes', id, { latitude: found.lat, longitude: found.lon });
    return true;
  } catch (error) {
    console.error('Update error:', error);
    return false;
  }
}

/** What a run over many customers came to; one without any hit is no success. */
export function tellPlaced(placed: number, asked: number, isCancelled = false) {
  const text = `${placed} de ${countOf(asked, 'cliente localizado', 'clientes localizados')}`;
  // Tested first, so that a run stopped before its first hit isn't reported as an unavailable
  // service.
  if (isCancelled) notice.info(`Busca interrompida: ${text}`);
  else if (placed === 0) notice.warning('Nenhum endereço foi encontrado, ou o serviço está indisponível');
  else notice.success(`Busca concluída: ${text}`);
}

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms));

/** Looks up every active customer without a position, one after another at the pace that the service allows. */
export function useBatchGeocode() {
  const { data: config } = useEmpresaConfig();
  const [isRunning, setIsRunning] = useState(false);
  const [progress, setProgress] = useState<BatchGeocodeProgress | null>(null);
  const run = useRef<Run | null>(null);
  const lastRun = useRef<Promise<void>>(Promise.resolve());

  async function work(me: Run) {
    // `cancel` sets the progress to null, and a run still finishing its customer must not bring it
    // back.
    const tell = (change: (before: BatchGeocodeProgress) => BatchGeocodeProgress) =>
      setProgress((before) => before && change(before));
    // Counted apart from the state, which this closure can't read back and `cancel` may have
    // cleared.
    let success = 0;
    beginLongOperation();
    try {
      const rows = await fetchWithoutPosition();
      if (rows.length === 0) {
        notice.info('Nenhum cliente com cidade está sem coordenadas');
        return;
      }
      setProgress({ total: rows.length, processed: 0, success: 0, failed: 0, current: '' });
      for (const row of rows) {
        if (me.isCancelled) break;
        tell((before) => ({ ...before, current: row.razao_social }));
        const address = addressLineOf(row);
        // Rows without a usable address send no request, so they skip the wait and count as
        // failed. At 1100 ms, ten requests take at least 11 seconds.
        if (address) await pause(getGeocodingDelay(config?.geocoding_provider));
        const isPlaced = address !== null && (await placeCliente(row.id, address));
        if (isPlaced) success += 1;
        tell((before) => ({
          ...before,
          processed: before.processed + 1,
          success: before.success + (isPlaced ? 1 : 0),
          failed: before.failed + (isPlaced ? 0 : 1),
        }));
      }
      tellPlaced(success, rows.length, me.isCancelled);
    } catch (error) {
      console.error('Batch geocode error:', error);
      notice.error('Erro ao executar geocodificação em lote');
    } finally {
      endLongOperation();
      // An older run that ends late must not switch off the flag of the newer one waiting behind
      // it.
      if (run.current === me) setIsRunning(false);
    }
  }

  function runBatchGeocode() {
    const me: Run = { isCancelled: false };
    run.current = me;
    setIsRunning(true);
    // A cancelled run ends at its next customer; two at once would exceed the service's pace.
    lastRun.current = lastRun.current.then(() => work(me));
  }

  const cancel = useCallback(() => {
    // The loop holds this same object as `me`, so it sees the change without a render.
    if (run.current) run.current.isCancelled = true;
    setIsRunning(false);
    setProgress(null);
  }, []);

  // Leaving the page leaves nobody to stop it.
  useEffect(
    () => () => {
      if (run.current) run.current.isCancelled = true;
    },
    [],
  );

  return { isRunning, progress, runBatchGeocode, cancel };
}
