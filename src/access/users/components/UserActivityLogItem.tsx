/*
 * Draws one entry of a user's activity log: an icon, the action as a coloured pill, what it
 * concerned, any details and the time. The wording and tone come from the activity rules.
 */
import {
  IconActivity,
  IconLogin2,
  IconPackage,
  IconReceipt,
  IconSettings,
  IconUser,
  type TablerIcon,
} from '@tabler/icons-react';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate, formatTime } from '@/shared/dates';
import type { UserActivityLog } from '../data/activityLogs';
import { actionWord, entityWord, isAccessEntry } from '../rules/activityWords';
import styles from './userActivity.module.css';

const icons: Record<string, TablerIcon> = {
  pedido: IconReceipt,
  cliente: IconUser,
  produto: IconPackage,
  configuracao: IconSettings,
};

export function UserActivityLogItem({ entry }: { entry: UserActivityLog }) {
  const { action, entity_type, entity_name, details, created_at } = entry;
  // An access entry gets the login icon whatever its entity type; a missing or unlisted type falls
  // back to the general one.
  const Icon = isAccessEntry(entry) ? IconLogin2 : (icons[entity_type ?? ''] ?? IconActivity);
  const { label, tone } = actionWord(action);
  // The null check is needed because typeof null is also "object". An empty object counts as no
  // details, so no bare "{}" is shown.
  const hasDetails = typeof details === 'object' && details !== null && Object.keys(details).length > 0;
  return (
    <article className={styles.entry}>
      <Icon size={20} stroke={1.6} aria-hidden />
      <div>
        <p className={styles.deed}>
          <StatusPill size="sm" tone={tone} label={label} /> {entityWord(entity_type)}{' '}
          {entity_name && <b>{entity_name}</b>}
        </p>
        {hasDetails && <p className={styles.details}>{JSON.stringify(details)}</p>}
        <time dateTime={created_at}>
          {formatDate(created_at)} às {formatTime(created_at)}
        </time>
      </div>
    </article>
  );
}
