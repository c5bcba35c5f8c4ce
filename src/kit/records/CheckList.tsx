/*
 * Draws a search field, removable chips for the chosen ids and a scrolling list of checkboxes. The
 * selection, the search text and the items all come from the caller, and a tick goes back to it by
 * id through `toggle`. The search text is only shown and reported here, so the caller has to pass
 * `items` already narrowed by it. Chips are drawn from `selected` and rows from `items`, which is
 * why a chosen item can have a chip and no row.
 */
import { Checkbox, Pill } from '@mantine/core';
import type { ReactNode } from 'react';
import type { QueryLike } from '@/shared/queryLike';
import { useMarkChanged } from '../dialogs/formChanges';
import { SearchField } from '../fields/SearchField';
import { VirtualList } from '../lists/VirtualList';
import { ListFailure } from '../pickers/ListFailure';
import { stateOfQuery } from '../pickers/useOptions';
import styles from './CheckList.module.css';

type CheckItem = { id: string; label: ReactNode; note?: ReactNode };

type Props = {
  label: string;
  items: readonly CheckItem[];
  selected: readonly string[];
  onToggle: (id: string) => void;
  search: string;
  onSearchChange: (text: string) => void;
  placeholder: string;
  emptyText: ReactNode;
  /** What the items are read with. */
  query?: QueryLike<unknown>;
  /** Names the chosen ones above the list, also those that the search hides. */
  chipOf?: (id: string) => ReactNode;
  /** More fields under a ticked item. */
  details?: (id: string) => ReactNode;
  /** Chosen items stand before the others. */
  selectedFirst?: boolean;
};

/**
 * Upper limit of the list's height. Below it a list gets 48 for each row, and 60 more for each
 * chosen item when `details` is given: without details, six rows take 288, while seven would take
 * 336 and are held at 300.
 */
const HEIGHT = 300;

/** Ticks several of many, with everything chosen in sight; stays quick with ten thousand items. */
export function CheckList({
  label,
  items,
  selected,
  onToggle,
  search,
  onSearchChange,
  placeholder,
  emptyText,
  query,
  chipOf,
  details,
  selectedFirst,
}: Props) {
  const markChanged = useMarkChanged();
  const { isLoading, failed } = stateOfQuery(query);
  const ticked = new Set(selected);
  // Stays empty when `selectedFirst` is off or no item in `items` is ticked; the order of `items`
  // is then left as it came. With a, b, c and only c ticked, the rows become c, a, b, so each
  // group keeps its own order.
  const first = selectedFirst ? items.filter(({ id }) => ticked.has(id)) : [];
  const rows = first.length > 0 ? [...first, ...items.filter(({ id }) => !ticked.has(id))] : items;

  function toggle(id: string) {
    markChanged();
    onToggle(id);
  }

  // The divider stands above the row whose index equals the number of ticked rows in front: with
  // two of five chosen, above the third. It is missing when none stands in front, and when all
  // rows are ticked, since no row then has that index.
  return (
    <>
      <SearchField value={search} onChange={onSearchChange} label={placeholder} />
      {chipOf && selected.length > 0 && (
        <div className={styles.chips}>
          {selected.map((id) => (
            <Pill key={id} size="lg" withRemoveButton onRemove={() => toggle(id)}>
              {chipOf(id)}
            </Pill>
          ))}
        </div>
      )}
      <div className={styles.box}>
        {rows.length === 0 ? (
          <p className={styles.note}>
            {failed ? <ListFailure query={failed} /> : isLoading ? 'Buscando…' : emptyText}
          </p>
        ) : (
          <VirtualList
            label={label}
            items={rows}
            itemKey={(item) => item.id}
            height={Math.min(HEIGHT, rows.length * 48 + (details ? selected.length * 60 : 0))}
            estimatedHeight={45}
            renderItem={({ id, label: name, note }, index) => (
              <div className={styles.row} data-ticked={ticked.has(id) || undefined}>
                {index > 0 && index === first.length && <div className={styles.divider}>Disponíveis</div>}
                <Checkbox
                  size="sm"
                  radius="xs"
                  label={name}
                  description={note}
                  checked={ticked.has(id)}
                  onChange={() => toggle(id)}
                />
                {details && ticked.has(id) && <div className={styles.details}>{details(id)}</div>}
              </div>
            )}
          />
        )}
      </div>
    </>
  );
}
