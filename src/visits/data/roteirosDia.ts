import { useMemo } from 'react';
import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { isOfflineNow } from '@/offline/connection/monitor';
import { OWN_WORK } from '@/offline/outbox/ownWork';
import { fetchOrReadSaved, type TellAge } from '@/offline/queries/fetchOrReadSaved';
import { savedResults } from '@/offline/queries/queryClient';
import { getLastSync, readCachedRows } from '@/offline/store/cachedRows';
import { type DayKey, todayKey } from '@/shared/dates';
import type { LoginId } from '@/shared/ids';
import type { VisitaRoteiro } from '../rules/visita';
import { type VisitChange, withWaitingChanges } from '../rules/waitingChanges';
import { customerColumns, listOwnVisitChanges, type VisitedCustomer } from './waitingVisits';

async function fetchVisits(day: DayKey, userId: LoginId): Promise<VisitaRoteiro[]> {
  const rows = dataOrThrow(
    await supabase
      .from('roteiros_visita')
      .select(
        'id, vendedor_id, cliente_id, data_programada, hora_programada, ordem_sequencia, data_visita, status, pedido_id, motivo_nao_visita, motivo_sem_venda, observacoes, latitude, longitude, clientes(nome_fantasia, razao_social, endereco, numero, bairro, cidade, uf, telefone, latitude, longitude)',
      )
      .eq('vendedor_id', userId)
      .eq('data_programada', day)
      .order('ordem_sequencia', { nullsFirst: false })
      .order('hora_programada', { nullsFirst: false })
      .order('created_at')
      .order('id'),
  );
  return rows.map(({ clientes, ...visit }) => ({ ...visit, ...customerColumns(clientes) }));
}

const keyOf = (day: DayKey, userId: LoginId | null) => ['roteiros', day, userId];

type SavedVisit = Omit<VisitaRoteiro, keyof ReturnType<typeof customerColumns>> & {
  cliente: VisitedCustomer | null;
};

/** The coming days lie on the device, also those that nobody has looked at yet. */
async function savedVisits(userId: LoginId): Promise<VisitaRoteiro[]> {
  const rows = await readCachedRows<SavedVisit>('roteiros');
  return rows
    .filter(({ vendedor_id }) => vendedor_id === userId)
    .map(({ cliente, ...visit }) => ({ ...visit, ...customerColumns(cliente) }));
}

/** The day as it was last shown or as it was read ahead, whichever is newer. */
async function readSavedVisits(day: DayKey, userId: LoginId, tellAge: TellAge): Promise<VisitaRoteiro[]> {
  const [shown] = savedResults<VisitaRoteiro[]>(keyOf(day, userId), { exact: true });
  const aheadAt = (await getLastSync('roteiros')) ?? 0;
  if (shown && shown.at >= aheadAt) {
    tellAge(shown.at);
    return shown.data;
  }
  const ofDay = (await savedVisits(userId)).filter(({ data_programada }) => data_programada === day);
  if (ofDay.length > 0) {
    tellAge(aheadAt);
    return ofDay;
  }
  if (shown) return shown.data;
  throw new Error('Sem conexão e sem dados em cache');
}

const fetchDay = (day: DayKey, userId: LoginId) =>
  fetchOrReadSaved(
    () => fetchVisits(day, userId),
    (tellAge) => readSavedVisits(day, userId, tellAge),
  );

type OwnChanges = {
  changes: VisitChange[] /** Visits of other days, of which a change may move one here. */;
  others: VisitaRoteiro[];
};

async function readOwnChanges(userId: LoginId): Promise<OwnChanges> {
  const changes = (await listOwnVisitChanges()).filter(
    ({ type, data }) => type !== 'insert' || data.vendedor_id === userId,
  );
  const moves = new Set(changes.flatMap(({ data }) => (data.data_programada ? data.id : [])));
  const others = moves.size > 0 ? (await savedVisits(userId)).filter(({ id }) => moves.has(id)) : [];
  return { changes, others };
}

/** A day as its salesperson has left it: what the server gave at `readAt`, with this device's work laid over it. */
function withOwnChanges(
  visits: readonly VisitaRoteiro[],
  { changes, others }: OwnChanges,
  day: DayKey,
  readAt: number,
): VisitaRoteiro[] {
  const isHere = new Set(visits.map(({ id }) => id));
  const unknown = changes.filter(({ sentAt }) => sentAt === undefined || sentAt > readAt);
  const movedHere = others.filter(({ id }) => !isHere.has(id) && unknown.some(({ data }) => data.id === id));
  return withWaitingChanges([...visits, ...movedHere], unknown, day);
}

/** For what is worked out from a day's visits. */
export async function readRoteirosDia(day: DayKey, userId: LoginId): Promise<VisitaRoteiro[]> {
  const askedAt = Date.now();
  const [visits, own] = await Promise.all([fetchDay(day, userId), readOwnChanges(userId)]);
  return withOwnChanges(visits, own, day, isOfflineNow() ? 0 : askedAt);
}

/** A day's visits of the salesperson, in the order in which they are to be made. */
export function useRoteirosDia(day: DayKey = todayKey(), { refetchInterval = 0 } = {}) {
  const { effectiveUserId } = useEffectiveUser();
  const route = useQuery({
    queryKey: keyOf(day, effectiveUserId),
    reads: ['clientes', 'roteiros_visita'],
    enabled: effectiveUserId !== null,
    staleTime: 5 * 60_000,
    refetchInterval: refetchInterval || false,
    queryFn: () => fetchDay(day, effectiveUserId as LoginId),
  });
  const own = useQuery({
    queryKey: [OWN_WORK, 'visitas', effectiveUserId],
    // Read from the device alone.
    reads: [],
    meta: { keptOnDevice: false },
    networkMode: 'always',
    staleTime: Infinity,
    enabled: effectiveUserId !== null,
    queryFn: () => readOwnChanges(effectiveUserId as LoginId),
  });
  const { data: visits, dataUpdatedAt } = route;
  // A moment later than the visits, a closed one would be seen open.
  const changes = own.data ?? (own.isError ? NO_CHANGES : undefined);
  const data = useMemo(
    () => visits && changes && withOwnChanges(visits, changes, day, dataUpdatedAt),
    [visits, changes, day, dataUpdatedAt],
  );
  return { ...route, data } as typeof route;
}

const NO_CHANGES: OwnChanges = { changes: [], others: [] };
