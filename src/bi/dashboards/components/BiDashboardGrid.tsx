/*
 * Lays out the widgets of a dashboard, as a grid to drag and resize in or, on a phone, as a plain
 * stack. A drop, a resize and a click on a step button all end in `place`, which shows the new
 * position at once and queues its save. Until that save has ended, `placeOf` prefers the unsaved
 * position to the one in the record, and everything drawn here asks `placeOf`. So a failed save
 * needs no undoing: once the unsaved position is dropped, the record shows through again.
 */
import { ActionIcon } from '@mantine/core';
import {
  IconArrowsMove,
  IconChevronDown,
  IconChevronLeft,
  IconChevronRight,
  IconChevronUp,
  IconColumnInsertRight,
  IconColumnRemove,
  IconRowInsertBottom,
  IconRowRemove,
} from '@tabler/icons-react';
import { useRef, useState } from 'react';
import { GridLayout, getCompactor, type LayoutItem, useContainerWidth } from 'react-grid-layout';
import 'react-grid-layout/css/styles.css';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { biGridColumns, biGridGap, biGridRowHeight, heightOf, moved, resized } from '../rules/grid';
import type { BiParameterValues } from '../rules/parameters';
import type { BiWidgetPosition, BiWidgetRecord } from '../rules/records';
import styles from './BiDashboardGrid.module.css';
import { BiWidget } from './BiWidget';

type Props = {
  widgets: readonly BiWidgetRecord[];
  parameterValues: BiParameterValues;
  isEditing: boolean;
  /** Rejects where the place was not saved: the widget then goes back. */
  onUpdatePosition: (id: string, position: BiWidgetPosition) => Promise<unknown>;
  onEdit: (widget: BiWidgetRecord) => void;
  onDelete: (id: string) => void;
};

/** Widgets may lie over each other: nobody's place changes but that of the one in hand. */
const asPlaced = getCompactor(null, true);

export function BiDashboardGrid({
  widgets,
  parameterValues,
  isEditing,
  onUpdatePosition,
  onEdit,
  onDelete,
}: Props) {
  const { placeOf, place } = usePlaces(onUpdatePosition);
  // The grid reckons in pixels and is drawn only once `mounted` says that the width is there.
  // These hooks stand above the return for phones because React needs the same hooks in each
  // render.
  const { width, containerRef, mounted } = useContainerWidth();
  const isPhone = useIsPhone();
  // Stack and grid share this card and differ only in where they put it. The height is passed in,
  // as both reckon it from the rows of the current place.
  const cardOf = (widget: BiWidgetRecord, height: number) => (
    <BiWidget
      widget={widget}
      parameterValues={parameterValues}
      isEditing={isEditing}
      height={height}
      onEdit={() => onEdit(widget)}
      onDelete={() => onDelete(widget.id)}
    />
  );

  // Twelve columns on a phone would leave a figure no room: there the widgets follow each other.
  if (isPhone) {
    // Reading order: by row, then by column within a row. Places (6,0), (0,4) and (0,0) as (x,y)
    // come out as (0,0), (6,0), (0,4). `toSorted` copies, so the list in the props keeps its
    // order.
    const inOrder = widgets.toSorted((a, b) => placeOf(a).y - placeOf(b).y || placeOf(a).x - placeOf(b).x);
    return (
      <div className={styles.stack}>
        {inOrder.map((widget) => {
          const height = heightOf(placeOf(widget).h);
          return (
            <div key={widget.id} style={{ height }} data-half={widget.type === 'kpi' || undefined}>
              {cardOf(widget, height)}
            </div>
          );
        })}
      </div>
    );
  }

  // Only the item in hand is read from what the grid reports. Its four sides are picked one by
  // one, since a layout item also carries its id and its minimum sizes, which don't belong in a
  // stored position. A widget that has left the list meanwhile saves nothing.
  const settle = (_layout: unknown, _before: unknown, after: LayoutItem | null) => {
    const widget = widgets.find(({ id }) => id === after?.i);
    if (widget && after) place(widget, { x: after.x, y: after.y, w: after.w, h: after.h });
  };
  return (
    <div ref={containerRef} className={styles.grid} data-editing={isEditing || undefined}>
      {mounted && (
        <GridLayout
          width={width}
          layout={widgets.map((widget) => ({ i: widget.id, minW: 2, minH: 2, ...placeOf(widget) }))}
          compactor={asPlaced}
          gridConfig={{
            cols: biGridColumns,
            rowHeight: biGridRowHeight,
            margin: [biGridGap, biGridGap],
            containerPadding: [0, 0],
          }}
          dragConfig={{ enabled: isEditing, handle: `.${styles.grip}`, threshold: 8 }}
          resizeConfig={{ enabled: isEditing, handles: ['se'] }}
          onDragStop={settle}
          onResizeStop={settle}
        >
          {widgets.map((widget) => {
            const position = placeOf(widget);
            return (
              <div key={widget.id} className={styles.item}>
                {cardOf(widget, heightOf(position.h))}
                {isEditing && (
                  <Steps name={widget.name} position={position} onChange={(next) => place(widget, next)} />
                )}
              </div>
            );
          })}
        </GridLayout>
      )}
    </div>
  );
}

