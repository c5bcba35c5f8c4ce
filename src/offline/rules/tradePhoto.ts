import { objectName } from '@/shared/objectName';
import type { PendingTradePhoto, TradeVisitItem } from './storedRecords';

export type PhotoField = 'foto1_url' | 'foto2_url';

/** One place for a photo: a block of a visit is known by its product group and its number there. */
export type PhotoPlace = { grupoId: string; sequencia: number; field: PhotoField };

export const photoPlaceOf = (
  { grupo_id, sequencia }: Pick<TradeVisitItem, 'grupo_id' | 'sequencia'>,
  field: PhotoField,
): PhotoPlace => ({ grupoId: grupo_id ?? '', sequencia: sequencia ?? 1, field });

/** Becomes part of a file's name, where the storage refuses most signs. */
export const photoKeyOf = ({ grupoId, sequencia, field }: PhotoPlace) => `${grupoId}.${sequencia}.${field}`;

/** Keys of earlier versions have "|" between their parts. */
export function photoPlaceFrom(key: string): PhotoPlace {
  const [grupoId = '', sequencia, field] = key.split(/[.|]/);
  return { grupoId, sequencia: Number(sequencia), field: field as PhotoField };
}

export const isPlaceOf = (place: PhotoPlace, item: TradeVisitItem) =>
  place.grupoId === (item.grupo_id ?? '') && place.sequencia === (item.sequencia ?? 1);

/**
 * Where the photo will lie, known before it is sent: the block can name it from the start, and sending it again
 * gives no second file.
 */
export const photoPathOf = (tenantId: string, visitId: string, place: PhotoPlace, takenAt: number) =>
  objectName(tenantId, visitId, `${photoKeyOf(place)}-${takenAt}.jpg`);

/**
 * Whether a block shows a photo that waits on the device. Another device may have made a block at the same place: the
 * path tells them apart, which only entries of older versions lack.
 */
export function isPhotoOf(
  { path, item_local_id }: Pick<PendingTradePhoto, 'path' | 'item_local_id'>,
  block: TradeVisitItem,
): boolean {
  const place = photoPlaceFrom(item_local_id);
  const shown = block[place.field];
  return path ? photoPathFrom(shown ?? '') === path : isPlaceOf(place, block) && Boolean(shown);
}

/** The path behind a stored address; null for what only the device that took the photo can open. */
export function photoPathFrom(stored: string): string | null {
  const signed = /\/object\/sign\/trade-fotos\/([^?]+)/.exec(stored);
  if (signed) return decodeURIComponent(signed[1]!);
  return /^[a-z]+:/i.test(stored) ? null : stored;
}
