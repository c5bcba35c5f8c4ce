/*
 * A button that opens a searchable popover of ready texts and hands the picked one to the caller.
 * ReplyPicker owns the button and whether the popover is open; Texts owns the search and draws the
 * loading, failed, empty and grouped states. The texts come in already shaped as ReadyText, so one
 * picker can serve different sources.
 */
import { ActionIcon, Loader, Popover } from '@mantine/core';
import type { TablerIcon } from '@tabler/icons-react';
import { useState } from 'react';
import { usePopoverLayer } from '@/kit/dialogs/layers';
import { SearchField } from '@/kit/fields/SearchField';
import { ListFailure } from '@/kit/pickers/ListFailure';
import type { QueryLike } from '@/shared/queryLike';
import { matchesSearch } from '@/shared/text';
import { groupReplies, type ReadyText, type ReplyHeadings } from '../rules/replyGroups';
import styles from './Inbox.module.css';

type Props = {
  label: string;
  icon: TablerIcon;
  /**
   * Consulted just for whether the data is there or has failed. Its rows are not read, hence
   * unknown; what is shown comes from texts.
   */
  query: QueryLike<readonly unknown[]>;
  texts: readonly ReadyText[];
  headings: ReplyHeadings;
  placeholder: string;
  /** Where there is none at all, and where none fits. */
  emptyTexts: [none: string, notFound: string];
  onOpen?: () => void;
  onPick: (content: string) => void;
};

/** Ready texts by their category, two taps away from the message. */
export function ReplyPicker({ label, icon: Icon, onOpen, onPick, ...list }: Props) {
  const [opened, setOpened] = useState(false);
  const layer = usePopoverLayer();
  return (
    <Popover {...layer} opened={opened} onChange={setOpened} position="top-start" width={320} trapFocus>
      <Popover.Target>
        <ActionIcon
          aria-label={label}
          title={label}
          size={40}
          onClick={() => {
            onOpen?.();
            setOpened(!opened);
          }}
        >
          <Icon size={22} aria-hidden />
        </ActionIcon>
      </Popover.Target>
      <Popover.Dropdown p="xs">
        <Texts
          {...list}
          onPick={(content) => {
            // Closes first and then passes the content on, so one opening gives one text.
            setOpened(false);
            onPick(content);
          }}
        />
      </Popover.Dropdown>
    </Popover>
  );
}

function Texts({
  query,
  texts,
  headings,
  placeholder,
  emptyTexts,
  onPick,
}: Omit<Props, 'label' | 'icon' | 'onOpen'>) {
  // Lives here and not in ReplyPicker, so typing redraws the list without the button.
  const [search, setSearch] = useState('');
  // Tests for undefined and not for emptiness: an empty result must go on to its own message
  // below. Data that is already there also stays visible when a later refresh fails.
  if (query.data === undefined) return query.isError ? <ListFailure query={query} /> : <Loader size="sm" />;
  // A text fits by its name or its content. Filtering comes before grouping, so the groups are
  // built from the matches alone. When nothing is left, the unfiltered texts decide the message:
  // no texts at all gives the first of emptyTexts, five texts of which none fits gives the second.
  const found = texts.filter(({ name, content }) => matchesSearch([name, content], search));
  return (
    <div className={styles.picker}>
      <SearchField value={search} onChange={setSearch} placeholder={placeholder} />
      <div className={styles.replies}>
        {found.length === 0 && <p>{emptyTexts[texts.length === 0 ? 0 : 1]}</p>}
        {groupReplies(found, headings).map(({ heading, members }) => (
          <section key={heading} aria-label={heading}>
            <h3>{heading}</h3>
            {members.map(({ id, name, content }) => (
              <button key={id} type="button" title={content} onClick={() => onPick(content)}>
                {name}
                <small>{content}</small>
              </button>
            ))}
          </section>
        ))}
      </div>
    </div>
  );
}
