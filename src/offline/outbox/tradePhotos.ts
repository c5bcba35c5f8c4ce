import type { PendingTradePhoto } from '../rules/storedRecords';
import { openOfflineDb } from '../store/database';
import { changeUnsentWork, deleteUnsentWork } from './unsentWork';

/** Replaces an earlier photo for the same place of the same block. */
export async function queueTradePhoto(photo: Omit<PendingTradePhoto, 'createdAt'>): Promise<void> {
  await changeUnsentWork('tradeFotosPendentes', (store) => store.put({ ...photo, createdAt: Date.now() }));
}

export async function listPendingTradePhotos(visitId?: string): Promise<PendingTradePhoto[]> {
  const photos = await (await openOfflineDb()).getAll('tradeFotosPendentes');
  return visitId ? photos.filter((photo) => photo.visita_local_id === visitId) : photos;
}

export const deleteTradePhoto = (id: string): Promise<void> => deleteUnsentWork('tradeFotosPendentes', id);

export const countPendingTradePhotos = async () => (await openOfflineDb()).count('tradeFotosPendentes');
