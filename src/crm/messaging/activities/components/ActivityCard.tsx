/*
 * Draws one activity as a card, with its tick, type, date, linked contact and opportunity, and the
 * buttons to edit and delete it. The card holds no state: it reads the activity it is given and
 * hands that same activity back through the ActivityDeeds functions. ActivityType, the coloured
 * pill for the type, stands apart so that the activities table can use it too.
 */
import { ActionIcon, Button, Checkbox } from '@mantine/core';
import {
  IconChecklist,
  IconMail,
  IconMapPin,
  IconPhone,
  IconRefresh,
  IconTrash,
  IconUsers,
  type TablerIcon,
} from '@tabler/icons-react';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate, formatTime } from '@/shared/dates';
import { crmActivityTypeLabels } from '../../../core/rules/vocabulary';
import type { Activity } from '../data/activities';
import { activityTones } from '../rules/activities';
import styles from './activities.module.css';

/**
 * What a card may ask of its owner. `isDone` is the state the user wants, not the one the activity
 * has now.
 */
export type ActivityDeeds = {
  onComplete: (activity: Activity, isDone: boolean) => void;
  onEdit: (activity: Activity) => void;
  onDelete: (activity: Activity) => void;
};

/**
 * A type that is not a key here yields undefined, and the pill is then given no sign.
 */
const signs: Record<string, TablerIcon> = {
  call: IconPhone,
  meeting: IconUsers,
  visit: IconMapPin,
  email: IconMail,
  task: IconChecklist,
  follow_up: IconRefresh,
};

/**
 * An unknown type still gets a pill: neutral in tone, with the raw type as its label.
 */
export const ActivityType = ({ type }: { type: string }) => (
  <StatusPill
    size="sm"
    sign={signs[type]}
    tone={activityTones[type] ?? 'neutral'}
    label={crmActivityTypeLabels[type] ?? type}
  />
);

export function ActivityCard({
  activity,
  onComplete,
  onEdit,
  onDelete,
}: ActivityDeeds & { activity: Activity }) {
  const { title, type, due_date, completed_at, contact, opportunity, description } = activity;
  // Being done is read from the completion moment alone: null means pending, a date means done.
  const isDone = completed_at !== null;
  // `isDone || undefined` leaves the attribute off a pending card. A plain false would be written
  // out as data-done="false", which a selector on the mere presence of the attribute would still
  // match.
  return (
    <article className={styles.card} data-done={isDone || undefined}>
      <Checkbox
        label={<strong>{title}</strong>}
        checked={isDone}
        onChange={({ currentTarget }) => onComplete(activity, currentTarget.checked)}
      />
      <ActivityType type={type} />
      {due_date && <div>{`${formatDate(due_date)} às ${formatTime(due_date)}`}</div>}
      {contact && <div className={parts.quiet}>Contato: {contact.name || contact.phone}</div>}
      {opportunity && <div className={parts.quiet}>Oportunidade: {opportunity.title}</div>}
      {description && <p className={styles.description}>{description}</p>}
      <div className={parts.line} data-spread>
        <Button size="compact-md" variant="default" onClick={() => onEdit(activity)}>
          Editar
        </Button>
        <ActionIcon aria-label={`Excluir ${title}`} onClick={() => onDelete(activity)}>
          <IconTrash size={18} aria-hidden />
        </ActionIcon>
      </div>
    </article>
  );
}
