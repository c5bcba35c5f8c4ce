import { IconCloudOff } from '@tabler/icons-react';
import { onlineManager } from '@tanstack/react-query';
import {
  createContext,
  type ReactNode,
  use,
  useEffect,
  useEffectEvent,
  useId,
  useReducer,
  useState,
  useSyncExternalStore,
} from 'react';
import { formatAge } from '@/shared/dates';
import { isCopy, type QueryLike } from '@/shared/queryLike';
import styles from './SavedCopies.module.css';

type Copy = { at: number; isFetching: boolean; refetch: () => unknown };
type Report = (id: string, copy: Copy | null) => void;

const PageReport = createContext<Report | null>(null);

const useIsOnline = () =>
  useSyncExternalStore(
    (onChange) => onlineManager.subscribe(onChange),
    () => onlineManager.isOnline(),
  );

let offlineSince = Date.now();
onlineManager.subscribe((isOnline) => {
  if (!isOnline) offlineSince = Date.now();
});

/**
 * The server did not answer when it was asked last, or can't be asked now. What was read since without being a copy is
 * the device's own, and never old.
 */
function useCopyOf(query: QueryLike<unknown>): Copy | null {
  const isOnline = useIsOnline();
  const isOld =
    (!isOnline && query.dataUpdatedAt < offlineSince) ||
    query.isError ||
    query.fetchStatus === 'paused' ||
    isCopy(query);
  if (query.data === undefined || !isOld) return null;
  return { at: query.dataUpdatedAt, isFetching: query.fetchStatus === 'fetching', refetch: query.refetch };
}

/**
 * Says that what stands below is a copy, and how old. On a page it is said once, above everything, for the oldest of
 * what the page shows; elsewhere, as in a dialog, in its place.
 */
export function SavedCopyMark({ query }: { query: QueryLike<unknown> }) {
  const copy = useCopyOf(query);
  const report = use(PageReport);
  const id = useId();
  const refetch = useEffectEvent(() => query.refetch());
  const at = copy?.at;
  const isFetching = copy?.isFetching ?? false;
  useEffect(() => {
    report?.(id, at === undefined ? null : { at, isFetching, refetch: () => refetch() });
  }, [report, id, at, isFetching]);
  useEffect(() => () => report?.(id, null), [report, id]);
  return copy && !report ? <Note copies={[copy]} /> : null;
}

export function SavedCopiesOfPage({ children }: { children: ReactNode }) {
  const [copies, setCopies] = useState<ReadonlyMap<string, Copy>>(new Map());
  const [report] = useState(
    (): Report => (id, copy) =>
      setCopies((before) => {
        if (!copy && !before.has(id)) return before;
        const after = new Map(before);
        if (copy) after.set(id, copy);
        else after.delete(id);
        return after;
      }),
  );
  return (
    <PageReport value={report}>
      {copies.size > 0 && (
        <div className={styles.ofPage}>
          <Note copies={[...copies.values()]} />
        </div>
      )}
      {children}
    </PageReport>
  );
}

/** A dialog covers the page and what stands above it. */
export const SavedCopiesInPlace = ({ children }: { children: ReactNode }) => (
  <PageReport value={null}>{children}</PageReport>
);

const MINUTE_MS = 60_000;

function Note({ copies }: { copies: readonly Copy[] }) {
  const [, grow] = useReducer((minutes: number) => minutes + 1, 0);
  useEffect(() => {
    const timer = setInterval(grow, MINUTE_MS);
    return () => clearInterval(timer);
  }, []);
  const oldest = Math.min(...copies.map(({ at }) => at));
  const isFetching = copies.some((copy) => copy.isFetching);
  return (
    <div className={styles.saved} role="status">
      <IconCloudOff size={16} aria-hidden />
      <span>Cópia salva{oldest > 0 && ` ${formatAge(oldest)}`}</span>
      <button
        type="button"
        className={styles.retry}
        onClick={() => {
          for (const { refetch } of copies) refetch();
        }}
        disabled={isFetching}
      >
        {isFetching ? 'Atualizando…' : 'Atualizar'}
      </button>
    </div>
  );
}
