/*
 * Draws the inbox's left-hand list of talks and narrows it by status and by search. The loaded
 * talks pass through two steps: the status filter feeds a text finder, and the finder then answers
 * the typed search; the count, the empty state and the virtual list all read that one result.
 * Status and search are local state here, while the selected talk belongs to the parent, which
 * learns of a tap through onSelect. The heading and the status filter are memoized apart from the
 * rest, because this component renders again with each typed letter.
 */
import { ActionIcon, Tooltip } from '@mantine/core';
import { IconMessages, IconPlus } from '@tabler/icons-react';
import { memo, useMemo, useState } from 'react';
import { SearchField } from '@/kit/fields/SearchField';
import { QueryState } from '@/kit/lists/QueryState';
import { VirtualList } from '@/kit/lists/VirtualList';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { SelectField } from '@/kit/pickers/SelectField';
import type { QueryLike } from '@/shared/queryLike';
import { initialsOf, textFinder } from '@/shared/text';
import { formatCrmPhone } from '../../../core/rules/fields';
import type { Conversation } from '../data/conversations';
import { conversationStatuses, shortAge } from '../rules/messages';
import styles from './Inbox.module.css';

/**
 * Used in Row to look up a talk's status, which may also be a value that conversationStatuses does
 * not have.
 */
type Status = keyof typeof conversationStatuses;
/**
 * The choices follow conversationStatuses, so a status added there shows up here without further
 * work. 'all' is put in front and must not become a key of that table, since the list reads it as
 * no filter.
 */
const filters = [
  { value: 'all', label: 'Todas' },
  ...Object.entries(conversationStatuses).map(([value, { filter }]) => ({ value, label: filter })),
];

type Props = {
  query: QueryLike<Conversation[]>;
  selectedId: string | null;
  onSelect: (id: string) => void;
  onNew: () => void;
  /** The company's line, null where there is none; missing until it is known. */
  line: { name: string; isConnected: boolean } | null | undefined;
};

export function ConversationList({ query, selectedId, onSelect, onNew, line }: Props) {
  // Holds 'all' or a key of conversationStatuses; it is compared directly with each talk's status.
  const [status, setStatus] = useState('all');
  const [search, setSearch] = useState('');
  // Split from the search on purpose: the finder is built again when the data or the status
  // changes, and a typed letter merely queries the finder that exists. Until data arrives it is
  // built over an empty list, so the code below needs no check for missing data.
  const find = useMemo(
    () =>
      textFinder(
        query.data?.filter((one) => status === 'all' || one.status === status) ?? [],
        ({ contact }) => [contact.name, contact.phone],
      ),
    [query.data, status],
  );
  const found = useMemo(() => find(search), [find, search]);
  // Counts within what the filter and the search have left, not over all talks. With five talks of
  // which three are open, 'all' and no search gives 3; a search that leaves one open talk gives 1.
  const openCount = useMemo(() => found.filter((one) => one.status === 'open').length, [found]);

  return (
    <section className={styles.column} aria-label="Conversas">
      <div className={styles.head}>
        <Head line={line} onNew={onNew} />
        <div className={parts.line}>
          <StatusFilter value={status} onChange={setStatus} />
          {query.data && (
            <span className={parts.quiet} style={{ whiteSpace: 'nowrap' }}>
              {openCount} abertas
            </span>
          )}
        </div>
        <SearchField value={search} onChange={setSearch} placeholder="Buscar contato..." />
      </div>
      <div className={styles.list}>
        <QueryState
          query={query}
          isEmpty={() => found.length === 0}
          empty={{ icon: IconMessages, title: 'Nenhuma conversa' }}
        >
          {() => (
            <VirtualList
              label="Lista de conversas"
              height="100%"
              estimatedHeight={72}
              items={found}
              renderItem={(one) => (
                <Row conversation={one} isSelected={one.id === selectedId} onSelect={onSelect} />
              )}
            />
          )}
        </QueryState>
      </div>
    </section>
  );
}

/** Neither of them is drawn again with each letter of a search. */
const Head = memo(({ line, onNew }: Pick<Props, 'line' | 'onNew'>) => (
  <div className={parts.line}>
    <h1>Conversas</h1>
    {line !== undefined && (
      <Tooltip label={line?.isConnected ? `Conectado (${line.name})` : 'WhatsApp da empresa'}>
        <span>
          <StatusPill
            size="sm"
            tone={line ? (line.isConnected ? 'success' : 'warning') : 'neutral'}
            label={line ? (line.isConnected ? 'Conectado' : 'Desconectado') : 'Não configurado'}
          />
        </span>
      </Tooltip>
    )}
    <ActionIcon variant="default" size={40} aria-label="Nova Conversa" onClick={onNew}>
      <IconPlus size={20} aria-hidden />
    </ActionIcon>
  </div>
));

/**
 * The memo holds while typing because a state setter keeps its identity between renders; an inline
 * function passed as onChange would undo it. A cleared select hands over null, which is turned
 * back into 'all' so that the status is never empty.
 */
const StatusFilter = memo(({ value, onChange }: { value: string; onChange: (status: string) => void }) => (
  <SelectField
    label="Status"
    hideLabel
    options={filters}
    value={value}
    onChange={(next) => onChange(next ?? 'all')}
  />
));

type RowProps = { conversation: Conversation; isSelected: boolean; onSelect: (id: string) => void };

/**
 * One talk as a button. The two data and aria attributes become undefined rather than false, which
 * makes React leave them out, so a style that tests for their presence works.
 */
function Row({ conversation, isSelected, onSelect }: RowProps) {
  // The status is looked up with a fallback: one that is not in conversationStatuses gets the
  // neutral tone instead of breaking the row.
  const { id, status, contact, last_message_at, last_message_content, unread_count } = conversation;
  // Uses || rather than ??, so an empty name is passed over like a null one. The raw phone comes
  // last, for a number whose formatting yields nothing.
  const name = contact.name || formatCrmPhone(contact.phone) || contact.phone;
  return (
    <button
      type="button"
      className={styles.row}
      aria-current={isSelected || undefined}
      data-unread={unread_count > 0 || undefined}
      onClick={() => onSelect(id)}
    >
      <span className={styles.avatar}>
        <span aria-hidden>{initialsOf(contact.name || contact.phone) || '?'}</span>
        <span className={toneClass(conversationStatuses[status as Status]?.tone ?? 'neutral')} aria-hidden />
      </span>
      <span className={styles.texts}>
        <span>
          <span className={styles.name}>{name}</span>
          {last_message_at && <small>{shortAge(last_message_at)}</small>}
        </span>
        <span className={styles.last}>
          <span>{last_message_content || formatCrmPhone(contact.phone)}</span>
          {unread_count > 0 && (
            <b className={styles.unread} title="Não lidas">
              {unread_count}
            </b>
          )}
        </span>
      </span>
    </button>
  );
}
