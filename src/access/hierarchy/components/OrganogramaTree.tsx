/*
 * Shows the hierarchy as a tree and turns drag and drop into changes of superior. Starting a drag
 * stores the person; collision detection picks the row or first-level zone that is meant; the drop
 * hands person and target to dropOutcome, and its answer selects a notice, a mutation or nothing.
 * Mouse, touch and keyboard share this path and differ only in how a drag starts and how the
 * target is found.
 */
import {
  type Announcements,
  type CollisionDetection,
  DndContext,
  type DragEndEvent,
  DragOverlay,
  KeyboardSensor,
  MeasuringStrategy,
  MouseSensor,
  pointerWithin,
  TouchSensor,
  useDroppable,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { IconGripVertical, IconSitemap } from '@tabler/icons-react';
import { useState } from 'react';
import type { HierarchyNode } from '@/access/data/hierarchy';
import { useMoveToTopLevel, useMoveVendedor } from '@/access/data/hierarchyWrites';
import { MessageCard } from '@/kit/lists/MessageCard';
import { toNextRow } from '@/kit/lists/rowSteps';
import { notice } from '@/shared/notices';
import type { CargoFilter } from '../rules/cargoLook';
import { dropOutcome, ROOT_ZONE } from '../rules/dropOutcome';
import { filterArvore } from '../rules/teamFilter';
import { CargoBadge } from './CargoSelect';
import styles from './hierarchy.module.css';
import { OrganogramaNode, type OrganogramaPlace } from './OrganogramaNode';

type Props = {
  arvore: readonly HierarchyNode[];
  onVincular: (vendedor: HierarchyNode) => void;
  search?: string;
  filterCargo?: CargoFilter;
};

/** The sales team from the top down. People are moved by mouse, by a long touch or from the keyboard. */
export function OrganogramaTree({ arvore, onVincular, search = '', filterCargo = 'all' }: Props) {
  // Filled at the start of a drag and emptied by drop or cancel. The overlay, the first-level zone
  // and the marking of rows all depend on it.
  const [dragged, setDragged] = useState<HierarchyNode | null>(null);
  const move = useMoveVendedor();
  const moveToTop = useMoveToTopLevel();
  // The mouse has to travel 8 pixels before a drag begins, so plain clicks on the buttons inside a
  // row still get through. With the keyboard, toNextRow supplies the coordinates for each step.
  const sensors = useSensors(
    useSensor(MouseSensor, { activationConstraint: { distance: 8 } }),
    // A short touch scrolls the page.
    useSensor(TouchSensor, { activationConstraint: { delay: 250, tolerance: 8 } }),
    useSensor(KeyboardSensor, { coordinateGetter: toNextRow }),
  );
  const tree = filterArvore(arvore, search, filterCargo);

  function drop({ over }: DragEndEvent) {
    // This only schedules the change: dragged keeps its value for the rest of this call, so the
    // lines below can still read it.
    setDragged(null);
    if (!dragged) return;
    const place = over?.data.current as OrganogramaPlace | undefined;
    // The zone is checked first because it registers no data. For a row the person's id comes from
    // that data, since over.id is a path such as "/a/b". Null means that the drop landed outside
    // every target.
    const target = over?.id === ROOT_ZONE ? ROOT_ZONE : (place?.vendedor.id ?? null);
    const vendedorId = dragged.id;
    // The rule decides without saving anything. For 'toTop' and 'move' it also names the present
    // superiors, which go along to the mutation.
    const outcome = dropOutcome(dragged, target);
    switch (outcome.kind) {
      case 'nothing':
        return;
      case 'alreadyThere':
        return notice.info(`${dragged.nome} já está vinculado a ${outcome.superior}`);
      case 'toTop':
        return moveToTop.mutate({ vendedorId, superioresAtuais: outcome.superioresAtuais });
      case 'move':
        return move.mutate({
          vendedorId,
          novoSuperiorId: outcome.novoSuperiorId,
          superioresAtuais: outcome.superioresAtuais,
        });
    }
  }

  if (tree.length === 0) {
    return (
      <MessageCard
        icon={IconSitemap}
        title="Nenhuma estrutura hierárquica configurada."
        text="Use a visualização em lista para definir cargos e vínculos."
      />
    );
  }
  // The first-level zone is offered only to somebody who has a superior; the others stand at the
  // top already. Zone, rows and overlay must stay inside the DndContext, as their hooks register
  // with it.
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={innermostRow}
      // The first-level zone appears only once somebody is dragged.
      measuring={{ droppable: { strategy: MeasuringStrategy.Always } }}
      accessibility={{ announcements, screenReaderInstructions: { draggable: INSTRUCTIONS } }}
      onDragStart={({ active }) => setDragged((active.data.current as OrganogramaPlace).vendedor)}
      onDragCancel={() => setDragged(null)}
      onDragEnd={drop}
    >
      {dragged && dragged.superiores.length > 0 && <RootDropZone />}
      <ul className={styles.tree} aria-label="Organograma">
        {tree.map((vendedor) => (
          <OrganogramaNode
            key={vendedor.id}
            vendedor={vendedor}
            level={0}
            path=""
            isFiltered={search.trim() !== '' || filterCargo !== 'all'}
            draggedId={dragged?.id ?? null}
            onVincular={onVincular}
          />
        ))}
      </ul>
      <DragOverlay dropAnimation={null}>
        {dragged && <OrganogramaDragPreview vendedor={dragged} />}
      </DragOverlay>
    </DndContext>
  );
}

