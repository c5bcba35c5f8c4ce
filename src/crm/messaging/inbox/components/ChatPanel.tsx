/*
 * Shows one conversation: a head with the person and the status, the messages, and the composer
 * below. Status changes from the field and from the "Encerrar" button go through the same write,
 * whose pending value is shown at once. Messages reads the talk and passes it to the list, which
 * can ask for older ones. The parent decides which conversation is open and whether the contact
 * panel shows.
 */
import { ActionIcon, Button } from '@mantine/core';
import {
  IconArrowLeft,
  IconLayoutSidebarRightCollapse,
  IconLayoutSidebarRightExpand,
  IconMessageCircle,
} from '@tabler/icons-react';
import { ChatList } from '@/kit/lists/ChatList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { PersonAvatar } from '@/kit/marks/PersonAvatar';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatCrmPhone } from '../../../core/rules/fields';
import { type Conversation, useSetConversationStatus } from '../data/conversations';
import { useMessages } from '../data/messages';
import { conversationStatuses } from '../rules/messages';
import { Composer } from './Composer';
import styles from './Inbox.module.css';
import { MessageBubble } from './MessageBubble';

/**
 * The options come from the same record that defines the statuses, so one added there appears here
 * as well.
 */
const statuses = Object.entries(conversationStatuses).map(([value, { label }]) => ({ value, label }));

type Props = {
  conversation: Conversation;
  isPanelShown: boolean;
  onTogglePanel: () => void;
  onBack: () => void;
};

export function ChatPanel({ conversation, isPanelShown, onTogglePanel, onBack }: Props) {
  const isPhone = useIsPhone();
  const setStatus = useSetConversationStatus();
  const { id, status, contact } = conversation;
  // An empty name counts as missing too. The formatted phone is tried next, and the raw one stands
  // in when it can't be formatted.
  const name = contact.name || formatCrmPhone(contact.phone) || contact.phone;
  // While a status change is under way the asked-for status is shown instead of the stored one.
  // The id test keeps a change still pending for one conversation from showing on another that is
  // opened meanwhile.
  const shown = setStatus.isPending && setStatus.variables.id === id ? setStatus.variables.status : status;
  // The name needs its capital letter, as JSX would take a lower-case one for an HTML tag.
  const PanelIcon = isPanelShown ? IconLayoutSidebarRightCollapse : IconLayoutSidebarRightExpand;
  // On a phone the status field moves to a row of its own and a back button takes the place of the
  // avatar. "Encerrar" goes away as soon as 'resolved' is shown, even before the write has ended.
  // Messages is keyed by the conversation, so it starts afresh for each one; Composer has no key
  // here and is kept when the conversation changes.
  return (
    <section className={styles.column} aria-label={`Conversa com ${name}`}>
      <div className={styles.head}>
        <div className={parts.line}>
          {isPhone && (
            <ActionIcon aria-label="Voltar às conversas" onClick={onBack} style={{ flex: 'none' }}>
              <IconArrowLeft size={22} aria-hidden />
            </ActionIcon>
          )}
          {!isPhone && <PersonAvatar name={contact.name || contact.phone} />}
          <span className={styles.person}>
            <strong>{name}</strong>
            {contact.name && <small>{formatCrmPhone(contact.phone) ?? 'Sem telefone'}</small>}
          </span>
          {!isPhone && (
            <StatusField value={shown} onChange={(next) => setStatus.mutate({ id, status: next })} />
          )}
          {shown !== 'resolved' && (
            <Button
              variant="default"
              disabled={setStatus.isPending}
              onClick={() => setStatus.mutate({ id, status: 'resolved' })}
            >
              Encerrar
            </Button>
          )}
          <ActionIcon
            aria-label="Detalhes do contato"
            aria-pressed={isPanelShown}
            size={40}
            onClick={onTogglePanel}
          >
            <PanelIcon size={22} aria-hidden />
          </ActionIcon>
        </div>
        {isPhone && <StatusField value={shown} onChange={(next) => setStatus.mutate({ id, status: next })} />}
      </div>
      <Messages key={id} conversationId={id} />
      <Composer conversation={conversation} />
    </section>
  );
}

/**
 * An emptied choice or the status already shown is ignored, so neither causes a write.
 */
const StatusField = ({ value, onChange }: { value: string; onChange: (status: string) => void }) => (
  <SelectField
    label="Status da conversa"
    hideLabel
    options={statuses}
    value={value}
    onChange={(next) => next && next !== value && onChange(next)}
  />
);

function Messages({ conversationId }: { conversationId: string }) {
  // The query gives the messages along with whether older ones exist. Without older ones the list
  // gets no onOlder function. Each bubble also receives the message before it, which is undefined
  // for the first.
  const { query, loadOlder, isLoadingOlder } = useMessages(conversationId);
  return (
    <div className={styles.talk}>
      <QueryState
        query={query}
        isEmpty={({ messages }) => messages.length === 0}
        empty={{ icon: IconMessageCircle, title: 'Nenhuma mensagem' }}
      >
        {({ messages, hasOlder }) => (
          <ChatList
            label="Mensagens"
            items={messages}
            itemKey={(message) => message.id}
            renderItem={(message, index) => <MessageBubble message={message} before={messages[index - 1]} />}
            onOlder={hasOlder ? loadOlder : undefined}
            isLoadingOlder={isLoadingOlder}
          />
        )}
      </QueryState>
    </div>
  );
}
