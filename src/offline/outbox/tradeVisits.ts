import { dataOrThrow, supabase } from '@/backend/client';
import { changeRows } from '@/backend/rowWrites';
import { fetchInChunks } from '@/shared/chunks';
import { newId } from '@/shared/ids';
import { createListeners } from '@/shared/listeners';
import type {
  PendingTradePhoto,
  TradeVisitDetails,
  TradeVisitItem,
  TradeVisitOutboxEntry,
  TradeVisitRupture,
} from '../rules/storedRecords';
import { isPhotoOf, isPlaceOf, type PhotoPlace, photoKeyOf, photoPlaceFrom } from '../rules/tradePhoto';
import { openOfflineDb } from '../store/database';
import { requestAs } from './requestAs';
import { sendEach } from './sendEach';
import { belongsTo, currentAuthor, findSender, resolveOutboxIdentity, type Sender } from './sender';
import { changeUnsentStores, changeUnsentWork } from './unsentWork';

/** After each visit and each photo that has arrived. */
export const tradeArrivals = createListeners<void>();

export type TradeVisitDraft = {
  /** Of a visit that is edited; a new one gets its own. */
  id?: string;
  tenantId: string;
  promotorId: string | null;
  clienteId: string;
  /** "YYYY-MM-DD" */
  dataVisita: string;
  visita: Partial<TradeVisitDetails>;
  itens: TradeVisitItem[];
  rupturas: TradeVisitRupture[];
  /** The ids of the rows that the form was opened with. */
  lidos?: readonly string[];
};

/** Later than the entry's last write even within the same millisecond: a send tells by it what it has sent. */
const writeTimeAfter = (previous = 0) => Math.max(Date.now(), previous + 1);

/** A block without any is not kept. */
const withPhotos = (blocks: readonly TradeVisitItem[]) =>
  blocks.filter(({ foto1_url, foto2_url }) => foto1_url || foto2_url);

export type NewTradePhoto = { place: PhotoPlace; picture: Blob; path: string; takenAt: number };

/**
 * The visit and its photos in one step: an app closed in between would leave blocks without their pictures. Waiting
 * photos whose place has been emptied since are dropped.
 */
export async function saveTradeVisitLocally(
  draft: TradeVisitDraft,
  photos: readonly NewTradePhoto[] = [],
): Promise<string> {
  const id = draft.id || newId();
  const { userId } = currentAuthor();
  const { visita } = draft;
  await changeUnsentStores(['tradeVisitas', 'tradeFotosPendentes'], async (tx) => {
    const [store, waiting] = [tx.objectStore('tradeVisitas'), tx.objectStore('tradeFotosPendentes')];
    const isReplaced = (photo: PendingTradePhoto) =>
      !draft.itens.some((item) => isPhotoOf(photo, item)) ||
      photos.some(({ place }) => photoKeyOf(place) === photoKeyOf(photoPlaceFrom(photo.item_local_id)));
    for (const photo of await waiting.getAll()) {
      if (photo.visita_local_id === id && isReplaced(photo)) await waiting.delete(photo.id);
    }
    for (const { place, picture, path, takenAt } of photos) {
      await waiting.put({
        id: `${id}.${photoKeyOf(place)}`,
        visita_local_id: id,
        item_local_id: photoKeyOf(place),
        slot: place.field === 'foto1_url' ? 'foto1' : 'foto2',
        blob: picture,
        mime: picture.type,
        createdAt: takenAt,
        userId,
        tenant_id: draft.tenantId,
        path,
      });
    }
    const stored = await store.get(id);
    const held = new Set([...withPhotos(draft.itens), ...draft.rupturas].map((row) => row.id));
    // What has arrived may have been added in another window, which this form hasn't read.
    const unsent = stored?.enviado ? undefined : stored;
    // Entries of older versions may lack a list.
    const before = [...(unsent?.itens ?? []), ...(unsent?.rupturas ?? [])].map((row) => row.id);
    const gone = [...(unsent?.removidos ?? []), ...before, ...(draft.lidos ?? [])];
    await store.put({
      ...stored,
      id,
      tenant_id: draft.tenantId,
      promotor_id: draft.promotorId,
      cliente_id: draft.clienteId,
      data_visita: draft.dataVisita,
      checkin_hora: visita.checkin_hora ?? null,
      checkout_hora: visita.checkout_hora ?? null,
      checkin_latitude: visita.checkin_latitude ?? null,
      checkin_longitude: visita.checkin_longitude ?? null,
      checkout_latitude: visita.checkout_latitude ?? null,
      checkout_longitude: visita.checkout_longitude ?? null,
      distancia_checkin_m: visita.distancia_checkin_m ?? null,
      observacoes: visita.observacoes ?? null,
      itens: draft.itens,
      rupturas: draft.rupturas,
      removidos: [...new Set(gone.flatMap((row) => (row && !held.has(row) ? row : [])))],
      enviado: false,
      remote_id: null,
      updatedAt: writeTimeAfter(stored?.updatedAt),
      userId,
    });
  });
  return id;
}

export async function listUnsentTradeVisits(): Promise<TradeVisitOutboxEntry[]> {
  const identity = resolveOutboxIdentity();
  const visits = await (await openOfflineDb()).getAll('tradeVisitas');
  return visits.filter(
    (visit) => !visit.enviado && belongsTo({ userId: visit.userId, tenantId: visit.tenant_id }, identity),
  );
}

export const countUnsentTradeVisits = async () => (await listUnsentTradeVisits()).length;

