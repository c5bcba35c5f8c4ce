/*
 * Keeps the messages of one conversation in the query cache, loads them page by page, and sends
 * texts and files. The first read brings the newest page; later reads bring what was stored since,
 * and loadOlder adds earlier pages, all merged by joinMessages under one cache key. A change in
 * the table asks for a refresh. Sending does not touch that cache itself: it calls a backend
 * function and names the changed tables to useWrite. Files are uploaded first and handed on as
 * signed addresses.
 */
import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useCallback, useEffect, useState } from 'react';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { refreshTables, useQuery } from '@/backend/queries';
import { onTableChange } from '@/backend/tableChanges';
import type { Row } from '@/backend/types';
import { uploadFile } from '@/backend/uploads';
import { useWrite } from '@/backend/useWrite';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { joinMessages } from '../rules/messages';

export type Message = Row<'crm_messages'>;
type Talk = { messages: Message[]; hasOlder: boolean };

const PAGE = 100;
/** Rows are stored a moment before others can see them. */
const OVERLAP_MS = 15_000;
/**
 * fetchTalk, loadOlder and the query must share this key, or their pages would not meet in one
 * cache entry.
 */
const keyOf = (conversationId: string) => ['crm-messages', conversationId];

const messagesOf = (conversationId: string) =>
  supabase.from('crm_messages').select('*').eq('conversation_id', conversationId);

const newestFirst = async (query: ReturnType<typeof messagesOf>): Promise<Talk> => {
  const rows = dataOrThrow(
    await query.order('created_at', { ascending: false }).order('id', { ascending: false }).limit(PAGE),
  );
  // Read newest first to get the latest page, then turned so that the oldest stands first. With
  // exactly 100 rows stored hasOlder is true; the next load finds none and clears it.
  return { messages: rows.reverse(), hasOlder: rows.length === PAGE };
};

/** The newest page first; afterwards only what was stored since. */
async function fetchTalk(client: QueryClient, conversationId: string): Promise<Talk> {
  const known = client.getQueryData<Talk>(keyOf(conversationId));
  // An empty talk is read from the start too: the maximum of no times is -Infinity, and
  // toISOString would throw on it.
  if (!known?.messages.length) return newestFirst(messagesOf(conversationId));
  // The list is in the order of created_at, so the row stored last may stand anywhere in it.
  const last = Math.max(...known.messages.map(({ stored_at }) => Date.parse(stored_at)));
  // Last stored at 10:00:20, the read starts at 10:00:05; rows already known come again and
  // replace themselves by their id.
  const since = new Date(last - OVERLAP_MS).toISOString();
  const fresh = dataOrThrow(
    await messagesOf(conversationId).gte('stored_at', since).order('stored_at').order('id'),
  );
  // Older ones may have been fetched meanwhile.
  const now = client.getQueryData<Talk>(keyOf(conversationId)) ?? known;
  // Spreading the current entry keeps a hasOlder that loadOlder has changed in the meantime.
  return { ...now, messages: joinMessages(now.messages, fresh) };
}

export function useMessages(conversationId: string) {
  const client = useQueryClient();
  const [isLoadingOlder, setIsLoadingOlder] = useState(false);
  const query = useQuery({
    queryKey: keyOf(conversationId),
    reads: ['crm_messages'],
    // What was missed while the talk was closed.
    refetchOnMount: 'always',
    queryFn: () => fetchTalk(client, conversationId),
  });

  // The event merely asks for a refresh, its content is not used. What onTableChange returns
  // becomes the cleanup of the effect.
  useEffect(
    () =>
      onTableChange(
        {
          channel: `messages-${conversationId}`,
          table: 'crm_messages',
          filter: `conversation_id=eq.${conversationId}`,
        },
        () => void refreshTables(client, 'crm_messages'),
      ),
    [conversationId, client],
  );

  const loadOlder = useCallback(async () => {
    const first = client.getQueryData<Talk>(keyOf(conversationId))?.messages[0];
    if (!first) return;
    setIsLoadingOlder(true);
    try {
      // Rows with the same created_at are told apart by id, so a page border between them neither
      // skips nor repeats one.
      const older = await newestFirst(
        messagesOf(conversationId).or(
          `created_at.lt."${first.created_at}",and(created_at.eq."${first.created_at}",id.lt.${first.id})`,
        ),
      );
      // The cached copy wins over an older row with the same id. Without a cache entry nothing is
      // written.
      client.setQueryData<Talk>(
        keyOf(conversationId),
        (now) => now && { messages: joinMessages(older.messages, now.messages), hasOlder: older.hasOlder },
      );
    } catch (error) {
      notice.error(`Erro ao buscar mensagens anteriores: ${explainFailure(error)}`);
    } finally {
      setIsLoadingOlder(false);
    }
  }, [conversationId, client]);

  return { query, loadOlder, isLoadingOlder };
}

