/*
 * Changes visits that exist already: outcome, plan, order and deletion all go through
 * `writeVisits`. It either sends them or puts them into the outbox, and tells the user itself when
 * they wait; the hooks' success texts then stay silent. Reordering and deleting also show their
 * change in the cached days first and take it back when the write has ended, failed or not.
 */
import { useQueryClient } from '@tanstack/react-query';
import { supabase } from '@/backend/client';
import { changeRows, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { listWaitingWrites } from '@/offline/outbox/mutationQueue';
import { type Kept, writeOrQueue } from '@/offline/outbox/writeOrQueue';
import type { NewMutation } from '@/offline/rules/storedRecords';
import { requestSync } from '@/offline/sync/scheduler';
import type { DayKey } from '@/shared/dates';
import { notice } from '@/shared/notices';
import type { VisitaRoteiro } from '../rules/visita';

type Columns = Record<string, unknown> & { id: string };

/**
 * A row becomes one entry, with its id inside `data`; that is where `writeVisits` looks when it
 * compares with what waits.
 */
export const visitWrites = (type: NewMutation['type'], rows: readonly Columns[]): NewMutation[] =>
  rows.map((data) => ({ type, table: 'roteiros_visita', data }));

/**
 * `rows` and `send` must carry the same change: the first is queued, the second goes straight to
 * the server.
 */
type VisitWrite = {
  isOnline: boolean;
  type: 'update' | 'delete';
  rows: readonly Columns[];
  send: () => Promise<unknown>;
  /** Says that the device keeps it. */
  kept: string;
};

async function writeVisits({ isOnline, type, rows, send, kept }: VisitWrite): Promise<Kept> {
  // Behind a change that still waits: sent before it, this one would be undone, or find no row yet.
  const waiting = new Set((await listWaitingWrites('roteiros_visita')).map(({ data }) => data.id));
  // One waiting visit holds back the whole batch: of five reordered visits with one in the queue,
  // all five are queued.
  const isFree = !rows.some(({ id }) => waiting.has(id));
  const outcome = await writeOrQueue(isOnline && isFree, visitWrites(type, rows), send);
  if (outcome === 'waiting') {
    requestSync('roteiro enfileirado');
    notice.info(kept, { description: 'Será sincronizada quando a conexão for restaurada', isDone: true });
  }
  return outcome;
}

/**
 * For a change that waits, `writeVisits` has already given its notice, so there is no success
 * text.
 */
const unlessWaiting = (text: string) => (kept: Kept) => (kept === 'sent' ? text : null);

/**
 * A key prefix: in React Query it matches the cached days of all users and dates.
 */
const DAYS = { queryKey: ['roteiros'] };

/**
 * Shows a change at once, while it is still on its way. What it was written over comes back when it has ended: by then
 * the change is known as this device's own work, which is laid over every day.
 */
function useShownDays() {
  const client = useQueryClient();
  return async (change: (visits: VisitaRoteiro[]) => VisitaRoteiro[]) => {
    // A late answer would bring back what was just changed.
    await client.cancelQueries(DAYS);
    // Copied after the cancelling and before the change, or it would hold something other than the
    // state to return to.
    const before = client.getQueriesData<VisitaRoteiro[]>(DAYS);
    // A day without data stays without: `change` gets lists alone.
    client.setQueriesData<VisitaRoteiro[]>(DAYS, (visits) => visits && change(visits));
    return () => {
      for (const [key, visits] of before) client.setQueryData(key, visits);
    };
  };
}

export type VisitOutcome = Pick<VisitaRoteiro, 'id' | 'status'> &
  Partial<
    Pick<
      VisitaRoteiro,
      'motivo_nao_visita' | 'motivo_sem_venda' | 'observacoes' | 'latitude' | 'longitude' | 'pedido_id'
    >
  >;

/** What became of a visit. Fields that are left out stay as they are. */
export function useUpdateRoteiroVisita() {
  const { isOnline } = useOnlineStatus();
  return useWrite({
    write: async ({ id, ...outcome }: VisitOutcome) => {
      // The moment of the change is fixed here, so a queued outcome keeps its own time however
      // late it is sent.
      const columns = { ...outcome, data_visita: new Date().toISOString() };
      return writeVisits({
        isOnline,
        type: 'update',
        rows: [{ id, ...columns }],
        send: () => updateRow('roteiros_visita', id, columns),
        kept: 'Atualização salva localmente',
      });
    },
    success: unlessWaiting('Visita atualizada com sucesso!'),
    failure: 'Erro ao atualizar visita',
    changes: ['roteiros_visita'],
  });
}

export type VisitPlan = {
  id: string;
  cliente_id: string;
  cliente_codigo: string | null;
  data_programada: DayKey;
  hora_programada: string | null;
};

/** Another customer, day or hour for a visit that is still to be made. */
export function useReplanRoteiroVisita() {
  const { isOnline } = useOnlineStatus();
  return useWrite({
    // Keys that are absent stay out of the update, while a null `hora_programada` is written and
    // clears the hour.
    write: ({ id, ...columns }: Pick<VisitPlan, 'id'> & Partial<VisitPlan>) =>
      writeVisits({
        isOnline,
        type: 'update',
        rows: [{ id, ...columns }],
        send: () => updateRow('roteiros_visita', id, columns),
        kept: 'Atualização salva localmente',
      }),
    success: unlessWaiting('Visita atualizada com sucesso!'),
    failure: 'Erro ao atualizar visita',
    changes: ['roteiros_visita'],
  });
}

export type VisitPlace = { id: string; ordem_sequencia: number };

export function useReorderRoteiroVisitas() {
  const { isOnline } = useOnlineStatus();
  const show = useShownDays();
  return useWrite({
    write: async (places: VisitPlace[]) => {
      const placeOf = new Map(places.map(({ id, ordem_sequencia }) => [id, ordem_sequencia]));
      // A visit that is not in `places` keeps its number.
      const bringBack = await show((visits) =>
        visits.map((visit) => ({
          ...visit,
          ordem_sequencia: placeOf.get(visit.id) ?? visit.ordem_sequencia,
        })),
      );
      return writeVisits({
        isOnline,
        type: 'update',
        rows: places,
        send: async () => {
          const writes = places.map(({ id, ...columns }) => updateRow('roteiros_visita', id, columns));
          // Waits for all the updates before failing, so none is still on its way when `bringBack`
          // runs. Of five with two rejected, three stay written and the first rejection in list
          // order is thrown.
          const failed = (await Promise.allSettled(writes)).find(({ status }) => status === 'rejected');
          if (failed) throw (failed as PromiseRejectedResult).reason;
        },
        kept: 'Sequência salva localmente',
      }).finally(bringBack);
    },
    success: unlessWaiting('Sequência atualizada!'),
    failure: 'Erro ao atualizar sequência',
    changes: ['roteiros_visita'],
  });
}

/**
 * A delete that matches no row is no error to Supabase; the ids asked back show whether a row
 * really went.
 */
const deleteVisit = (id: string) =>
  changeRows(
    supabase.from('roteiros_visita').delete().eq('id', id).select('id'),
    1,
    'Exclusão não permitida ou visita não encontrada',
  );

export function useDeleteRoteiroVisita() {
  const { isOnline } = useOnlineStatus();
  const show = useShownDays();
  return useWrite({
    write: async (id: string) => {
      // Gone from the shown days at once; a failure brings the visit back through `finally`.
      const bringBack = await show((visits) => visits.filter((visit) => visit.id !== id));
      return writeVisits({
        isOnline,
        type: 'delete',
        rows: [{ id }],
        send: () => deleteVisit(id),
        kept: 'Exclusão salva localmente',
      }).finally(bringBack);
    },
    success: unlessWaiting('Visita excluída com sucesso!'),
    failure: 'Erro ao excluir visita',
    changes: ['roteiros_visita'],
  });
}
