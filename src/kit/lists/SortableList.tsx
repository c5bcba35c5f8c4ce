/*
 * Draws a list whose rows can be dragged to another place, by pointer or by keyboard. It does not
 * hold the order itself: a drop is reported through `onMove`, and the rows change places for good
 * only when the caller passes reordered items. During a drag each row reads the shared drag
 * context and works out how far to shift, so the items stay as they are until the drop.
 */
import {
  type Announcements,
  closestCenter,
  DndContext,
  KeyboardSensor,
  PointerSensor,
  useDndContext,
  useDraggable,
  useDroppable,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { IconGripVertical } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { toNextRow } from './rowSteps';
import styles from './SortableList.module.css';

type Props<Item> = {
  label: string;
  items: readonly Item[];
  itemKey: (item: Item) => string;
  /** Told to screen readers while an item is moved. */
  nameOf: (item: Item) => string;
  /** Put the grip into the card: only there does a drag begin, so that the page still scrolls. */
  renderItem: (item: Item, grip: ReactNode) => ReactNode;
  /** From one place to another, counted from 0. */
  onMove: (from: number, to: number) => void;
};

/** A list whose order is the user's: dragged by its grips, or moved with the keyboard. */
export function SortableList<Item>({ label, items, itemKey, nameOf, renderItem, onMove }: Props<Item>) {
  // A pointer must travel 8 pixels before a drag begins, so a plain press on the grip moves
  // nothing.
  const sensors = useSensors(
    useSensor(PointerSensor, { activationConstraint: { distance: 8 } }),
    useSensor(KeyboardSensor, { coordinateGetter: toNextRow }),
  );
  // Gives -1 for an undefined id or one no longer in the list; the callers below rely on that.
  const placeOf = (id: string | number | undefined) => items.findIndex((item) => itemKey(item) === id);
  const wordsOf = (id: string | number) => {
    const item = items[placeOf(id)];
    return item ? nameOf(item) : '';
  };
  // Places are counted from 0 in code but spoken from 1: the row at index 2 of 5 is told as
  // "Posição 3 de 5."
  const announcements: Announcements = {
    onDragStart: ({ active }) => `${wordsOf(active.id)} foi pego.`,
    onDragOver: ({ over }) => (over ? `Posição ${placeOf(over.id) + 1} de ${items.length}.` : undefined),
    onDragEnd: ({ active, over }) =>
      over ? `${wordsOf(active.id)} está na posição ${placeOf(over.id) + 1}.` : 'Nada foi alterado.',
    onDragCancel: () => 'Movimento cancelado.',
  };
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      accessibility={{ announcements, screenReaderInstructions: { draggable: INSTRUCTIONS } }}
      onDragEnd={({ active, over }) => {
        const [from, to] = [placeOf(active.id), placeOf(over?.id)];
        // Dropped over nothing, `to` is -1, and dropped on itself, both are equal; neither is
        // reported. The first row dropped on the third calls `onMove(0, 2)`.
        if (from >= 0 && to >= 0 && from !== to) onMove(from, to);
      }}
    >
      <ul className={styles.list} aria-label={label}>
        {items.map((item, place) => (
          <Row key={itemKey(item)} id={itemKey(item)} place={place} placeOf={placeOf}>
            {(grip) => renderItem(item, grip)}
          </Row>
        ))}
      </ul>
    </DndContext>
  );
}

const INSTRUCTIONS =
  'Pressione espaço para pegar o item, use as setas para mudá-lo de posição, espaço para soltar e Esc para cancelar.';

type RowProps = {
  id: string;
  place: number;
  placeOf: (id: string | number | undefined) => number;
  children: (grip: ReactNode) => ReactNode;
};

function Row({ id, place, placeOf, children }: RowProps) {
  const { active, over } = useDndContext();
  const drop = useDroppable({ id });
  const drag = useDraggable({ id });
  const isDragged = active?.id === id;
  const [from, to] = [placeOf(active?.id), placeOf(over?.id)];
  // Taken from the dragged row, not this one, since the room to be made is that row's height. It
  // is 0 as long as nothing has been measured.
  const height = active?.rect.current.initial?.height ?? 0;
  // Dragging row 1 over row 3 shifts rows 2 and 3 up by the height; dragging row 3 over row 1
  // shifts rows 1 and 2 down. The others stay at 0. The dragged row follows the vertical movement
  // only.
  let shift = 0;
  if (isDragged) shift = drag.transform?.y ?? 0;
  // Those in between make room for the one that comes.
  else if (active && over && from < place && place <= to) shift = -height;
  else if (active && over && to <= place && place < from) shift = height;
  return (
    <li
      ref={(element) => {
        // The same element is both what is dragged and where others are dropped, under one id, so
        // `over` can be the dragged row itself.
        drop.setNodeRef(element);
        drag.setNodeRef(element);
      }}
      className={styles.row}
      data-dragged={isDragged || undefined}
      data-sorting={active !== null || undefined}
      style={shift ? { transform: `translateY(${shift}px)` } : undefined}
    >
      {children(
        <button
          type="button"
          ref={drag.setActivatorNodeRef}
          {...drag.attributes}
          {...drag.listeners}
          className={styles.grip}
          aria-label="Arrastar para reordenar"
        >
          <IconGripVertical size={20} aria-hidden />
        </button>,
      )}
    </li>
  );
}
