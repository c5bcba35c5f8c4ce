import type { NoticeEvent, NoticeKind, NoticeOptions, TitledNotice } from '@/shared/notices';

export type KindNotice = {
  key: string;
  revision: number;
  kind: NoticeKind;
  text: string;
  options: NoticeOptions;
  raisedAt: number;
};
export type ShownTitled = { key: string; notice: TitledNotice; raisedAt: number };
export type ShownNotices = { nextKey: number; kinds: readonly KindNotice[]; titled: readonly ShownTitled[] };

export const noNotices: ShownNotices = { nextKey: 1, kinds: [], titled: [] };

/** More than this at once nobody reads; the oldest that would vanish by itself goes first. */
const MOST_AT_ONCE = 4;

export const lastingMsOf = ({ kind, options }: Pick<KindNotice, 'kind' | 'options'>) =>
  options.duration ?? (kind === 'loading' ? Number.POSITIVE_INFINITY : kind === 'error' ? 7_000 : 4_000);

const hasOwnAnswer = ({ id, action, cancel, onDismiss }: NoticeOptions) =>
  Boolean(id || action || cancel || onDismiss);

/** Pressed again, a refused button says the same again in the same place. A notice with deeds of its own stays. */
const saysTheSame = (
  shown: KindNotice,
  { kind, text, options }: Pick<KindNotice, 'kind' | 'text' | 'options'>,
) =>
  shown.kind === kind &&
  shown.text === text &&
  shown.options.description === options.description &&
  !hasOwnAnswer(shown.options) &&
  !hasOwnAnswer(options);

const saysTheSameTitled = (one: TitledNotice, other: TitledNotice) =>
  one.title === other.title && one.description === other.description && one.variant === other.variant;

export type NoticeChange = NoticeEvent | { type: 'closed'; key: string };

/** One deed may say what went well and what did not: its own error stays. */
const SAME_DEED_MS = 1_000;

/** After a deed has worked out, the failure of the try before is no longer true. */
function withoutOldErrors(shown: ShownNotices, now: number): ShownNotices {
  const isOld = ({ raisedAt }: { raisedAt: number }) => now - raisedAt > SAME_DEED_MS;
  return {
    ...shown,
    titled: shown.titled.filter((one) => one.notice.variant !== 'destructive' || !isOld(one)),
    kinds: shown.kinds.filter((one) => one.kind !== 'error' || hasOwnAnswer(one.options) || !isOld(one)),
  };
}

export function changeNotices(before: ShownNotices, change: NoticeChange, now = Date.now()): ShownNotices {
  const isSuccess =
    (change.type === 'kind' && (change.kind === 'success' || change.options.isDone === true)) ||
    (change.type === 'titled' && change.notice.variant !== 'destructive');
  const shown = isSuccess ? withoutOldErrors(before, now) : before;
  switch (change.type) {
    case 'titled': {
      const added = { key: `t${shown.nextKey}`, notice: change.notice, raisedAt: now };
      const others = shown.titled.filter(({ notice }) => !saysTheSameTitled(notice, change.notice));
      return { ...shown, nextKey: shown.nextKey + 1, titled: [...others, added].slice(-MOST_AT_ONCE) };
    }
    case 'kind': {
      const { kind, text, options } = change;
      const same = shown.kinds.find((notice) => saysTheSame(notice, change));
      const key = options.id ? `id:${options.id}` : (same?.key ?? `k${shown.nextKey}`);
      const raised = { key, revision: shown.nextKey, kind, text, options, raisedAt: now };
      const isShown = shown.kinds.some((notice) => notice.key === key);
      const kinds = isShown
        ? shown.kinds.map((notice) => (notice.key === key ? raised : notice))
        : withinLimit([...shown.kinds, raised]);
      return { ...shown, nextKey: shown.nextKey + 1, kinds };
    }
    case 'dismiss':
      return { ...shown, kinds: shown.kinds.filter((notice) => notice.key !== `id:${change.id}`) };
    case 'closed':
      return {
        ...shown,
        kinds: shown.kinds.filter((notice) => notice.key !== change.key),
        titled: shown.titled.filter((notice) => notice.key !== change.key),
      };
  }
}

/** A lasting notice stands for a state and waits for an answer: it never makes room for another. */
function withinLimit(kinds: readonly KindNotice[]): readonly KindNotice[] {
  if (kinds.length <= MOST_AT_ONCE) return kinds;
  const oldest = kinds.slice(0, -1).find((notice) => Number.isFinite(lastingMsOf(notice)));
  return oldest ? kinds.filter((notice) => notice !== oldest) : kinds;
}