/**
 * Registers under the fixed id ROOT_ZONE, which drop and innermostRow look for. It is a component
 * of its own so that useDroppable runs below the DndContext.
 */
function RootDropZone() {
  const { setNodeRef, isOver } = useDroppable({ id: ROOT_ZONE });
  return (
    <div className={styles.rootZoneAnchor}>
      <div ref={setNodeRef} className={styles.rootZone} data-over={isOver || undefined}>
        Soltar aqui para mover ao primeiro nível
      </div>
    </div>
  );
}

/**
 * A plain copy that follows the drag while the row stays in its place. An OrganogramaNode here
 * would register its drag and drop ids a second time.
 */
const OrganogramaDragPreview = ({ vendedor: { nome, cargo } }: { vendedor: HierarchyNode }) => (
  <div className={styles.preview}>
    <IconGripVertical size={18} aria-hidden />
    {nome}
    <CargoBadge cargo={cargo} />
  </div>
);

type Rect = { top: number; left: number; width: number; height: number };
/**
 * Straight line between the top left corners; sizes don't matter. Corners 30 apart in height and
 * 40 across give 50.
 */
const distance = (a: Rect, b: Rect) => Math.hypot(a.top - b.top, a.left - b.left);

/** Rows lie inside the rows above them: the smallest one under the pointer is meant. */
const innermostRow: CollisionDetection = (args) => {
  // dnd-kit takes the first entry of the answer as the target, so both branches have to sort the
  // best match to the front. Pointer coordinates are null during a keyboard drag.
  const { droppableRects, collisionRect, droppableContainers, pointerCoordinates } = args;
  if (pointerCoordinates) {
    // A target that hasn't been measured counts as infinitely large and sorts last.
    const areaOf = (id: string | number) => {
      const rect = droppableRects.get(id);
      return rect ? rect.width * rect.height : Number.POSITIVE_INFINITY;
    };
    // The pointer lies in a member's row and in the items of everybody above it. An item of 400 by
    // 300 has area 120000 and the nested one of 360 by 60 has 21600, so the nested one comes
    // first. The first-level zone beats any row it overlaps, whatever its size.
    const hits = pointerWithin(args);
    const root = hits.filter(({ id }) => id === ROOT_ZONE);
    return root.length > 0 ? root : hits.sort((a, b) => areaOf(a.id) - areaOf(b.id));
  }
  // Without a pointer, the target whose corner is closest to the moved row wins. Targets without a
  // measured rectangle are dropped, as no distance can be worked out for them.
  return droppableContainers
    .flatMap((droppableContainer) => {
      const rect = droppableRects.get(droppableContainer.id);
      return rect
        ? [{ id: droppableContainer.id, data: { droppableContainer, value: distance(rect, collisionRect) } }]
        : [];
    })
    .sort((a, b) => a.data.value - b.data.value);
};

/**
 * Read out by screen readers. The keys named are the KeyboardSensor's defaults, so a change of its
 * key codes needs a change here.
 */
const INSTRUCTIONS =
  'Pressione espaço para pegar o vendedor, use as setas para escolher o novo superior, espaço para soltar e Esc para cancelar.';

/**
 * The first-level zone has no data, so the fallback is its spoken name.
 */
const nameOf = (data: Record<string, unknown> | undefined) =>
  (data as OrganogramaPlace | undefined)?.vendedor.nome ?? 'primeiro nível';

/**
 * These texts need nothing but what the event carries, so they can stand outside the component.
 */
const announcements: Announcements = {
  onDragStart: ({ active }) => `${nameOf(active.data.current)} foi pego.`,
  onDragOver: ({ over }) => (over ? `Sobre ${nameOf(over.data.current)}.` : 'Fora do organograma.'),
  onDragEnd: ({ active, over }) =>
    over
      ? `${nameOf(active.data.current)} foi solto sobre ${nameOf(over.data.current)}.`
      : 'Nada foi alterado.',
  onDragCancel: () => 'Movimento cancelado.',
};
