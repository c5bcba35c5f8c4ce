import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrNone, dataOrThrow, supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { sendOrQueue } from '@/offline/outbox/sendOrQueue';
import { flushTradePhotos } from '@/offline/outbox/tradePhotos';
import {
  listUnsentTradeVisits,
  type NewTradePhoto,
  saveTradeVisitLocally,
  sendTradeVisit,
  type TradeVisitDraft,
} from '@/offline/outbox/tradeVisits';
import type { TradeVisitDetails, TradeVisitItem, TradeVisitRupture } from '@/offline/rules/storedRecords';
import { requestSync } from '@/offline/sync/scheduler';
import { todayKey } from '@/shared/dates';
import { idOfText } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { countOf } from '@/shared/text';

export const useTradeVisitas = (clienteId: string) =>
  useQuery({
    queryKey: ['trade-visitas', clienteId],
    reads: ['visitas'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('visitas')
          .select('*')
          .eq('cliente_id', clienteId)
          .eq('tipo', 'trade')
          .order('data_visita', { ascending: false })
          .order('checkin_hora', { ascending: false })
          .order('id'),
      ),
  });

/** Of one promoter or, for an administrator, of all. */
export function useVisitasDeHoje(promotorId: string | undefined) {
  const today = todayKey();
  return useQuery({
    queryKey: ['trade-visitas-do-dia', today, promotorId],
    reads: ['visitas'],
    queryFn: async () => {
      const visits = supabase
        .from('visitas')
        .select('id', { count: 'exact', head: true })
        .eq('tipo', 'trade')
        .eq('data_visita', today);
      const { count, error } = await (promotorId ? visits.eq('promotor_id', promotorId) : visits);
      if (error) throw new Error(error.message, { cause: error });
      return count ?? 0;
    },
  });
}

export type StoredTradeVisit = {
  visita: TradeVisitDetails & { id: string; enviado: boolean; promotor_id: string | null };
  itens: TradeVisitItem[];
  rupturas: TradeVisitRupture[];
};

async function fetchTradeVisita(id: string): Promise<StoredTradeVisit> {
  // What still waits here is newer than what the backend knows.
  const waiting = (await listUnsentTradeVisits()).find((visit) => visit.id === id);
  if (waiting) return { visita: waiting, itens: waiting.itens, rupturas: waiting.rupturas };
  const [visita, itens, rupturas] = await Promise.all([
    supabase.from('visitas').select('*').eq('id', id).single(),
    supabase
      .from('trade_visita_itens')
      .select('*')
      .eq('visita_id', id)
      .order('grupo_id')
      .order('sequencia')
      .order('id'),
    supabase.from('trade_visita_rupturas').select('*').eq('visita_id', id).order('id'),
  ]);
  const unchanged = { alterados: [] };
  return {
    visita: dataOrThrow(visita),
    itens: dataOrThrow(itens).map((row) => ({ ...row, ...unchanged })),
    rupturas: (dataOrThrow(rupturas) as TradeVisitRupture[]).map((row) => ({ ...row, ...unchanged })),
  };
}

export const useTradeVisita = (id: string | null) =>
  useQuery({
    queryKey: ['trade-visita', id],
    reads: ['visitas', 'trade_visita_itens', 'trade_visita_rupturas'],
    queryFn: () => fetchTradeVisita(id!),
    enabled: id !== null,
  });

type Save = Omit<TradeVisitDraft, 'tenantId' | 'id'> & {
  id: string;
  /** Opened from the backend, where another device may have finished it meanwhile. */
  isStored: boolean;
  photos: readonly NewTradePhoto[];
};

async function refuseSentVisit(id: string) {
  // Without an answer the visit is kept, and the backend decides when it arrives.
  const visit = await withNetworkTimeout(
    supabase.from('visitas').select('enviado').eq('id', id).maybeSingle(),
  ).then(dataOrNone, () => null);
  if (visit?.enviado) throw new Error('Visita já enviada — não pode ser alterada');
}

/** Told afterwards: nobody has to wait for photos on a weak line. */
async function sendPhotos() {
  const { failed, refused } = await flushTradePhotos();
  if (refused > 0) {
    notice.error(`${countOf(refused, 'foto não foi aceita', 'fotos não foram aceitas')} pelo servidor`, {
      description: 'Elas continuam neste aparelho. Avise o administrador.',
    });
  } else if (failed > 0) {
    notice.warning('Sem conexão estável — fotos enfileiradas para envio em background');
  }
}

/**
 * Visit and photos are kept on the device first, whatever the signal: an app that is closed in the middle goes on
 * sending at the next start.
 */
export function useSaveTradeVisita() {
  const tenantId = useTenantId();
  const { isOnline } = useOnlineStatus();
  return useWrite({
    write: async ({ isStored, photos, ...draft }: Save) => {
      if (!tenantId) throw new Error('Sem tenant');
      if (isOnline && isStored) await refuseSentVisit(draft.id);
      // Counted on two devices, a product still has one row.
      const idOf = ({ produto_id }: TradeVisitRupture) => idOfText(`${draft.id} ${produto_id}`);
      const rupturas = await Promise.all(
        draft.rupturas.map(async (row) => ({ ...row, id: row.id ?? (await idOf(row)) })),
      );
      await saveTradeVisitLocally({ ...draft, rupturas, tenantId }, photos);
      const hasArrived = await sendOrQueue(
        isOnline,
        () => sendTradeVisit(draft.id),
        async () => false,
      );
      // Also after an arrival: another window may have been sending, and left the photos to the next cycle.
      requestSync('visita de trade enfileirada');
      if (hasArrived) {
        if (photos.length > 0) void sendPhotos();
        return;
      }
      notice.info('Visita salva localmente', {
        description: 'Será enviada automaticamente quando a conexão voltar',
        isDone: true,
      });
      if (photos.length > 0) {
        notice.info(`${photos.length} foto(s) salvas offline — serão enviadas ao reconectar`);
      }
    },
    success: 'Check-list salvo com sucesso!',
    changes: ['visitas', 'trade_visita_itens', 'trade_visita_rupturas'],
  });
}
