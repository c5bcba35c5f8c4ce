/*
 * Plans today's route in one run. Position and customers are read first, `dayStops` joins them
 * with the visits the day already has, and `orderStops` sorts the result; stops without a visit
 * are then inserted and the others renumbered. Both go to the server or both wait in the outbox,
 * as the outcome of the insert decides. The hook supplies user, role and connection, and turns the
 * counts of the outcome into a notice.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { useIsAdminRole } from '@/access/data/roles';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { rememberSentWrites } from '@/offline/outbox/sentWrites';
import { queueWrites, writeOrQueue } from '@/offline/outbox/writeOrQueue';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { requestSync } from '@/offline/sync/scheduler';
import { dayKeyOf } from '@/shared/dates';
import { readPosition } from '@/shared/device';
import { errorMessageOf } from '@/shared/errors';
import { matrizDistanciasHaversine, type Position, positionOf } from '@/shared/geo';
import { asLoginId, idOfText, type LoginId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { fetchOsrmDistanceMatrix } from '@/shared/roads';
import { type DayStop, dayStops } from '../rules/dayStops';
import { ordenarVizinhoMaisProximo, ordenarVizinhoMaisProximoSemPosicao } from '../rules/routeOrder';
import { codigoDoDia } from '../rules/schedule';
import { readRoteirosDia } from './roteirosDia';
import { visitWrites } from './roteiroWrites';

/** Good enough to begin a route with, and there at once. */
export async function getPosicaoRapida(): Promise<Position | null> {
  // No position is an ordinary case: a refusal or a timeout ends in `null`, and the route then
  // starts from a customer.
  try {
    // Waits five seconds at most and takes a position up to a minute old.
    const { latitude, longitude } = await readPosition({
      enableHighAccuracy: false,
      timeout: 5_000,
      maximumAge: 60_000,
    });
    return { latitude, longitude };
  } catch (error) {
    console.warn('Geolocation error:', errorMessageOf(error));
    return null;
  }
}

type Customer = Pick<
  Row<'clientes'>,
  | 'id'
  | 'razao_social'
  | 'status'
  | 'dias_atendimento'
  | 'frequencia_atendimento'
  | 'quinzena_inicio'
  | 'latitude'
  | 'longitude'
>;
/**
 * `as const` keeps the text a literal type, from which the Supabase client works out the type of
 * the rows.
 */
const COLUMNS =
  'id, razao_social, status, dias_atendimento, frequencia_atendimento, quinzena_inicio, latitude, longitude' as const;

async function fetchPortfolio(userId: LoginId): Promise<Customer[]> {
  const vendedor = await supabase.from('vendedores').select('id').eq('user_id', userId).single();
  if (vendedor.error) throw new Error('Vendedor não encontrado', { cause: vendedor.error });
  // The pages are cut by `range`, so they need the fixed order by `id`; without it a row could
  // come twice or not at all.
  const links = await fetchAllPages((from, to) =>
    supabase
      .from('clientes_vendedores')
      .select(`id, cliente:clientes(${COLUMNS})`)
      .eq('vendedor_id', vendedor.data.id)
      .eq('ativo', true)
      .order('id')
      .range(from, to),
  );
  return links.flatMap(({ cliente }) => cliente ?? []);
}

/**
 * Day and status are filtered by the server here; `fetchPortfolio` filters by neither.
 */
const fetchServedOn = (code: string) =>
  fetchAllPages((from, to) =>
    supabase
      .from('clientes')
      .select(COLUMNS)
      .eq('status', 'ativo')
      .contains('dias_atendimento', [code])
      .order('id')
      .range(from, to),
  );

type Link = { cliente_id: string; vendedor_id: string; ativo: boolean | null };

