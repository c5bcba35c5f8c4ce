/*
 * Draws one person as a row of the chart and then, by calling itself, the team below. Each row is
 * a drag source and a drop target at once, and carries its person as data for the surrounding
 * DndContext, which decides what a drop means. What the row does itself is open and close its
 * team, change the position and remove a link.
 */
import { useDraggable, useDroppable } from '@dnd-kit/core';
import { ActionIcon, Badge, Code } from '@mantine/core';
import { IconChevronRight, IconGripVertical, IconLink, IconUnlink, IconUser } from '@tabler/icons-react';
import { useState } from 'react';
import type { HierarchyNode } from '@/access/data/hierarchy';
import { useUnlinkSuperior } from '@/access/data/hierarchyWrites';
import { RowMenu } from '@/kit/lists/RowMenu';
import type { VendedorId } from '@/shared/ids';
import { CargoSelect } from './CargoSelect';
import styles from './hierarchy.module.css';

/** What a row tells the drag and drop around it. */
export type OrganogramaPlace = { vendedor: HierarchyNode };

type Props = {
  vendedor: HierarchyNode;
  /**
   * Depth in the chart, from 0 at the top; it grows by one with each nested team.
   */
  level: number;
  /** Ids of those above: somebody with two superiors stands in the chart twice. */
  path: string;
  isFiltered: boolean;
  /**
   * Compared by person and not by path, so each place where the dragged person stands is marked.
   */
  draggedId: VendedorId | null;
  onVincular: (vendedor: HierarchyNode) => void;
};

/**
 * Levels 0 and 1 start open, so an unfiltered chart first shows levels 0, 1 and 2.
 */
const LEVELS_OPEN_AT_FIRST = 2;

export function OrganogramaNode({ vendedor, level, path, isFiltered, draggedId, onVincular }: Props) {
  const { id, nome, codigo, email, subordinados, superiores } = vendedor;
  // The top level has an empty path, so person a gets "/a" and b below gets "/a/b". The same b
  // under c becomes "/c/b": drag and drop needs a separate id for each place.
  const place = `${path}/${id}`;
  const data: OrganogramaPlace = { vendedor };
  // The target is the whole list item with the nested team inside, so the areas of leader and
  // member overlap. The collision detection of the tree has to sort that out.
  const { setNodeRef, isOver } = useDroppable({ id: place, data });
  // The listeners sit on the whole row, but the grip is the activator node. The keyboard sensor
  // starts only from that node, so Space on the row's other buttons still presses them.
  const drag = useDraggable({ id: place, data });
  // Null means that the user hasn't clicked yet, and the default follows filter and level. After a
  // click the choice wins, even when the filter changes.
  const [chosenOpen, setChosenOpen] = useState<boolean | null>(null);
  const unlink = useUnlinkSuperior();
  // A match further down would otherwise stay out of sight.
  const isOpen = chosenOpen ?? (isFiltered || level < LEVELS_OPEN_AT_FIRST);
  const hasTeam = subordinados.length > 0;

  return (
    <li ref={setNodeRef} className={styles.node} data-over={(isOver && draggedId !== id) || undefined}>
      <div
        ref={drag.setNodeRef}
        {...drag.listeners}
        className={styles.row}
        data-level={Math.min(level, 3)}
        data-dragged={draggedId === id || undefined}
      >
        <button
          type="button"
          ref={drag.setActivatorNodeRef}
          {...drag.attributes}
          className={styles.grip}
          aria-label={`Mover ${nome}`}
        >
          <IconGripVertical size={18} aria-hidden />
        </button>
        <ActionIcon
          disabled={!hasTeam}
          aria-label={`Equipe de ${nome}`}
          aria-expanded={hasTeam ? isOpen : undefined}
          className={styles.toggle}
          onClick={() => setChosenOpen(!isOpen)}
        >
          {hasTeam ? (
            <IconChevronRight size={19} className={isOpen ? styles.turned : undefined} aria-hidden />
          ) : (
            <IconUser size={18} aria-hidden />
          )}
        </ActionIcon>
        <div className={styles.person}>
          <span>
            <strong>{nome}</strong> <Code>{codigo}</Code>
          </span>
          {email && <span className={styles.email}>{email}</span>}
        </div>
        <span className={styles.facts}>
          <CargoSelect vendedor={vendedor} />
          {hasTeam && (
            <Badge variant="light" color="gray" title={`${subordinados.length} na equipe`}>
              {subordinados.length}
            </Badge>
          )}
        </span>
        <RowMenu
          label={`Ações de ${nome}`}
          items={[
            { label: 'Vincular a superior', icon: IconLink, onClick: () => onVincular(vendedor) },
            ...superiores.map((superior) => ({
              label: `Desvincular de ${superior.nome}`,
              icon: IconUnlink,
              danger: true,
              // Removes the one link to this superior. There is an entry for each superior,
              // whichever place in the chart the menu was opened from.
              onClick: () => unlink.mutate({ vendedorId: id, superiorId: superior.id }),
            })),
          ]}
        />
      </div>
      {hasTeam && isOpen && (
        <ul className={styles.team}>
          {subordinados.map((subordinado) => (
            <OrganogramaNode
              key={subordinado.id}
              vendedor={subordinado}
              level={level + 1}
              path={place}
              isFiltered={isFiltered}
              draggedId={draggedId}
              onVincular={onVincular}
            />
          ))}
        </ul>
      )}
    </li>
  );
}
