/*
 * Draws a list of options that is worked by keys or pointer, with a search field when it is long
 * enough to need one. Typed text goes through a deferred copy into `useFoundOptions`, and what
 * comes back feeds the virtualizer, which draws only the rows in view and a few around them. Arrow
 * keys move no focus: it stays in the search field or on the list box, while `activeIndex` marks
 * the row that Enter would pick. The choice itself belongs to the caller, who gets the option
 * through `onPick` and passes `selected` back.
 */
import { Loader, TextInput } from '@mantine/core';
import { IconCheck, IconSearch } from '@tabler/icons-react';
import { useVirtualizer } from '@tanstack/react-virtual';
import {
  type KeyboardEvent,
  type ReactNode,
  useDeferredValue,
  useEffect,
  useId,
  useRef,
  useState,
} from 'react';
import styles from './picker.module.css';
import { type OptionSearch, type PickerOption, useFoundOptions } from './pickerOptions';

/** With fewer options a search field is only in the way. */
const FEWEST_TO_SEARCH = 8;

type Props = {
  label: string;
  options: readonly PickerOption[];
  search?: OptionSearch;
  /** `options` are still on their way. */
  isLoading?: boolean;
  selected: readonly string[];
  /**
   * Only tells assistive technology; whether a second pick adds or replaces is up to `onPick`.
   */
  multiple?: boolean;
  /**
   * Gets no disabled option: click and Enter both check for that first.
   */
  onPick: (option: PickerOption) => void;
  emptyText?: ReactNode;
  /** With it even a short list can be searched. */
  searchPlaceholder?: string;
  inSheet: boolean;
  foot?: ReactNode;
};