async function readSavedCustomers(isAdmin: boolean): Promise<Customer[]> {
  const customers = await readCatalogTable<Customer>('clientes');
  if (isAdmin) return customers;
  // Links carry the id of the `vendedores` row, not the login id, so it comes from the snapshot.
  const me = getOfflineUserSnapshot()?.vendedor?.id;
  if (!me) throw new Error('Vendedor não encontrado');
  const links = await readCatalogTable<Link>('clientes_vendedores');
  const mine = new Set(
    links
      .filter((link) => link.vendedor_id === me && link.ativo !== false)
      .map(({ cliente_id }) => cliente_id),
  );
  return customers.filter(({ id }) => mine.has(id));
}

/**
 * `isStraight` is true when the order rests on straight-line distances; it stays false when
 * nothing had to be measured.
 */
type Order = { stops: DayStop[]; isStraight: boolean };

/** From one customer to the nearest next one; those without a position come last. */
async function orderStops(stops: readonly DayStop[], from: Position | null): Promise<Order> {
  const placed = stops.filter(({ place }) => place !== null);
  const others = stops.filter(({ place }) => place === null);
  if (placed.length < 2) return { stops: [...placed, ...others], isStraight: false };
  notice.info('Calculando melhor rota...', { id: 'roteiro-automatico' });
  // With a start, row 0 of the matrix is `from` and `placed[i]` is row i + 1: three placed stops
  // make four points. Without one, `placed[i]` is row i. The function chosen as `order` has to
  // match this layout.
  const points = [from, ...placed.map(({ place }) => place)].filter((point) => point !== null);
  const roads = await fetchOsrmDistanceMatrix(points);
  if (!roads) console.warn('OSRM falhou, usando Haversine como fallback');
  const order = from ? ordenarVizinhoMaisProximo : ordenarVizinhoMaisProximoSemPosicao;
  const ordered = order(placed, roads ?? matrizDistanciasHaversine(points));
  return { stops: [...ordered, ...others], isStraight: roads === null };
}

type Run = { userId: LoginId | null; isAdmin: boolean; isOnline: boolean };
type Outcome = { created: number; reordered: number; message: string; description?: string };

/** Fills today with the customers who are due, and puts the whole day into a short order. */
async function autoAgendarRoteiroHoje({ userId, isAdmin, isOnline }: Run): Promise<Outcome> {
  // One moment for the whole run, so that the day key, the day's code and `dayStops` agree even
  // across midnight.
  const now = new Date();
  const today = dayKeyOf(now);
  notice.info('Obtendo sua localização...', { id: 'roteiro-automatico' });
  const position = await getPosicaoRapida();
  if (!userId) throw new Error('Usuário não autenticado');
  const customers = await fetchOrReadSaved<Customer[]>(
    () => (isAdmin ? fetchServedOn(codigoDoDia(now)) : fetchPortfolio(userId)),
    () => readSavedCustomers(isAdmin),
  );
  const places = customers.map((customer) => ({ ...customer, place: positionOf(customer) }));
  const found = dayStops(await readRoteirosDia(today, userId), places, now);
  if (found.length === 0) return { created: 0, reordered: 0, message: 'Nenhum cliente para visitar hoje' };

  const { stops, isStraight } = await orderStops(found, position);
  // Counts from 1: the stop at index 2 gets number 3. It looks in `stops`, the sorted list, so it
  // must come after `orderStops`.
  const numberOf = ({ clienteId }: DayStop) => 1 + stops.findIndex((stop) => stop.clienteId === clienteId);
  const missing = stops.filter(({ visitId }) => visitId === null);
  const visits = await Promise.all(
    missing.map(async (stop) => ({
      // Another device may fill the same day, one of them without a signal: its visits are these.
      id: await idOfText(`${today} ${userId} ${stop.clienteId}`),
      cliente_id: stop.clienteId,
      vendedor_id: userId,
      data_programada: today,
      status: 'programada',
      ordem_sequencia: numberOf(stop),
      observacoes: 'Visita programada automaticamente',
    })),
  );
  const renumberings = stops.flatMap((stop) =>
    stop.visitId ? [{ id: stop.visitId, ordem_sequencia: numberOf(stop) }] : [],
  );
  // Holds as it is if the rows are queued; once they are sent, the server's answer replaces it.
  let created = visits.length;
  // Runs with an empty list too, because its outcome also decides which way the renumberings go.
  const outcome = await writeOrQueue(isOnline, visitWrites('insert', visits), async () => {
    if (visits.length === 0) return;
    // Rows whose id is already there are skipped and not returned: five sent with two known make
    // `created` 3.
    const written = await supabase
      .from('roteiros_visita')
      .upsert(visits as never, { onConflict: 'id', ignoreDuplicates: true })
      .select('id');
    // Those that have been moved to another day stay there.
    created = dataOrThrow(written).length;
  });
  const isSent = outcome === 'sent';
  let reordered = renumberings.length;
  // Follows the inserts: if those wait, the new numbers wait as well, queued behind them.
  if (isSent) reordered = await renumber(renumberings);
  else {
    await queueWrites(visitWrites('update', renumberings));
    requestSync('roteiro enfileirado');
  }
  const left = renumberings.length - reordered;
  // A partial success is told, not thrown: of four numbers with one failed, `left` is 1 and the
  // notice asks for another try. When queued, `left` is 0.
  if (left > 0 && reordered + created === 0) throw new Error('A nova ordem não chegou ao servidor');
  return {
    created,
    reordered,
    message: describe(created, reordered, position !== null),
    description: [
      isStraight && 'As distâncias foram medidas em linha reta.',
      left > 0 && `${left} visita(s) ficaram na ordem anterior: toque em Auto outra vez.`,
      !isSent && 'Será sincronizada quando a conexão for restaurada',
    ]
      .filter(Boolean)
      .join(' '),
  };
}