/** What was dropped stays there while it is saved, and each step counts from what is seen. */
function usePlaces(save: Props['onUpdatePosition']) {
  // Positions by widget id whose save has not ended yet; empty while nothing is under way.
  const [unsaved, setUnsaved] = useState<{ [id: string]: BiWidgetPosition }>({});
  // In the order of the hand: an earlier place must not arrive last.
  const queue = useRef<Promise<unknown>>(Promise.resolve());
  const placeOf = (widget: BiWidgetRecord) => unsaved[widget.id] ?? widget.position;

  function place(widget: BiWidgetRecord, position: BiWidgetPosition) {
    const before = placeOf(widget);
    // A widget dropped where it was taken up causes no write.
    if ((['x', 'y', 'w', 'h'] as const).every((side) => before[side] === position[side])) return;
    setUnsaved((all) => ({ ...all, [widget.id]: position }));
    // Runs after a success as after a failure; either way the widget is drawn from its record
    // again.
    const forget = () =>
      setUnsaved((all) => {
        // Compared by identity, not by numbers: if a widget goes to x 2 and then to x 3 before the
        // first save ends, that save finds the later object here and leaves it. Otherwise the
        // widget would jump back while its second save is still waiting.
        if (all[widget.id] !== position) return all;
        const { [widget.id]: _saved, ...others } = all;
        return others;
      });
    // One queue serves all widgets, and each save starts when the one before has ended. Giving
    // `forget` for the failure too turns a rejection into a normal end; without it one failed save
    // would keep all later ones from starting.
    queue.current = queue.current.then(() => save(widget.id, position)).then(forget, forget);
  }
  return { placeOf, place };
}

type StepsProps = {
  name: string;
  position: BiWidgetPosition;
  onChange: (position: BiWidgetPosition) => void;
};

/** For those who don't drag: by keyboard, or with little room for the finger. */
function Steps({ name, position, onChange }: StepsProps) {
  // With twelve columns, x 8 and w 4 reach the right edge, so moving right and widening are both
  // off. Downwards there is no limit, since the grid grows. The least size of 2 must agree with
  // `minW` and `minH` in the layout, or the buttons would allow what dragging does not.
  const { x, y, w, h } = position;
  const steps = [
    { title: 'Mover para a esquerda', icon: IconChevronLeft, next: moved(position, -1, 0), off: x === 0 },
    { title: 'Mover para cima', icon: IconChevronUp, next: moved(position, 0, -1), off: y === 0 },
    { title: 'Mover para baixo', icon: IconChevronDown, next: moved(position, 0, 1) },
    {
      title: 'Mover para a direita',
      icon: IconChevronRight,
      next: moved(position, 1, 0),
      off: x + w >= biGridColumns,
    },
    { title: 'Diminuir largura', icon: IconColumnRemove, next: resized(position, -1, 0), off: w <= 2 },
    {
      title: 'Aumentar largura',
      icon: IconColumnInsertRight,
      next: resized(position, 1, 0),
      off: x + w >= biGridColumns,
    },
    { title: 'Diminuir altura', icon: IconRowRemove, next: resized(position, 0, -1), off: h <= 2 },
    { title: 'Aumentar altura', icon: IconRowInsertBottom, next: resized(position, 0, 1) },
  ];
  return (
    // biome-ignore lint/a11y/useSemanticElements: a toolbar, no fields
    <div className={styles.steps} role="group" aria-label={`Lugar de ${name}`}>
      <span className={styles.grip} title="Arraste para mover">
        <IconArrowsMove size={16} aria-hidden />
      </span>
      {steps.map(({ title, icon: Icon, next, off }) => (
        <ActionIcon
          key={title}
          size={26}
          variant="subtle"
          title={title}
          aria-label={title}
          disabled={off}
          onClick={() => onChange(next)}
        >
          <Icon size={15} aria-hidden />
        </ActionIcon>
      ))}
    </div>
  );
}
