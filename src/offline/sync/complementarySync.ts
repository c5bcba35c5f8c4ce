import { dataOrThrow, storedUserId, supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { addDays, todayKey } from '@/shared/dates';
import type { LoginId } from '@/shared/ids';
import { isSyncStale, saveCachedRows, stampSyncMeta } from '../store/cachedRows';
import { readAs } from './readAs';

const READ_LIMIT_MS = 12_000;
const FRESH_MINUTES = 15;
const VISIT_DAYS = 7;

type SavedVisit = { id: string; data_programada?: string | null };

/** One's own visits of the coming days, also those that nobody has looked at yet. */
async function refreshVisits(userId: string): Promise<void> {
  const today = todayKey();
  const read = supabase
    .from('roteiros_visita')
    .select(
      '*, cliente:clientes(razao_social, nome_fantasia, codigo, endereco, numero, bairro, cidade, uf, telefone, latitude, longitude)',
    )
    .eq('vendedor_id', userId as LoginId)
    .gte('data_programada', today)
    .lte('data_programada', addDays(today, VISIT_DAYS))
    .order('data_programada')
    .order('id');
  const rows: SavedVisit[] = dataOrThrow(await withNetworkTimeout(read, READ_LIMIT_MS));
  // Past visits stay: one of them may be moved to today without a network.
  await saveCachedRows('roteiros', rows, ({ data_programada }) => (data_programada ?? '') >= todayKey());
}

/** May answer with the number of records that it has kept. */
type Refresh = (userId: LoginId) => Promise<unknown>;

const refreshes = new Map<string, Refresh>([['roteiros', refreshVisits]]);

/** For what a salesperson looks at on the road, though no order needs it: read ahead, and kept by `refresh` itself. */
export const keepAtHand = (name: string, refresh: Refresh) => void refreshes.set(name, refresh);

async function refreshInTime(name: string, refresh: Refresh, force: boolean): Promise<void> {
  if (!force && !(await isSyncStale(name, FRESH_MINUTES))) return;
  const userId = storedUserId();
  const kept = await readAs(userId, () => refresh(userId as LoginId));
  await stampSyncMeta(name, typeof kept === 'number' ? kept : undefined);
}

/** Never fails: each read stands for itself, and the older copy stays. Answers the names of those that failed. */
export async function refreshComplementaryCaches(force: boolean): Promise<string[]> {
  const names = [...refreshes.keys()];
  const outcomes = await Promise.allSettled(
    [...refreshes].map(([name, refresh]) => refreshInTime(name, refresh, force)),
  );
  return outcomes.flatMap((outcome, index) => {
    if (outcome.status === 'fulfilled') return [];
    console.warn('[OfflineSync] Etapa complementar falhou (não bloqueante):', outcome.reason);
    return names[index]!;
  });
}
