import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { savedResult } from '@/offline/queries/queryClient';
import { readCachedRows } from '@/offline/store/cachedRows';
import { type DayKey, todayKey } from '@/shared/dates';
import type { LoginId } from '@/shared/ids';
import type { VisitaRoteiro } from '../rules/visita';
import { withWaitingChanges } from '../rules/waitingChanges';
import { customerColumns, listWaitingVisitChanges, type VisitedCustomer } from './waitingVisits';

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

async function readSavedVisits(day: DayKey, userId: LoginId): Promise<VisitaRoteiro[]> {
  const shown = savedResult<VisitaRoteiro[]>(keyOf(day, userId));
  if (shown) return shown;
  const ofDay = (await savedVisits(userId)).filter(({ data_programada }) => data_programada === day);
  if (ofDay.length > 0) return ofDay;
  throw new Error('Sem conexão e sem dados em cache');
}

const listOwnChanges = async (userId: LoginId) =>
  (await listWaitingVisitChanges()).filter(
    ({ type, data }) => type !== 'insert' || data.vendedor_id === userId,
  );

/** A day's visits in their order, with what the device has still to send. */
export async function readRoteirosDia(day: DayKey, userId: LoginId): Promise<VisitaRoteiro[]> {
  const [visits, changes] = await Promise.all([
    fetchOrReadSaved(
      () => fetchVisits(day, userId),
      () => readSavedVisits(day, userId),
    ),
    listOwnChanges(userId),
  ]);
  const isHere = new Set(visits.map(({ id }) => id));
  const comers = changes.filter(({ data }) => data.data_programada === day && !isHere.has(data.id));
  const others = comers.some(({ type }) => type === 'update') ? await savedVisits(userId) : [];
  const movedHere = others.filter(({ id }) => comers.some(({ data }) => data.id === id));
  return withWaitingChanges([...visits, ...movedHere], changes, day);
}

/** A day's visits of the salesperson, in the order in which they are to be made. */
export function useRoteirosDia(day: DayKey = todayKey()) {
  const { effectiveUserId } = useEffectiveUser();
  return useQuery({
    queryKey: keyOf(day, effectiveUserId),
    reads: ['clientes', 'roteiros_visita'],
    enabled: effectiveUserId !== null,
    staleTime: 5 * 60_000,
    // What the last start of the app left behind may lack what was done in its last moments.
    refetchOnMount: 'always',
    queryFn: async ({ client, queryKey }) => {
      // On a slow line the answer takes seconds, in which a visit just closed would still ask for its order.
      const shown = client.getQueryData<VisitaRoteiro[]>(queryKey);
      const changes = shown ? await listOwnChanges(effectiveUserId as LoginId) : [];
      if (shown && changes.length > 0) client.setQueryData(queryKey, withWaitingChanges(shown, changes, day));
      return readRoteirosDia(day, effectiveUserId as LoginId);
    },
  });
}
