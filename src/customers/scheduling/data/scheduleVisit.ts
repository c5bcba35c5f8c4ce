/*
 * Saves a planned visit for the signed-in person, at once or through the outbox. The hook builds
 * one complete row and gives it to writeOrQueue both as a queued operation and as an immediate
 * insert, so the same data and id are used either way. What comes back decides which message is
 * shown.
 */
import { useTenant } from '@/access/data/TenantProvider';
import { storedUserId } from '@/backend/client';
import { insertRow } from '@/backend/rowWrites';
import type { Insert } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { writeOrQueue } from '@/offline/outbox/writeOrQueue';
import { loadOfflineContext } from '@/offline/store/offlineContext';
import { requestSync } from '@/offline/sync/scheduler';
import type { DayKey } from '@/shared/dates';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';

export type NovaVisita = {
  /** Made before the first attempt: a visit saved again after a lost answer stays one. */
  id?: string;
  cliente_id: string;
  cliente_codigo?: string | null;
  data_programada: DayKey;
  hora_programada?: string | null;
  ordem_sequencia?: number | null;
};

/** The person who is signed in, also while an administrator looks through another one's eyes. */
function signedInUserId(isOnline: boolean): string {
  // The saved offline context is asked only without a network. If neither source knows the user,
  // this throws before anything is inserted or queued.
  const userId = storedUserId() ?? (isOnline ? null : loadOfflineContext()?.userId);
  if (!userId) throw new Error('Usuário não autenticado');
  return userId;
}

/** Puts a visit on the signed-in person's route; without a network it waits on the device. */
export function useCreateRoteiroVisita() {
  const { withTenant } = useTenant();
  const { isOnline } = useOnlineStatus();
  return useWrite({
    write: async (visit: NovaVisita) => {
      // Missing optional values become null, and so does an ordem_sequencia of 0.
      const row = withTenant({
        id: visit.id ?? newId(),
        vendedor_id: signedInUserId(isOnline),
        cliente_id: visit.cliente_id,
        cliente_codigo: visit.cliente_codigo || null,
        data_programada: visit.data_programada,
        hora_programada: visit.hora_programada || null,
        ordem_sequencia: visit.ordem_sequencia || null,
      });
      const kept = await writeOrQueue(
        isOnline,
        [{ type: 'insert', table: 'roteiros_visita', data: row }],
        () => insertRow('roteiros_visita', row as Insert<'roteiros_visita'> & { id: string }),
      );
      // A waiting visit is announced here, with its own explanation, and a sync is requested for
      // it.
      if (kept === 'waiting') {
        requestSync('roteiro enfileirado');
        notice.info('Visita salva localmente', {
          description: 'Será sincronizada quando a conexão for restaurada',
          isDone: true,
        });
      }
      return kept;
    },
    // Null for a waiting visit, since write has already told the user; a second message would
    // claim more than has happened.
    success: (kept) => (kept === 'waiting' ? null : 'Visita programada com sucesso!'),
    failure: 'Erro ao programar visita',
    changes: ['roteiros_visita'],
  });
}
