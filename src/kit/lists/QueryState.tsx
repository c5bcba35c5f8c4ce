/*
 * Turns the state of one query into what the user sees in its place. As long as there is no data,
 * it picks between a failure card, an offline card and placeholders; once there is data, the
 * caller's function draws it, below a mark that may say it is a saved copy. Both cards share a
 * button that asks the same query again, and the failure card gives way to the offline one when
 * there is no connection.
 */
import { Button, Skeleton } from '@mantine/core';
import { IconAlertTriangle, IconCloudOff, IconInbox, IconRefresh } from '@tabler/icons-react';
import { onlineManager } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { explainFailure } from '@/shared/errors';
import type { QueryLike } from '@/shared/queryLike';
import { MessageCard, type MessageProps } from './MessageCard';
import styles from './QueryState.module.css';
import { SavedCopyMark } from './SavedCopies';
import { useTold } from './toldFailures';

export type EmptyMessage = Partial<MessageProps> & { title: string };

type Props<Data> = {
  query: QueryLike<Data>;
  /** Answers whether there is nothing to show; an empty array is empty by itself. */
  isEmpty?: (data: Data) => boolean;
  /**
   * Without it, `children` is called for empty data too and must cope with that.
   */
  empty?: EmptyMessage;
  /** Drawn while the first answer is on its way; placeholder rows by default. */
  loading?: ReactNode;
  children: (data: Data) => ReactNode;
};

/** Loading, empty, failed and offline look the same on every screen. Data that is there is always shown. */
export function QueryState<Data>({ query, isEmpty, empty, loading, children }: Props<Data>) {
  const { data } = query;
  // Only undefined counts as no data yet: null goes on to `isEmpty` and `children`. A query that
  // failed but still holds earlier data skips this block, so its rows stay on screen.
  if (data === undefined) {
    // While a failed query is being asked again this does not match, so unless the fetch is paused
    // the placeholders come back.
    if (query.isError && !query.isFetching) return <FailedState query={query} />;
    if (query.fetchStatus === 'paused') return <OfflineState query={query} />;
    return <>{loading ?? <SkeletonRows />}</>;
  }
  // A given `isEmpty` replaces the array check entirely. Without one, data that is not an array
  // never counts as empty.
  const nothing = isEmpty ? isEmpty(data) : Array.isArray(data) && data.length === 0;
  return (
    <>
      <SavedCopyMark query={query} />
      {nothing && empty ? <MessageCard icon={IconInbox} {...empty} /> : children(data)}
    </>
  );
}

const RetryButton = ({ query }: { query: QueryLike<unknown> }) => (
  <Button
    variant="default"
    leftSection={<IconRefresh size={18} aria-hidden />}
    loading={query.fetchStatus === 'fetching'}
    onClick={() => query.refetch()}
  >
    Tentar novamente
  </Button>
);

function FailedState({ query }: { query: QueryLike<unknown> }) {
  // Stands before the early return because hooks must run in the same order on each render; the
  // query is therefore passed on even when the offline card is drawn.
  useTold([query]);
  // One of the two reporting no connection is enough.
  if (!onlineManager.isOnline() || !navigator.onLine) return <OfflineState query={query} />;
  return (
    <div role="alert">
      <MessageCard
        icon={IconAlertTriangle}
        tone="danger"
        title="Não foi possível carregar"
        text={explainFailure(query.error)}
        actions={<RetryButton query={query} />}
      />
    </div>
  );
}

function OfflineState({ query }: { query: QueryLike<unknown> }) {
  return (
    <div role="status">
      <MessageCard
        icon={IconCloudOff}
        tone="neutral"
        title="Sem conexão"
        text="Estes dados ainda não foram salvos neste aparelho. Eles aparecem quando o sinal voltar."
        actions={<RetryButton query={query} />}
      />
    </div>
  );
}

/** Placeholder rows in the height of the rows to come. */
export function SkeletonRows({ count = 5, height = 72 }: { count?: number; height?: number }) {
  return (
    <div className={styles.skeletons} role="status" aria-label="Carregando">
      {Array.from({ length: count }, (_, index) => (
        <Skeleton key={index} height={height} radius="md" />
      ))}
    </div>
  );
}
