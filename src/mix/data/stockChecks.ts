/*
 * Keeps shelf readings on the device, sends them when there is a connection, and reads back the
 * last one of each product. A new reading is saved first and then `flushStockChecks` tries to send
 * it; what stays behind is counted in `pendingSyncCount`, and an effect starts `syncStockChecks`
 * when that count is above zero while online. A pass that sent something, like a registration
 * through the mutation, refreshes `stock_checks`, the table that the query for the last readings
 * names in `reads`.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { refreshTables, useQuery } from '@/backend/queries';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { countUnsyncedStockChecks, flushStockChecks, saveStockCheck } from '@/offline/outbox/stockChecks';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { fetchAndKeep, readCopy } from '@/offline/queries/savedCopies';
import type { StockCheckRecord } from '@/offline/rules/storedRecords';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';

type StockReading = Pick<StockCheckRecord, 'cliente_id' | 'produto_id' | 'quantidade_estoque'>;

/** Somebody stands at the shelf and wants to type the next reading. */
const PATIENCE_MS = 3_000;

/** Records what stands on a customer's shelf, and sends the readings that still wait on the device. */
export function useStockChecks() {
  const { tenantId } = useTenant();
  const { isOnline } = useOnlineStatus();
  const queryClient = useQueryClient();
  const [pendingSyncCount, setPendingSyncCount] = useState(0);
  const [isSyncing, setIsSyncing] = useState(false);
  // A ref, because it changes at once: two calls within the same render would both still read
  // `isSyncing` as false.
  const isUnderWay = useRef(false);

  // A failed count leaves the previous number standing and never rejects, so callers can await it
  // without a catch.
  const countAgain = useCallback(
    () =>
      countUnsyncedStockChecks().then(setPendingSyncCount, (error) =>
        console.warn('Error counting stock checks:', error),
      ),
    [],
  );

  /** Answers whether the reading has arrived; else the device keeps it. */
  const registerStockCheck = async (reading: StockReading): Promise<boolean> => {
    // Thrown before anything is stored, since each record carries its tenant. Through the mutation
    // it ends in the error notice.
    if (!tenantId) throw new Error('Tenant não encontrado');
    // Id and time are fixed here, so a reading sent hours later still carries the moment at which
    // it was taken.
    const check: StockCheckRecord = {
      id: newId(),
      ...reading,
      data_registro: new Date().toISOString(),
      synced: false,
      tenant_id: tenantId,
    };
    // Must come before the flush, which is given no reading and so depends on what has been
    // stored.
    await saveStockCheck(check);
    let hasArrived = false;
    if (isOnline) {
      // It is safe on the device, and a later pass sends it.
      hasArrived = await withNetworkTimeout(flushStockChecks(), PATIENCE_MS).then(
        ({ sent, failed }) => sent > 0 && failed === 0,
        (error) => {
          // A failed or overlong sending is no error for the caller: the reading is stored, so the
          // answer is just false.
          console.info('Will sync later when online', error);
          return false;
        },
      );
    } else {
      notice.info('Estoque registrado offline. Será sincronizado quando houver conexão.');
    }
    await countAgain();
    return hasArrived;
  };

  const syncStockChecks = useCallback(async () => {
    // Offline, or with a pass already running, the answer is zero for both numbers and nothing is
    // sent.
    if (!isOnline || isUnderWay.current) return { synced: 0, failed: 0 };
    isUnderWay.current = true;
    setIsSyncing(true);
    try {
      const { sent, failed } = await flushStockChecks();
      await countAgain();
      if (sent > 0) {
        notice.success(`${sent} registro(s) de estoque sincronizado(s)`);
        void refreshTables(queryClient, 'stock_checks');
      }
      return { synced: sent, failed };
    } catch (error) {
      // Swallowed on purpose of the effect below, which starts the pass without awaiting it and
      // could not handle a rejection.
      console.warn('Error listing stock checks:', error);
      return { synced: 0, failed: 0 };
    } finally {
      isUnderWay.current = false;
      setIsSyncing(false);
    }
  }, [isOnline, countAgain, queryClient]);

  useEffect(() => void countAgain(), [countAgain]);
  // Runs when the connection returns or the count changes. A pass that fails and leaves the same
  // count changes no dependency, so it does not start itself again in a loop.
  useEffect(() => {
    if (isOnline && pendingSyncCount > 0) void syncStockChecks();
  }, [isOnline, pendingSyncCount, syncStockChecks]);

  return { registerStockCheck, syncStockChecks, pendingSyncCount, isSyncing, isOnline };
}

export function useRegisterStockCheck() {
  const { registerStockCheck, ...checks } = useStockChecks();
  const queryClient = useQueryClient();
  const register = useMutation({
    mutationFn: registerStockCheck,
    // A reading is recorded on the device first, whatever the browser says of the network.
    networkMode: 'always',
    // Also runs when the reading only reached the device, because `registerStockCheck` then
    // resolves to false instead of throwing.
    onSuccess: () => refreshTables(queryClient, 'stock_checks'),
    onError: (error) => {
      console.error('Error registering stock check:', error);
      notice.error('Erro ao registrar estoque');
    },
  });
  return { ...checks, register };
}

export type ShelfStock = Pick<StockCheckRecord, 'produto_id' | 'quantidade_estoque' | 'data_registro'>;

/** The last reading of each product at one customer. */
export const useLastStockChecks = (clienteId: string | null | undefined) =>
  useQuery({
    queryKey: ['last-stock-checks', clienteId],
    // The rows are, under a key of their own.
    meta: { keptOnDevice: false },
    reads: ['stock_checks'],
    queryFn: async () => {
      // The plain rows are what gets kept; the Map built from them below is made afresh after each
      // reading, online or from the copy.
      const key = ['last-stock-checks-rows', clienteId];
      const rows = await fetchOrReadSaved<ShelfStock[]>(
        () =>
          fetchAndKeep(key, async () =>
            dataOrThrow(
              await supabase
                .from('stock_checks')
                .select('produto_id, quantidade_estoque, data_registro')
                .eq('cliente_id', clienteId!)
                .order('data_registro', { ascending: false })
                .order('id'),
            ),
          ),
        async (tellAge) => (await readCopy<ShelfStock[]>(key, tellAge)) ?? [],
      );
      // Rows come newest first, so the first one seen for a product is its last reading: of 4 on
      // Monday and 9 on Friday, 9 stays. Reversing the order of the query would yield the oldest.
      // Sorting by id as well settles readings of the same moment the same way each time.
      const last = new Map<string, ShelfStock>();
      for (const row of rows) if (!last.has(row.produto_id)) last.set(row.produto_id, row);
      return last;
    },
    enabled: !!clienteId,
    staleTime: 5 * 60_000,
  });
