import { dataOrThrow, supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { changeRows } from '@/backend/rowWrites';
import { uploadPicture } from '@/backend/uploads';
import { notice } from '@/shared/notices';
import { scalePicture } from '@/shared/scalePicture';
import type { PendingTradePhoto } from '../rules/storedRecords';
import { isPhotoOf, photoPathOf, photoPlaceFrom } from '../rules/tradePhoto';
import { openOfflineDb } from '../store/database';
import { requestAs } from './requestAs';
import { sendEach } from './sendEach';
import { belongsTo, resolveOutboxIdentity, type Sender } from './sender';
import { keepTradePhotoAddress, tradeArrivals } from './tradeVisits';
import { changeUnsentWork } from './unsentWork';

const BUCKET = 'trade-fotos';
/** On a weak line a photo takes its time; one that arrives after this is the same file again. */
const UPLOAD_LIMIT_MS = 60_000;
const ADDRESS_LIFE_S = 365 * 24 * 60 * 60;

/** Those of the user and company at work here, with the author that older entries only have in their visit. */
export async function listPendingTradePhotos(visitId?: string): Promise<PendingTradePhoto[]> {
  const db = await openOfflineDb();
  const identity = resolveOutboxIdentity();
  const photos = (await db.getAll('tradeFotosPendentes')).filter(
    (photo) => !visitId || photo.visita_local_id === visitId,
  );
  const authored = await Promise.all(
    photos.map(async (photo) => {
      if (photo.userId) return photo;
      const visit = await db.get('tradeVisitas', photo.visita_local_id);
      return { ...photo, userId: visit?.userId, tenant_id: visit?.tenant_id };
    }),
  );
  return authored.filter(({ userId, tenant_id }) => belongsTo({ userId, tenantId: tenant_id }, identity));
}

export const countPendingTradePhotos = async () => (await listPendingTradePhotos()).length;

/** Sends the photos whose visit has arrived; the others wait for the next pass. */
export async function flushTradePhotos() {
  const result = await sendEach('fotos-trade', listPendingTradePhotos, sendPhoto);
  if (result.sent > 0 && (await countPendingTradePhotos()) === 0) {
    notice.success(`Sincronização concluída — ${result.sent} foto(s) enviada(s)`);
  }
  return result;
}

async function sendPhoto(photo: PendingTradePhoto, sender: Sender): Promise<void> {
  const { visita_local_id: visitId, createdAt } = photo;
  const place = photoPlaceFrom(photo.item_local_id);
  // Read before its blocks are: it may arrive meanwhile.
  const visit = await (await openOfflineDb()).get('tradeVisitas', visitId);
  const blocks = supabase
    .from('trade_visita_itens')
    .select('id, tenant_id, grupo_id, sequencia, foto1_url, foto2_url')
    .eq('visita_id', visitId)
    .order('id');
  const block = dataOrThrow(await requestAs(sender, blocks)).find((one) => isPhotoOf(photo, one));
  // Looked for first: without its block a photo would be uploaded again and again.
  if (!block) {
    // Taken out or replaced on another device, once it had arrived.
    if (photo.path && visit?.enviado) return forgetPhoto(photo);
    throw new Error('O bloco da foto ainda não chegou ao servidor');
  }

  const path = photo.path ?? photoPathOf(block.tenant_id, visitId, place, createdAt);
  const picture = photo.path ? photo.blob : await scalePicture(photo.blob);
  const upload = uploadPicture(BUCKET, path.split('/'), picture, {
    upsert: true,
    headers: { Authorization: sender.authorization },
  });
  await withNetworkTimeout(upload, UPLOAD_LIMIT_MS);
  const signed = await withNetworkTimeout(
    supabase.storage.from(BUCKET).createSignedUrl(path, ADDRESS_LIFE_S),
  );
  const address = signed.data?.signedUrl ?? path;

  await keepTradePhotoAddress(photo, photo.path ?? block[place.field] ?? '', address);
  await changeRows(
    requestAs(
      sender,
      supabase
        .from('trade_visita_itens')
        .update(place.field === 'foto1_url' ? { foto1_url: address } : { foto2_url: address })
        .eq('id', block.id)
        .select('id'),
    ),
    1,
    'O bloco da foto não existe mais',
  );
  await forgetPhoto(photo);
}

async function forgetPhoto({ id, createdAt }: PendingTradePhoto): Promise<void> {
  await changeUnsentWork('tradeFotosPendentes', async (store) => {
    // Another photo may have taken its place meanwhile.
    if ((await store.get(id))?.createdAt === createdAt) await store.delete(id);
  });
  tradeArrivals.notify();
}
