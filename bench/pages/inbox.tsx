/*
 * Draws an inbox with a list of talks beside one open talk of `count` messages, without a backend.
 * `show` makes both lists in memory and passes the talks as a query that looks finished, so the
 * list has its data at the first drawing. Each bubble also gets the message before it, which is
 * undefined for the first.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { ConversationList } from '@/crm/messaging/inbox/components/ConversationList';
import styles from '@/crm/messaging/inbox/components/Inbox.module.css';
import { MessageBubble } from '@/crm/messaging/inbox/components/MessageBubble';
import type { Conversation } from '@/crm/messaging/inbox/data/conversations';
import type { Message } from '@/crm/messaging/inbox/data/messages';
import { ChatList } from '@/kit/lists/ChatList';
import { KitProvider } from '@/kit/look/KitProvider';

const names = ['Ana Ribeiro', 'Beatriz Moura', 'Caio Fonseca', 'Heitor Brandão', 'Mônica Guerra'];
const texts = [
  'Bom dia!',
  'Pode me mandar a tabela de bebidas? Preciso fechar o pedido da semana ainda hoje.',
  'Entregamos em até dois dias úteis após a aprovação do pedido.\nQualquer dúvida, é só chamar.',
];
/**
 * One step is 600,000 ms, ten minutes: `at(1)` is 00:10 UTC on the first day of 2026, and `at(-1)`
 * is 23:50 the day before.
 */
const at = (minute: number) => new Date(Date.UTC(2026, 0, 1) + minute * 600_000).toISOString();

/**
 * Higher numbers lie further back, so the list starts with the newest talk. Every third is
 * resolved and every seventh has two unread messages, both counted from 0.
 */
const conversationOf = (n: number): Conversation => ({
  id: `c${n}`,
  status: n % 3 ? 'open' : 'resolved',
  last_message_at: at(-n),
  last_message_content: texts[n % texts.length]!,
  unread_count: n % 7 ? 0 : 2,
  tags: null,
  contact: { id: `p${n}`, name: `${names[n % names.length]} ${n}`, phone: `55199${10_000_000 + n * 37}` },
});
/**
 * Here time runs forward with the number, oldest first. Contact and company take turns, and the
 * three texts differ in length, so the bubbles do in height.
 */
const messageOf = (n: number): Message => ({
  id: `m${n}`,
  conversation_id: 'c1',
  content: texts[n % texts.length]!,
  is_from_contact: n % 2 === 0,
  message_type: 'text',
  media_url: null,
  external_id: null,
  created_at: at(n),
  stored_at: at(n),
});

/** For each five messages of the open talk the list holds two talks. */
export function show(count: number) {
  const messages = Array.from({ length: count }, (_, n) => messageOf(n));
  // `Array.from` drops the fraction: 7 messages give 2 talks. The selected `c1` is in the list
  // only from 5 messages on.
  const talks = Array.from({ length: count * 0.4 }, (_, n) => conversationOf(n));
  const query = {
    data: talks,
    error: null,
    isError: false,
    isFetching: false,
    fetchStatus: 'idle' as const,
    dataUpdatedAt: 0,
    // Has to be there for the type, but brings nothing new.
    refetch: async () => {},
  };
  createRoot(document.body.appendChild(document.createElement('div'))).render(
    <MemoryRouter>
      <QueryClientProvider client={new QueryClient()}>
        <KitProvider>
          <div className={styles.inbox}>
            <ConversationList
              query={query}
              selectedId="c1"
              onSelect={() => {}}
              onNew={() => {}}
              line={null}
            />
            <div className={styles.column}>
              <h2>Conversa</h2>
              <div className={styles.talk}>
                <ChatList
                  label="Mensagens"
                  items={messages}
                  itemKey={({ id }) => id}
                  renderItem={(message, n) => <MessageBubble message={message} before={messages[n - 1]} />}
                />
              </div>
            </div>
          </div>
        </KitProvider>
      </QueryClientProvider>
    </MemoryRouter>,
  );
}
