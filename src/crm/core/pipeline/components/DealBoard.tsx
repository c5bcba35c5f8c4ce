/*
 * Draws the deals in one column per stage and lets a card be dragged from one to another.
 * Draggables carry the deal's id and droppables the stage's, so a drop yields just the two ids
 * that onMove needs; the board itself changes no deal and shows the new place once the caller
 * passes new deals. The card being dragged is kept in state and drawn a second time in an overlay.
 * Since dragging causes many redraws, the columns, the card lists and the grips are memoized, and
 * their props must keep their identity.
 */
import {
  type Announcements,
  type CollisionDetection,
  closestCenter,
  DndContext,
  type DragEndEvent,
  DragOverlay,
  type DragStartEvent,
  KeyboardSensor,
  PointerSensor,
  pointerWithin,
  useDraggable,
  useDroppable,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { ActionIcon } from '@mantine/core';
import { IconGripVertical } from '@tabler/icons-react';
import { memo, useMemo, useState } from 'react';
import { VirtualList } from '@/kit/lists/VirtualList';
import type { CrmStage } from '../../data/catalogs';
import { byStage, type Deal } from '../rules/deals';
import { toNextColumn } from './boardKeys';
import styles from './DealBoard.module.css';
import { DealCard } from './DealCard';

type Props = {
  stages: readonly CrmStage[];
  deals: readonly Deal[];
  /**
   * Called for a drop on any column, the one the card came from included.
   */
  onMove: (id: string, stageId: string) => void;
};

const CARD_HEIGHT = 158;
/**
 * A drag begins after 4 pixels of movement, so a plain click on the grip does not start one. These
 * option objects stand outside the component to stay the same from one render to the next.
 */
const pointer = { activationConstraint: { distance: 4 } };
const keyboard = { coordinateGetter: toNextColumn };
/** Columns lie beside each other: only sideways is there more to reach. */
const autoScroll = { threshold: { x: 0.18, y: 0 }, acceleration: 5 };
/** Dropped beside all columns, a card stays where it was; the keyboard always stands on one. */
const findColumn: CollisionDetection = (drag) =>
  drag.pointerCoordinates ? pointerWithin(drag) : closestCenter(drag);
const instructions = {
  draggable:
    'Para mover a oportunidade, pressione espaço, escolha o estágio com as setas e pressione espaço de novo. Esc cancela.',
};

/** One column a stage. A card is taken by its grip, with mouse, finger or keyboard. */
export function DealBoard({ stages, deals, onMove }: Props) {
  const [taken, setTaken] = useState<Deal | null>(null);
  const sensors = useSensors(useSensor(PointerSensor, pointer), useSensor(KeyboardSensor, keyboard));
  // Taking and dropping a card redraws the board through its state. Keeping the same arrays
  // meanwhile lets the memoized Cards skip that.
  const columns = useMemo(() => byStage(deals, stages), [deals, stages]);
  // Replaces the library's English texts for screen readers. Ids are turned into stage names,
  // hence the dependency on stages. Beside all columns onDragOver yields null, which announces
  // nothing; the type does not allow for null, so the cast is needed.
  const accessibility = useMemo(() => {
    const stageOf = (id: unknown) => stages.find((stage) => stage.id === id)?.name;
    const announcements: Announcements = {
      onDragStart: () => 'Oportunidade selecionada.',
      onDragOver: ({ over }) => over && stageOf(over.id),
      onDragEnd: ({ over }) => (over ? `Oportunidade em ${stageOf(over.id)}.` : 'Oportunidade não movida.'),
      onDragCancel: () => 'Movimento cancelado.',
    } as Announcements;
    return { announcements, screenReaderInstructions: instructions };
  }, [stages]);

  // A deal that has left the list in the meantime gives null, and the overlay then stays empty.
  const take = ({ active }: DragStartEvent) => setTaken(deals.find(({ id }) => id === active.id) ?? null);
  // The overlay is cleared in either case, while onMove needs a column under the card. The
  // library's ids may be numbers, hence the conversion to strings.
  function drop({ active, over }: DragEndEvent) {
    setTaken(null);
    if (over) onMove(String(active.id), String(over.id));
  }

  // The overlay lies outside the columns, so the moving card is not bound to their scrolling
  // lists. Without a drop animation it vanishes at once instead of gliding back to the old place.
  // Looking up a column without a check rests on byStage holding an entry for every stage, the
  // empty ones too.
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={findColumn}
      autoScroll={autoScroll}
      accessibility={accessibility}
      onDragStart={take}
      onDragEnd={drop}
      onDragCancel={() => setTaken(null)}
    >
      <div className={styles.board} data-dragging={taken ? true : undefined}>
        {stages.map((stage) => (
          <Column key={stage.id} stage={stage} deals={columns.get(stage.id)!} />
        ))}
      </div>
      <DragOverlay dropAnimation={null}>
        {taken && (
          <div className={styles.taken}>
            <DealCard deal={taken} />
          </div>
        )}
      </DragOverlay>
    </DndContext>
  );
}

