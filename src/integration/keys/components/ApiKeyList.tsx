/*
 * Lists the API keys as cards that show state, tables, limit and dates, with a switch and a delete
 * button. The list reads its rows from useApiKeys, and each card writes through its own mutation
 * hooks by the key's id. Cards keep no copy of the row, so the switch moves only once the row
 * passed in has changed.
 */
import { ActionIcon, Badge, Switch } from '@mantine/core';
import { IconClock, IconKey, IconTrash } from '@tabler/icons-react';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { GrowingList } from '@/kit/lists/GrowingList';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate, formatDayMonth, formatTime } from '@/shared/dates';
import { type ApiKey, useApiKeys, useDeleteApiKey, useToggleApiKey } from '../data/apiKeys';
import { isExpired } from '../rules/apiKey';
import styles from './ApiKeyList.module.css';

/**
 * With seven tables a card shows five badges and +2, whose title names the other two.
 */
const SHOWN_TABLES = 5;

export function ApiKeyList() {
  const keys = useApiKeys();
  return (
    <QueryState
      query={keys}
      empty={{
        icon: IconKey,
        title: 'Nenhuma chave de API criada',
        text: 'Crie uma chave para permitir integrações externas',
      }}
    >
      {(rows) => (
        <GrowingList
          label="Chaves"
          items={rows}
          itemKey={({ id }) => id}
          renderItem={(row) => <KeyCard apiKey={row} />}
        />
      )}
    </QueryState>
  );
}

function statusOf(apiKey: ApiKey) {
  // Comes first because an expired key may still have is_active set and would else be called
  // Ativa.
  if (isExpired(apiKey)) return { tone: 'neutral', label: 'Expirada' };
  return apiKey.is_active ? { tone: 'success', label: 'Ativa' } : { tone: 'neutral', label: 'Inativa' };
}

function KeyCard({ apiKey }: { apiKey: ApiKey }) {
  // Called once per card, so a pending change disables this card's switch and not those of the
  // others.
  const toggle = useToggleApiKey();
  const remove = useDeleteApiKey();
  const { id, name, key_prefix, permissions, rate_limit, last_used_at, expires_at, is_active } = apiKey;
  // produtos:read gives produtos. The names become React keys below, so one permission per table
  // is assumed.
  const tables = permissions.map((permission) => permission.split(':')[0]);

  async function askToDelete() {
    const isSure = await confirmAction({
      title: 'Remover esta chave permanentemente?',
      confirmLabel: 'Remover',
      danger: true,
    });
    // Without a confirmation nothing is sent.
    if (isSure) remove.mutate(id);
  }

  // `|| undefined` removes data-quiet from cards in use. React would write a false as the text
  // "false", and a selector for the bare attribute would still match it.
  return (
    <article className={styles.card} data-quiet={!is_active || isExpired(apiKey) || undefined}>
      <div className={styles.about}>
        <div className={styles.line}>
          <strong>{name}</strong>
          <StatusPill size="sm" {...statusOf(apiKey)} />
        </div>
        <code>{key_prefix}...</code>
        <div className={styles.line}>
          {tables.slice(0, SHOWN_TABLES).map((table) => (
            <Badge key={table} variant="light" color="gray" tt="none">
              {table}
            </Badge>
          ))}
          {tables.length > SHOWN_TABLES && (
            <Badge variant="light" color="gray" title={tables.slice(SHOWN_TABLES).join(', ')}>
              +{tables.length - SHOWN_TABLES}
            </Badge>
          )}
        </div>
        <div className={styles.facts}>
          <span>{rate_limit} req/min</span>
          {last_used_at && (
            <span className={styles.line}>
              <IconClock size={14} aria-hidden />
              Usado {formatDayMonth(last_used_at)} {formatTime(last_used_at)}
            </span>
          )}
          {expires_at && <span>Expira: {formatDate(expires_at)}</span>}
        </div>
      </div>
      <div className={styles.deeds}>
        <Switch
          aria-label={`Chave ${name} ativa`}
          checked={is_active}
          disabled={toggle.isPending}
          onChange={({ currentTarget }) => toggle.mutate({ id, is_active: currentTarget.checked })}
        />
        <ActionIcon aria-label={`Remover ${name}`} title="Remover" onClick={askToDelete}>
          <IconTrash size={19} aria-hidden />
        </ActionIcon>
      </div>
    </article>
  );
}
