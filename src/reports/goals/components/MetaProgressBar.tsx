/*
 * Draws one goal as a list item with its name, a bar and the figures below. The bar is cut off at
 * 100, while the colour and the printed percentage take the progress as it is: at 130 the bar is
 * full and the text says 130%.
 */
import { ActionIcon, Progress } from '@mantine/core';
import { IconPencil, IconTrash } from '@tabler/icons-react';
import { formatNumber } from '@/shared/numbers';
import { goalTone } from '../rules/goalProgress';
import styles from './goals.module.css';

type Props = {
  /**
   * Also goes into the labels of the buttons and the bar, so that a screen reader can tell the
   * goals of a list apart.
   */
  name: string;
  /** May pass 100. */
  progress: number;
  current: number;
  target: number;
  /**
   * Each button exists only if its handler is given; leaving both out makes the row read-only.
   */
  onEdit?: () => void;
  onDelete?: () => void;
};

export const MetaProgressBar = ({ name, progress, current, target, onEdit, onDelete }: Props) => (
  <li className={styles.goal}>
    <div className={styles.goalHead}>
      <span className={styles.name}>{name}</span>
      {onEdit && (
        <ActionIcon aria-label={`Editar meta de ${name}`} title="Editar" onClick={onEdit}>
          <IconPencil size={18} aria-hidden />
        </ActionIcon>
      )}
      {onDelete && (
        <ActionIcon color="red" aria-label={`Excluir meta de ${name}`} title="Excluir" onClick={onDelete}>
          <IconTrash size={18} aria-hidden />
        </ActionIcon>
      )}
    </div>
    <Progress
      value={Math.min(100, progress)}
      color={`var(--${goalTone(progress)})`}
      transitionDuration={500}
      aria-label={`Meta de ${name}`}
    />
    <div className={styles.figures}>
      <span>
        {formatNumber(current)} / {formatNumber(target)}
      </span>
      <strong>{progress}%</strong>
    </div>
  </li>
);
