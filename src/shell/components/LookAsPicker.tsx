/*
 * Shows a button that opens a searchable list of people in groups, headed by a way back while
 * somebody is looked at. Typing narrows the groups at each drawing. A choice closes the list,
 * passes `mayLeave` and only then reaches the caller, as `onLeave` or `onChoose`. Who is looked at
 * is not kept here: it comes back in through `isLooking` and `chosen`.
 */
import { Button, Combobox, useCombobox } from '@mantine/core';
import { IconChevronDown, IconLogout2, type TablerIcon } from '@tabler/icons-react';
import { useState } from 'react';
import { mayLeave } from '@/kit/dialogs/mayLeave';
import { matchesSearch } from '@/shared/text';
import styles from './LookAsPicker.module.css';

/**
 * Shares one set of option values with the people, so nobody's `value` may be this word: choosing
 * them would leave instead.
 */
const LEAVE = 'voltar';

/**
 * `keywords` are searched but not shown, `details` are shown but not searched. What should be
 * found by its details must be given in both.
 */
type Person = { value: string; name: string; details?: string; keywords?: readonly (string | null)[] };

type Props = {
  trigger: { icon: TablerIcon; text: string; label?: string; title?: string };
  /** Somebody is looked at; the list then begins with the way back. */
  isLooking: boolean;
  leaveLabel: string;
  onLeave: () => void;
  /**
   * Labels serve as React keys, so they must differ between groups, as must the values within a
   * group.
   */
  groups: readonly { label: string; icon?: TablerIcon; people: readonly Person[] }[];
  onChoose: (value: string) => void;
  /** The one who is looked at. */
  chosen?: string;
  searchPlaceholder: string;
  searchLabel: string;
  emptyText: string;
  onOpen?: () => void;
  /** In a page, where its text has room on a phone, too. */
  isInPage?: boolean;
};

/** Chooses through whose eyes an administrator looks at the app or at a part of it. */
export function LookAsPicker({ trigger, isLooking, groups, chosen, ...props }: Props) {
  const [search, setSearch] = useState('');
  // The callbacks run only at opening and closing, when `combobox` has long been assigned, so they
  // may name it within its own options.
  const combobox = useCombobox({
    // The next opening begins with the full list again.
    onDropdownClose: () => setSearch(''),
    onDropdownOpen: () => {
      props.onOpen?.();
      combobox.focusSearchInput();
    },
  });
  // Name and keywords are searched as one record, so "ana 123" finds an Ana with the keyword
  // "12345". An empty search keeps everybody. Groups without people are dropped together with
  // their headings; the way back belongs to no group and stays whatever is typed.
  const found = groups
    .map((group) => ({
      ...group,
      people: group.people.filter(({ name, keywords = [] }) => matchesSearch([name, ...keywords], search)),
    }))
    .filter(({ people }) => people.length > 0);

  // The list closes before the question is asked, so the two do not lie over each other. After a
  // no, the caller hears nothing and the selection stays as it was.
  async function choose(value: string) {
    combobox.closeDropdown();
    if (!(await mayLeave())) return;
    if (value === LEAVE) props.onLeave();
    else props.onChoose(value);
  }

  return (
    <Combobox store={combobox} onOptionSubmit={choose} position="bottom-end" width={320} withinPortal>
      <Combobox.Target targetType="button">
        <Button
          size="sm"
          variant={isLooking ? 'filled' : 'default'}
          title={trigger.title}
          aria-label={trigger.label ?? trigger.text}
          className={styles.trigger}
          data-in-page={props.isInPage || undefined}
          onClick={() => combobox.toggleDropdown()}
        >
          <trigger.icon size={18} aria-hidden />
          <span className={styles.triggerText}>{trigger.text}</span>
          <IconChevronDown size={14} className={styles.chevron} aria-hidden />
        </Button>
      </Combobox.Target>
      <Combobox.Dropdown>
        <Combobox.Search
          value={search}
          onChange={(event) => setSearch(event.currentTarget.value)}
          placeholder={props.searchPlaceholder}
          aria-label={props.searchLabel}
        />
        <Combobox.Options mah={360} className={styles.options}>
          {isLooking && (
            <Combobox.Option value={LEAVE} className={styles.end}>
              <IconLogout2 size={18} aria-hidden /> {props.leaveLabel}
            </Combobox.Option>
          )}
          {found.map(({ label, icon: Icon, people }) => (
            <Combobox.Group key={label} label={label}>
              {people.map(({ value, name, details }) => (
                <Combobox.Option key={value} value={value} active={value === chosen}>
                  <span className={styles.person}>
                    {Icon && <Icon size={18} aria-hidden />}
                    <span>
                      <span className={styles.name}>{name}</span>
                      <span className={styles.details}>{details}</span>
                    </span>
                  </span>
                </Combobox.Option>
              ))}
            </Combobox.Group>
          ))}
          {found.length === 0 && <Combobox.Empty>{props.emptyText}</Combobox.Empty>}
        </Combobox.Options>
      </Combobox.Dropdown>
    </Combobox>
  );
}
