/**
 * Anything may raise a notice, also code without a screen; the viewports in `kit/` listen and draw them.
 */
export type NoticeKind = 'success' | 'error' | 'info' | 'warning' | 'loading';

export type NoticeAction = { label: string; onClick: () => void };

export type NoticeOptions = {
  /** A notice raised under the id of one still shown replaces it in place. */
  id?: string;
  description?: string;
  /** Milliseconds; `Infinity` keeps it until the user closes it. */
  duration?: number;
  icon?: 'download' | 'refresh' | 'offline' | 'online' | 'bell';
  action?: NoticeAction;
  cancel?: NoticeAction;
  onDismiss?: () => void;
  /** The deed is done, though it still waits for the network: what was refused before is no longer true. */
  isDone?: boolean;
  /** An offer that nobody asked for: the page moves down for it, and nothing is covered. */
  inPage?: boolean;
};

export type TitledNotice = { title: string; description?: string; variant?: 'default' | 'destructive' };

export type NoticeEvent =
  | { type: 'kind'; kind: NoticeKind; text: string; options: NoticeOptions }
  | { type: 'titled'; notice: TitledNotice }
  | { type: 'dismiss'; id: string };

type Listener = (event: NoticeEvent) => void;

const listeners = new Set<Listener>();
/** Notices of the first moments wait here until a viewport is there to draw them. */
let waiting: NoticeEvent[] = [];

function send(event: NoticeEvent) {
  if (listeners.size === 0) waiting.push(event);
  for (const listener of listeners) listener(event);
}

export function listenToNotices(listener: Listener): () => void {
  listeners.add(listener);
  const missed = waiting;
  waiting = [];
  for (const event of missed) listener(event);
  return () => listeners.delete(listener);
}

const ofKind =
  (kind: NoticeKind) =>
  (text: string, options: NoticeOptions = {}) =>
    send({ type: 'kind', kind, text, options });

export const notice = {
  success: ofKind('success'),
  error: ofKind('error'),
  info: ofKind('info'),
  warning: ofKind('warning'),
  loading: ofKind('loading'),
  dismiss: (id: string) => send({ type: 'dismiss', id }),
};

export const showTitledNotice = (titled: TitledNotice) => send({ type: 'titled', notice: titled });