async function renumber(places: readonly { id: string; ordem_sequencia: number }[]): Promise<number> {
  const done: (typeof places)[number][] = [];
  // One after another, and a failure does not stop the rest; the caller learns of it from the
  // lower count.
  for (const place of places) {
    try {
      await updateRow('roteiros_visita', place.id, { ordem_sequencia: place.ordem_sequencia });
      done.push(place);
    } catch (error) {
      console.error('Erro ao atualizar ordem:', error);
    }
  }
  // Together: each time the day would be drawn anew.
  await rememberSentWrites(visitWrites('update', done));
  return done.length;
}

/**
 * With 2 created and 3 reordered both counts are named, a count of 0 is left out, and two zeros
 * give the plain text without a suffix.
 */
function describe(created: number, reordered: number, hasPosition: boolean): string {
  const from = hasPosition ? 'da sua localização' : 'do primeiro cliente';
  const suffix = ` (rota otimizada a partir ${from})`;
  if (created && reordered) return `${created} visita(s) criada(s) e ${reordered} reordenada(s)${suffix}`;
  if (created) return `${created} visita(s) programada(s)${suffix}`;
  return reordered ? `${reordered} visita(s) reordenada(s)${suffix}` : 'Nenhuma alteração necessária';
}

/** Always today's route of whoever is signed in. */
export function useAutoAgendarRoteiroHoje() {
  const { user } = useAuth();
  // While the role is not known yet, the run takes the salesperson's way, with their own
  // customers.
  const isAdmin = useIsAdminRole().data === true;
  const { isOnline } = useOnlineStatus();
  return useWrite({
    write: () => autoAgendarRoteiroHoje({ userId: user ? asLoginId(user.id) : null, isAdmin, isOnline }),
    success: ({ created, reordered, message, description }) => {
      const tell = created || reordered ? notice.success : notice.info;
      tell(message, { id: 'roteiro-automatico', description });
      // The notice has been shown just above, with its description, so there is no text to hand
      // back.
      return null;
    },
    failure: 'Erro ao programar visitas',
    changes: ['roteiros_visita'],
  });
}
