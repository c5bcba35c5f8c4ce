import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import {
  countUnsyncedStockChecks,
  listUnsyncedStockChecks,
  markStockCheckSynced,
  saveStockCheck,
} from '@/offline/outbox/stockChecks';
import { fetchWithOfflineCache } from '@/offline/queries/fetchWithOfflineCache';
import type { StockCheckRecord } from '@/offline/rules/storedRecords';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';

type StockReading = Pick<StockCheckRecord, 'cliente_id' | 'produto_id' | 'quantidade_estoque'>;

/** A new reading is sent at once, while a pass over all that wait may have found it, too. */
const underWay = new Set<string>();

/** Answers whether the backend has the reading now. */
async function sendStockCheck(check: StockCheckRecord): Promise<boolean> {
  if (underWay.has(check.id)) return false;
  underWay.add(check.id);
  try {
    const { tenant_id, cliente_id, produto_id, quantidade_estoque } = check;
    const { error } = await supabase
      .from('stock_checks')
      .insert({ tenant_id, cliente_id, produto_id, quantidade_estoque });
    if (error) throw error;
    await markStockCheckSynced(check.id);
    return true;
  } finally {
    underWay.delete(check.id);
  }
}

/** Records what stands on a customer's shelf, and sends the readings that still wait on the device. */
export function useStockChecks() {
  const { tenantId } = useTenant();
  const { isOnline } = useOnlineStatus();
  const queryClient = useQueryClient();
  const [pendingSyncCount, setPendingSyncCount] = useState(0);
  const [isSyncing, setIsSyncing] = useState(false);
  const isUnderWay = useRef(false);

  const countAgain = useCallback(
    () =>
      countUnsyncedStockChecks().then(setPendingSyncCount, (error) =>
        console.warn('Error counting stock checks:', error),
      ),
    [],
  );

  const registerStockCheck = async (reading: StockReading): Promise<StockCheckRecord> => {
    if (!tenantId) throw new Error('Tenant não encontrado');
    const check: StockCheckRecord = {
      id: newId(),
      ...reading,
      data_registro: new Date().toISOString(),
      synced: false,
      tenant_id: tenantId,
    };
    await saveStockCheck(check);
    if (isOnline) {
      // It is safe on the device, and a later pass sends it.
      await sendStockCheck(check).catch((error) => console.info('Will sync later when online', error));
    } else {
      notice.info('Estoque registrado offline. Será sincronizado quando houver conexão.');
    }
    await countAgain();
    return check;
  };

  const syncStockChecks = useCallback(async () => {
    const result = { synced: 0, failed: 0 };
    if (!isOnline || isUnderWay.current) return result;
    isUnderWay.current = true;
    setIsSyncing(true);
    try {
      for (const check of await listUnsyncedStockChecks()) {
        try {
          if (await sendStockCheck(check)) result.synced += 1;
        } catch (error) {
          console.error('Error syncing stock check:', error);
          result.failed += 1;
        }
      }
      await countAgain();
      if (result.synced > 0) {
        notice.success(`${result.synced} registro(s) de estoque sincronizado(s)`);
        void queryClient.invalidateQueries({ queryKey: ['smart-order-suggestions'] });
      }
    } catch (error) {
      console.warn('Error listing stock checks:', error);
    } finally {
      isUnderWay.current = false;
      setIsSyncing(false);
    }
    return result;
  }, [isOnline, countAgain, queryClient]);

  useEffect(() => void countAgain(), [countAgain]);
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
    onSuccess: (_, { cliente_id }) =>
      queryClient.invalidateQueries({ queryKey: ['smart-order-suggestions', cliente_id] }),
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
    queryFn: async () => {
      const rows = await fetchWithOfflineCache<ShelfStock[]>(
        ['last-stock-checks-rows', clienteId],
        async () =>
          dataOrThrow(
            await supabase
              .from('stock_checks')
              .select('produto_id, quantidade_estoque, data_registro')
              .eq('cliente_id', clienteId!)
              .order('data_registro', { ascending: false })
              .order('id'),
          ),
        { fallbackValue: [] },
      );
      const last = new Map<string, ShelfStock>();
      for (const row of rows) if (!last.has(row.produto_id)) last.set(row.produto_id, row);
      return last;
    },
    enabled: !!clienteId,
    staleTime: 5 * 60_000,
  });