/** Search field and options of the pickers, the same in the dropdown and in the sheet. */
export function PickerPanel({
  label,
  options,
  search,
  isLoading = false,
  selected,
  multiple,
  onPick,
  emptyText = 'Nada encontrado',
  searchPlaceholder,
  inSheet,
  foot,
}: Props) {
  const [text, setText] = useState('');
  const deferredText = useDeferredValue(text);
  const found = useFoundOptions(options, search, deferredText);
  // Starts at the first selected option, so that the list opens where the choice is; findIndex
  // gives -1 when it isn't there, which becomes 0.
  const [activeIndex, setActiveIndex] = useState(() =>
    Math.max(
      0,
      options.findIndex((option) => option.value === selected[0]),
    ),
  );
  // A list that shrank can leave `activeIndex` beyond its end: 12 with five options found becomes
  // 4. With none found it is -1, which names no row and picks nothing.
  const active = Math.min(activeIndex, found.options.length - 1);
  const listId = useId();
  const box = useRef<HTMLDivElement>(null);
  const chosen = new Set(selected);
  // Nobody knows yet how long the list will be, and typing may begin before it is there.
  const [openedEarly] = useState(isLoading);
  // Counts the given options, not the found ones, or the search field would vanish as soon as
  // typing narrowed the list below eight.
  const isLong = Boolean(search) || openedEarly || options.length >= FEWEST_TO_SEARCH;
  const canSearch = isLong || Boolean(searchPlaceholder);
  // A keyboard that comes up by itself would only cover a short list.
  const startsInSearch = isLong || (canSearch && !inSheet);
  const virtualizer = useVirtualizer({
    count: found.options.length,
    getScrollElement: () => box.current,
    estimateSize: (index) => (found.options[index]?.description ? 58 : 46),
    // Measured heights and React's keys go by value, so two options with the same value would be
    // mixed up.
    getItemKey: (index) => found.options[index]!.value,
    paddingStart: 4,
    paddingEnd: 4,
    overscan: 8,
    initialOffset: active > 4 ? active * 46 : 0,
  });

  function moveTo(index: number) {
    // With 20 found and row 15 active, PageDown asks for 23 and gets 19.
    const next = Math.max(0, Math.min(index, found.options.length - 1));
    setActiveIndex(next);
    // Needed for more than sight: a row far out of view is not in the document, and
    // `aria-activedescendant` would point at nothing.
    virtualizer.scrollToIndex(next);
  }

  function pickActive() {
    const option = found.options[active];
    if (option && !option.disabled) onPick(option);
  }

  // The list follows the typed text a moment later: an Enter before that is meant for what is still to come.
  const isBehind = isLoading || found.isLoading || text !== deferredText;
  const [isEntered, setIsEntered] = useState(false);
  // Runs after every render, without a dependency list, so that `pickActive` sees the list and the
  // active row of that render. The flag goes down before the pick, so one Enter picks once.
  useEffect(() => {
    if (!isEntered || isBehind) return;
    setIsEntered(false);
    pickActive();
  });

  // Space picks only when the list box itself has the focus; in the search field it must stay a
  // typed character.
  function handleKeyDown(event: KeyboardEvent) {
    const moves: Record<string, number> = {
      ArrowDown: active + 1,
      ArrowUp: active - 1,
      PageDown: active + 8,
      PageUp: active - 8,
    };
    const target = moves[event.key];
    // Compared with undefined because 0 is a real target: ArrowUp from row 1.
    if (target !== undefined) {
      event.preventDefault();
      moveTo(target);
    } else if (event.key === 'Enter' || (event.key === ' ' && event.target === box.current)) {
      // Enter must not reach the form around the field.
      event.preventDefault();
      if (isBehind) setIsEntered(true);
      else pickActive();
    }
  }

  const listProps = {
    'aria-activedescendant': active >= 0 ? `${listId}-${active}` : undefined,
    onKeyDown: handleKeyDown,
  };

  return (
    // Typing in the search is no change of the form that the field stands in.
    <div
      className={`${styles.panel} ${inSheet ? styles.sheet : ''}`}
      onChange={(event) => event.stopPropagation()}
    >
      {canSearch && (
        <div className={styles.search}>
          <TextInput
            data-autofocus={startsInSearch || undefined}
            value={text}
            onChange={(event) => {
              setText(event.currentTarget.value);
              // More letters call off a waiting Enter, which was meant for the earlier text.
              setIsEntered(false);
              // The old position would mean another option in the new list, so it starts over at
              // the first.
              setActiveIndex(0);
              virtualizer.scrollToOffset(0);
            }}
            placeholder={searchPlaceholder ?? 'Buscar'}
            aria-label={`Buscar em ${label}`}
            role="combobox"
            aria-expanded
            aria-controls={listId}
            aria-autocomplete="list"
            autoComplete="off"
            leftSection={<IconSearch size={18} aria-hidden />}
            rightSection={found.isLoading || isLoading ? <Loader size={18} aria-hidden /> : null}
            {...listProps}
          />
        </div>
      )}
      <div
        ref={box}
        id={listId}
        className={styles.options}
        data-loading={isLoading || undefined}
        role="listbox"
        aria-label={label}
        aria-multiselectable={multiple || undefined}
        tabIndex={canSearch ? -1 : 0}
        data-autofocus={startsInSearch ? undefined : true}
        {...(canSearch ? {} : listProps)}
      >
        <div style={{ position: 'relative', height: virtualizer.getTotalSize() }} role="presentation">
          {virtualizer.getVirtualItems().map((row) => {
            const option = found.options[row.index]!;
            return (
              // biome-ignore lint/a11y/useKeyWithClickEvents: the keys are handled where the focus stays
              <div
                key={row.key}
                id={`${listId}-${row.index}`}
                ref={virtualizer.measureElement}
                data-index={row.index}
                data-active={row.index === active || undefined}
                className={styles.option}
                style={{ transform: `translateY(${row.start}px)` }}
                role="option"
                tabIndex={-1}
                aria-selected={chosen.has(option.value)}
                aria-disabled={option.disabled || undefined}
                aria-setsize={found.options.length}
                aria-posinset={row.index + 1}
                onPointerMove={() => row.index !== active && setActiveIndex(row.index)}
                onClick={() => !option.disabled && onPick(option)}
              >
                {option.color && <span className={styles.dot} style={{ background: option.color }} />}
                <span className={styles.text}>
                  {option.label}
                  {option.description && <span className={styles.description}>{option.description}</span>}
                </span>
                {chosen.has(option.value) && <IconCheck size={18} aria-hidden />}
              </div>
            );
          })}
        </div>
        {found.options.length === 0 && (
          <div className={styles.note} role="status">
            {found.error ?? (found.isLoading || isLoading ? 'Buscando…' : emptyText)}
          </div>
        )}
      </div>
      {foot}
    </div>
  );
}