/**
 * The stage's id is what findColumn's result and the drop report as over.id. isOver changes as a
 * card passes, which redraws this component but not the Cards in it.
 */
function Column({ stage, deals }: { stage: CrmStage; deals: readonly Deal[] }) {
  const { setNodeRef, isOver } = useDroppable({ id: stage.id });
  return (
    <section
      ref={setNodeRef}
      className={styles.column}
      data-over={isOver || undefined}
      aria-label={stage.name}
    >
      <h2 className={styles.head}>
        <span className={styles.dot} style={{ background: stage.color }} aria-hidden />
        <span className={styles.name}>{stage.name}</span>
        <span className={styles.count}>{deals.length}</span>
      </h2>
      <Cards deals={deals} label={`Oportunidades em ${stage.name}`} />
    </section>
  );
}

/** Apart from its column, which is drawn anew whenever a card passes over it. */
const Cards = memo(function Cards({ deals, label }: { deals: readonly Deal[]; label: string }) {
  return (
    <VirtualList
      items={deals}
      itemKey={idOf}
      renderItem={renderCard}
      estimatedHeight={CARD_HEIGHT}
      gap={8}
      height="var(--cards-height)"
      label={label}
    />
  );
});
/**
 * Both functions stand at module level, so the list gets the same ones on every render.
 */
const idOf = ({ id }: Deal) => id;
const renderCard = (deal: Deal) => <DraggableCard deal={deal} />;

/**
 * The outer element is what gets measured and marked as taken, but the listeners sit on the grip
 * alone. The rest of the card stays free for scrolling and for the click that opens the deal.
 */
function DraggableCard({ deal }: { deal: Deal }) {
  const { attributes, listeners, setNodeRef, setActivatorNodeRef, isDragging } = useDraggable({
    id: deal.id,
  });
  const { title } = deal;
  // DealCard is memoized and compares the grip by identity; a new element on each render would
  // redraw the card throughout every drag. Stopping the click keeps the grip from opening the
  // deal. Of the attributes only the description is taken, as ActionIcon is already a button.
  const grip = useMemo(
    () => (
      <ActionIcon
        ref={setActivatorNodeRef}
        size="md"
        className={styles.grip}
        {...listeners}
        aria-label={`Mover ${title}`}
        aria-describedby={attributes['aria-describedby']}
        onClick={(event) => event.stopPropagation()}
      >
        <IconGripVertical size={18} aria-hidden />
      </ActionIcon>
    ),
    [setActivatorNodeRef, listeners, title, attributes['aria-describedby']],
  );
  return (
    <div ref={setNodeRef} data-taken={isDragging || undefined} className={styles.place}>
      <DealCard deal={deal} grip={grip} />
    </div>
  );
}
