import type { NoticeEvent, NoticeKind, NoticeOptions, TitledNotice } from '@/shared/notices';

export type KindNotice = {
  key: string;
  revision: number;
  kind: NoticeKind;
  text: string;
  options: NoticeOptions;
};
export type ShownTitled = { key: string; notice: TitledNotice };
export type ShownNotices = { nextKey: number; kinds: readonly KindNotice[]; titled: readonly ShownTitled[] };

export const noNotices: ShownNotices = { nextKey: 1, kinds: [], titled: [] };

/** More than this at once nobody reads; the oldest that would vanish by itself goes first. */
const MOST_AT_ONCE = 4;

export const lastingMsOf = ({ kind, options }: Pick<KindNotice, 'kind' | 'options'>) =>
  options.duration ?? (kind === 'loading' ? Number.POSITIVE_INFINITY : kind === 'error' ? 7_000 : 4_000);

/** Pressed again, a refused button says the same again in the same place. A notice with deeds of its own stays. */
const saysTheSame = (shown: KindNotice, { kind, text, options }: Omit<KindNotice, 'key' | 'revision'>) =>
  shown.kind === kind &&
  shown.text === text &&
  shown.options.description === options.description &&
  [shown.options, options].every((each) => !each.id && !each.action && !each.cancel && !each.onDismiss);

export type NoticeChange = NoticeEvent | { type: 'closed'; key: string };

export function changeNotices(shown: ShownNotices, change: NoticeChange): ShownNotices {
  switch (change.type) {
    case 'titled': {
      const added = { key: `t${shown.nextKey}`, notice: change.notice };
      return { ...shown, nextKey: shown.nextKey + 1, titled: [...shown.titled, added].slice(-MOST_AT_ONCE) };
    }
    case 'kind': {
      const { kind, text, options } = change;
      const same = shown.kinds.find((notice) => saysTheSame(notice, change));
      const key = options.id ? `id:${options.id}` : (same?.key ?? `k${shown.nextKey}`);
      const raised = { key, revision: shown.nextKey, kind, text, options };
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