const changes = ['crm_messages', 'crm_conversations', 'crm_evolution_instances'] as const;
/** The function itself waits for the gateway, and for an earlier try. */
const LONGEST_SENDING_MS = 60_000;

type Sent = { via_evolution?: boolean };

/** Without a gateway the talk keeps the message, and the customer gets nothing. */
const tellUnsent = (sent: string | null) => (answer: Sent) => {
  // An explicit false counts as unsent; a missing flag gives the usual text.
  if (answer.via_evolution !== false) return sent;
  notice.info('Mensagem salva (WhatsApp não configurado)');
  return null;
};

/** Tried again after a lost answer it is the same message, and the customer gets it once. */
export const useSendText = () =>
  useWrite({
    write: ({ id, conversationId, content }: { id: string; conversationId: string; content: string }) =>
      callFunction<Sent>(
        'evolution-send-text',
        { conversation_id: conversationId, content, message_id: id },
        LONGEST_SENDING_MS,
      ),
    success: tellUnsent(null),
    failure: null,
    changes,
  });

export type MediaKind = 'image' | 'document' | 'audio' | 'video';
const BUCKET = 'crm-chat-attachments';
const WEEK_S = 60 * 60 * 24 * 7;

const signedAddress = async (path: string) =>
  dataOrThrow(await supabase.storage.from(BUCKET).createSignedUrl(path, WEEK_S)).signedUrl;

export const useSendFile = () =>
  useWrite({
    write: async (
      { conversationId, kind, file }: { conversationId: string; kind: MediaKind; file: File },
      ids,
    ) => {
      const ending = file.name.split('.').pop()!;
      // Time and chance keep two files of the same name apart within the folder of one
      // conversation.
      const name = `${Date.now()}-${Math.random().toString(36).slice(2, 8)}.${ending}`;
      const path = await uploadFile(BUCKET, [conversationId, name], file);
      return callFunction<Sent>(
        'evolution-send-media',
        {
          conversation_id: conversationId,
          media_type: kind,
          media_url: await signedAddress(path),
          caption: kind === 'image' || kind === 'video' ? '' : undefined,
          file_name: kind === 'document' ? file.name : undefined,
          message_id: ids(),
        },
        LONGEST_SENDING_MS,
      );
    },
    success: tellUnsent('Mídia enviada!'),
    failure: '',
    changes,
  });

/** Signed addresses end after a week, files stay: each is signed anew when it is shown. */
export function useFileAddress(stored: string | null): string | null | undefined {
  // Of "/crm-chat-attachments/c1/a.png?token=x" this takes "c1/a.png", still percent-encoded.
  const path = stored && new RegExp(`/${BUCKET}/([^?]+)`).exec(stored)?.[1];
  // Stale after 3.5 of its 7 days, so an address served from the cache without a new request has
  // at least half its time left.
  const { data, isError } = useQuery({
    queryKey: ['crm-file', path],
    reads: [],
    meta: { keptOnDevice: false },
    enabled: Boolean(path),
    staleTime: (WEEK_S / 2) * 1000,
    queryFn: () => signedAddress(decodeURIComponent(path!)),
  });
  // A web address outside the bucket passes as it is, anything else gives null. Undefined means
  // the address is still being signed.
  if (!path) return stored && /^https?:\/\//i.test(stored) ? stored : null;
  return isError ? null : data;
}
