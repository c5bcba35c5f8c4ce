/*
 * Holds a shop visit in component state from opening to save, filled once from the stored visit or
 * started empty; a later change of the stored prop doesn't reach it. Blocks are addressed by group
 * and sequence, and changes go through the returned methods, which also mark the draft as changed.
 * A photo is kept apart from its block: the block holds the path, the photos list holds the
 * picture, and the path ties the two together.
 */
import { useState } from 'react';
import { useTenantId } from '@/access/data/TenantProvider';
import type { NewTradePhoto } from '@/offline/outbox/tradeVisits';
import type { TradeVisitDetails, TradeVisitRupture } from '@/offline/rules/storedRecords';
import { type PhotoField, photoPathOf, photoPlaceOf } from '@/offline/rules/tradePhoto';
import { errorMessageOf } from '@/shared/errors';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { scalePicture } from '@/shared/scalePicture';
import type { StoredTradeVisit } from '../data/tradeVisitas';
import { type Block, withChanges, withOwnPlaces } from '../rules/blocks';

const emptyHeader: TradeVisitDetails = {
  checkin_hora: null,
  checkout_hora: null,
  checkin_latitude: null,
  checkin_longitude: null,
  checkout_latitude: null,
  checkout_longitude: null,
  distancia_checkin_m: null,
  observacoes: null,
};

/**
 * Copies just the keys of emptyHeader, so the id, the sent flag and other columns of a stored
 * visit don't travel back with the header. A new header field has to be added to emptyHeader to be
 * loaded.
 */
const headerOf = (visit: TradeVisitDetails): TradeVisitDetails =>
  Object.fromEntries(
    Object.keys(emptyHeader).map((key) => [key, visit[key as keyof TradeVisitDetails]]),
  ) as TradeVisitDetails;

type Place = Pick<Block, 'grupo_id' | 'sequencia'>;
const isAt = (place: Place) => (block: Place) =>
  block.grupo_id === place.grupo_id && block.sequencia === place.sequencia;

/** A visit while it is being recorded. Its id is made here, once: saved again after a failure it stays one visit. */
export function useVisitDraft(stored: StoredTradeVisit | null) {
  const tenantId = useTenantId();
  const [id] = useState(() => stored?.visita.id ?? newId());
  const [header, setHeader] = useState(() => (stored ? headerOf(stored.visita) : emptyHeader));
  // The initial function runs once per mount, so an id made here for a row without one stays the
  // same through later renders. A missing group becomes '' and a missing sequence 1, which gives
  // isAt plain values to compare; VisitForm turns '' back into null on saving.
  const [blocks, setBlocks] = useState<Block[]>(() =>
    withOwnPlaces(stored?.itens ?? []).map(
      ({
        id,
        alterados,
        sequencia,
        grupo_id,
        operacao_id,
        produto_devolucao_id,
        qt_devolucao,
        un_devolucao,
        ...rest
      }) => ({
        id: id ?? newId(),
        alterados,
        grupo_id: grupo_id ?? '',
        sequencia: sequencia ?? 1,
        operacao_id,
        produto_devolucao_id,
        qt_devolucao,
        un_devolucao,
        observacao: rest.observacao,
        foto1_url: rest.foto1_url,
        foto2_url: rest.foto2_url,
      }),
    ),
  );
  const [rupturas, setRupturas] = useState<TradeVisitRupture[]>(() =>
    (stored?.rupturas ?? []).map(({ id, alterados, produto_id, qt_estoque, un_estoque, status_ruptura }) => ({
      id: id ?? newId(),
      alterados,
      produto_id,
      qt_estoque,
      un_estoque,
      status_ruptura,
    })),
  );
  // Ids of the blocks and rupturas as they stood at opening; no setter is kept. A row removed
  // later is still in here, and a row added later is not.
  const [lidos] = useState(() => [...blocks, ...rupturas].map((row) => row.id!));
  const [photos, setPhotos] = useState<readonly NewTradePhoto[]>([]);
  /** Photos that are still being made smaller. */
  const [preparing, setPreparing] = useState(0);
  const [isChanged, setIsChanged] = useState(false);

  const changeBlock = (place: Place, fields: Partial<Block>) => {
    setIsChanged(true);
    // Works on the latest blocks and not on those of the render, which matters to setPhoto: it
    // calls this after waiting for the scaling, when other fields may have changed. A place
    // without a block gets a new one with an id of its own.
    setBlocks((before) =>
      before.some(isAt(place))
        ? before.map((block) => (isAt(place)(block) ? withChanges(block, fields) : block))
        : [...before, { id: newId(), ...place, ...fields }],
    );
  };

  async function setPhoto(place: Place, field: PhotoField, picture: File | null) {
    // Clears just the field. The picture stays in the state, but the returned photos leave it out
    // once no block shows its path.
    if (!picture) return changeBlock(place, { [field]: null });
    // A counter and not a flag: with two photos in work it stands at 2, and the first to finish
    // leaves 1, so isPreparing stays true.
    setPreparing((before) => before + 1);
    try {
      const scaled = await scalePicture(picture);
      const takenAt = Date.now();
      const path = photoPathOf(tenantId!, id, photoPlaceOf(place, field), takenAt);
      setPhotos((before) => [
        ...before,
        { place: photoPlaceOf(place, field), picture: scaled, path, takenAt },
      ]);
      changeBlock(place, { [field]: path });
    } catch (error) {
      notice.error(errorMessageOf(error));
    } finally {
      setPreparing((before) => before - 1);
    }
  }

  return {
    id,
    header,
    blocks,
    rupturas,
    lidos,
    isChanged,
    isPreparing: preparing > 0,
    /** Of those taken here, the ones that a block still shows. */
    photos: photos.filter(({ path }) =>
      blocks.some(({ foto1_url, foto2_url }) => foto1_url === path || foto2_url === path),
    ),
    changeHeader: (fields: Partial<TradeVisitDetails>) => {
      setIsChanged(true);
      setHeader((before) => ({ ...before, ...fields }));
    },
    changeBlock,
    removeBlock: (place: Place) => {
      setIsChanged(true);
      setBlocks((before) => before.filter((block) => !isAt(place)(block)));
    },
    setPhoto,
    setRupturas: (rows: TradeVisitRupture[]) => {
      setIsChanged(true);
      setRupturas(rows);
    },
  };
}

export type VisitDraft = ReturnType<typeof useVisitDraft>;
