/*
 * Reads the signed-in user's notifications and marks them as read, one by one or all together. The
 * list is kept fresh in two ways: a live subscription to the user's rows, and the table name that
 * both writes report as changed and the query names as read.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { queryOptions, useQuery } from '@/backend/queries';
import { changeRows, updateRow } from '@/backend/rowWrites';
import { useLiveTable } from '@/backend/useLiveTable';
import { useWrite } from '@/backend/useWrite';

/** Older ones are of no use on a phone's bell. */
const NEWEST = 50;

/**
 * The user id is part of the key, so another login on the same device doesn't get the cached rows
 * of the previous one.
 */
const notificacoesQuery = (userId: string | undefined) =>
  queryOptions({
    queryKey: ['notificacoes', userId],
    reads: ['notificacoes'],
    enabled: Boolean(userId),
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('notificacoes')
          .select('*')
          .eq('usuario_id', userId as string)
          .order('created_at', { ascending: false })
          .limit(NEWEST),
      ),
  });

/** The signed-in user's own notifications, also while looking at the app as somebody else. */
export function useNotificacoes() {
  const userId = useAuth().user?.id;
  const query = useQuery(notificacoesQuery(userId));

  useLiveTable({ table: 'notificacoes', filter: `usuario_id=eq.${userId}`, enabled: Boolean(userId) });

  // Counted among the loaded rows, so it can't exceed `NEWEST`: with 60 unread it says 50. It is 0
  // until the first answer.
  return { ...query, naoLidas: query.data?.filter(({ lida }) => !lida).length ?? 0 };
}

export const useMarkNotificacaoLida = () =>
  useWrite({
    write: (id: string) => updateRow('notificacoes', id, { lida: true }),
    // It stays marked as unread: that tells it.
    failure: null,
    changes: ['notificacoes'],
  });

export function useMarkAllNotificacoesLidas() {
  const userId = useAuth().user?.id ?? '';
  return useWrite({
    // Works on the table and not on the loaded list, so unread rows older than the newest 50 are
    // marked too.
    write: () =>
      changeRows(
        supabase
          .from('notificacoes')
          .update({ lida: true })
          .eq('usuario_id', userId)
          .eq('lida', false)
          .select('id'),
        'any',
      ),
    failure: null,
    changes: ['notificacoes'],
  });
}