/**
 * Keeps the address of an uploaded photo with the stored visit too: a visit that is sent again, because its
 * first answer was lost, would otherwise put the device's own reference back in its place. One that is on its way
 * at this moment goes out once more for the same reason.
 */
export async function keepTradePhotoAddress(
  photo: Pick<PendingTradePhoto, 'visita_local_id' | 'item_local_id'>,
  before: string,
  address: string,
): Promise<void> {
  const place = photoPlaceFrom(photo.item_local_id);
  await changeUnsentWork('tradeVisitas', async (store) => {
    const visit = await store.get(photo.visita_local_id);
    if (!visit) return;
    const itens = visit.itens.map((item) =>
      isPlaceOf(place, item) && item[place.field] === before ? { ...item, [place.field]: address } : item,
    );
    await store.put({ ...visit, itens, updatedAt: writeTimeAfter(visit.updatedAt) });
  });
}

/** Row ids are made before the first attempt, so that every later one writes the same rows. */
function withRowIds(id: string): Promise<TradeVisitOutboxEntry | undefined> {
  const identify = <Row extends { id?: string }>(rows: Row[] | undefined) =>
    (rows ?? []).map((row) => (row.id ? row : { ...row, id: newId() }));
  return changeUnsentWork('tradeVisitas', async (store) => {
    const stored = await store.get(id);
    if (!stored) return undefined;
    const visit = { ...stored, itens: identify(stored.itens), rupturas: identify(stored.rupturas) };
    await store.put(visit);
    return visit;
  });
}

/** A visit saved again while it was being sent, or sent by another window meanwhile, goes out once more. */
const settleSent = ({ id, updatedAt }: TradeVisitOutboxEntry): Promise<void> =>
  changeUnsentWork('tradeVisitas', async (store) => {
    const stored = await store.get(id);
    if (!stored) return;
    const isCurrent = stored.updatedAt === updatedAt;
    await store.put({
      ...stored,
      enviado: isCurrent,
      remote_id: isCurrent ? id : null,
      updatedAt: writeTimeAfter(stored.updatedAt),
    });
  }).then(() => tradeArrivals.notify());

/** Sends every unsent visit of the signed-in user; one that fails is tried again at the next cycle. */
export const flushTradeVisits = () =>
  sendEach('visitas-trade', listUnsentTradeVisits, async ({ id }, sender) => {
    const visit = await withRowIds(id);
    if (!visit) return;
    await sendVisit(visit, sender);
    await settleSent(visit);
  });

/** Somebody waits to see it arrive; what fails stays with the others that wait. False while nobody is signed in. */
export async function sendTradeVisit(id: string): Promise<boolean> {
  const visit = await withRowIds(id);
  const sender = await findSender(visit?.userId);
  if (!visit || !sender) return false;
  await sendVisit(visit, sender);
  await settleSent(visit);
  return true;
}

async function sendVisit(visit: TradeVisitOutboxEntry, sender: Sender): Promise<void> {
  const row = {
    id: visit.id,
    tenant_id: visit.tenant_id,
    tipo: 'trade',
    cliente_id: visit.cliente_id,
    promotor_id: visit.promotor_id,
    data_visita: visit.data_visita,
    checkin_hora: visit.checkin_hora,
    checkout_hora: visit.checkout_hora,
    checkin_latitude: visit.checkin_latitude,
    checkin_longitude: visit.checkin_longitude,
    checkout_latitude: visit.checkout_latitude,
    checkout_longitude: visit.checkout_longitude,
    distancia_checkin_m: visit.distancia_checkin_m,
    observacoes: visit.observacoes,
  };
  // What isn't known here may have been entered on another device, which may even have finished the visit.
  const known = Object.fromEntries(Object.entries(row).filter(([, value]) => value !== null));
  dataOrThrow(await requestAs(sender, supabase.from('visitas').upsert(known as never, { onConflict: 'id' })));

  // A block whose photos still wait on the device follows with its first address.
  await sendRows('trade_visita_itens', visit, withPhotos(visit.itens), sender);
  await sendRows('trade_visita_rupturas', visit, visit.rupturas, sender);
  if (!visit.checkout_hora) return;
  // Last of all: a visit that is marked as sent can't be opened for changes any more.
  await changeRows(
    requestAs(sender, supabase.from('visitas').update({ enviado: true }).eq('id', visit.id).select('id')),
    1,
  );
}

/** New rows first: cut off halfway, the visit has rows too many for a while and never too few. */
async function sendRows(
  table: 'trade_visita_itens' | 'trade_visita_rupturas',
  visit: TradeVisitOutboxEntry,
  rows: readonly (TradeVisitItem | TradeVisitRupture)[],
  sender: Sender,
): Promise<void> {
  const whole: object[] = [];
  for (const { alterados, ...row } of rows) {
    const changes = Object.entries(row).filter(([name]) => alterados?.includes(name));
    if (alterados && changes.length === 0) continue;
    const columns = Object.fromEntries(changes) as never;
    // Taken out on another device, a row that was changed here comes back whole.
    const found =
      alterados &&
      (await changeRows(
        requestAs(sender, supabase.from(table).update(columns).eq('id', row.id!).select('id')),
        'any',
      ));
    if (!found?.length) whole.push({ ...row, tenant_id: visit.tenant_id, visita_id: visit.id });
  }
  if (whole.length > 0) {
    dataOrThrow(await requestAs(sender, supabase.from(table).upsert(whole as never, { onConflict: 'id' })));
  }
  // Only what was taken out here: the rest was added on other devices.
  await fetchInChunks(visit.removidos ?? [], (ids) =>
    changeRows(requestAs(sender, supabase.from(table).delete().in('id', ids).select('id')), 'any'),
  );
}
