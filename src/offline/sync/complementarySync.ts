import { dataOrThrow, storedUserId, supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { addDays, todayKey } from '@/shared/dates';
import type { LoginId } from '@/shared/ids';
import { isSyncStale, saveCachedRows } from '../store/cachedRows';
import { readAs } from './readAs';

const READ_LIMIT_MS = 12_000;
const FRESH_MINUTES = 15;
const ORDER_DAYS = 60;
const MOST_ORDERS = 500;
const VISIT_DAYS = 7;

type CachedRow = { id: string; data_programada?: string | null };
type Read = () => PromiseLike<{ data: CachedRow[] | null; error: { message: string } | null }>;

/** Useful offline and not needed to take an order: recent orders and one's own visits of the coming days. */
const reads: Record<'pedidos' | 'roteiros', Read> = {
  pedidos() {
    const since = new Date();
    since.setDate(since.getDate() - ORDER_DAYS);
    return supabase
      .from('pedidos')
      .select(
        'id, numero, cliente_id, cliente_codigo, vendedor_id, status, valor_total, data_pedido, created_at',
      )
      .gte('created_at', since.toISOString())
      .order('created_at', { ascending: false })
      .limit(MOST_ORDERS);
  },
  roteiros() {
    const today = todayKey();
    return supabase
      .from('roteiros_visita')
      .select(
        '*, cliente:clientes(razao_social, nome_fantasia, codigo, endereco, numero, bairro, cidade, uf, telefone, latitude, longitude)',
      )
      .eq('vendedor_id', storedUserId() as LoginId)
      .gte('data_programada', today)
      .lte('data_programada', addDays(today, VISIT_DAYS))
      .order('data_programada')
      .order('id');
  },
};

/** Past visits stay: one of them may be moved to today without a network. */
const isReadAnew: Record<keyof typeof reads, (older: CachedRow) => boolean> = {
  pedidos: () => true,
  roteiros: ({ data_programada }) => (data_programada ?? '') >= todayKey(),
};

async function refreshCache(name: keyof typeof reads, force: boolean): Promise<void> {
  if (!force && !(await isSyncStale(name, FRESH_MINUTES))) return;
  const answer = await readAs(storedUserId(), () => withNetworkTimeout(reads[name](), READ_LIMIT_MS));
  const rows = dataOrThrow(answer);
  await saveCachedRows(name, rows, isReadAnew[name]);
}

/** Never fails: each read stands for itself, and the older copy stays. */
export async function refreshComplementaryCaches(force: boolean): Promise<void> {
  const outcomes = await Promise.allSettled([
    refreshCache('pedidos', force),
    refreshCache('roteiros', force),
  ]);
  for (const outcome of outcomes) {
    if (outcome.status === 'fulfilled') continue;
    console.warn('[OfflineSync] Etapa complementar falhou (não bloqueante):', outcome.reason);
  }
}
