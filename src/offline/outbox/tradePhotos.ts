import type { PendingTradePhoto } from '../rules/storedRecords';
import { openOfflineDb } from '../store/database';
import { deleteUnsentWork, openUnsentWork } from './unsentWork';

/** Replaces an earlier photo for the same place of the same block. */
export async function queueTradePhoto(photo: Omit<PendingTradePhoto, 'createdAt'>): Promise<void> {
  const tx = await openUnsentWork('tradeFotosPendentes');
  await Promise.all([tx.store.put({ ...photo, createdAt: Date.now() }), tx.done]);
}

export async function listPendingTradePhotos(visitId?: string): Promise<PendingTradePhoto[]> {
  const photos = await (await openOfflineDb()).getAll('tradeFotosPendentes');
  return visitId ? photos.filter((photo) => photo.visita_local_id === visitId) : photos;
}

export const deleteTradePhoto = (id: string): Promise<void> => deleteUnsentWork('tradeFotosPendentes', id);

export const countPendingTradePhotos = async () => (await openOfflineDb()).count('tradeFotosPendentes');
