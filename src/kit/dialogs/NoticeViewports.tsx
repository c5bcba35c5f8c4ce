/*
 * Shows the notices that other code raises and takes them away again. Changes arrive through one
 * listener and pass through a reducer, which keeps titled notices apart from those with a kind.
 * Both sorts are drawn by the same card, which runs the clock and reports back when its time is up
 * or the user closes it. Closing is again a change to the reducer, by the notice's key, so a card
 * never removes itself.
 */
import { Button, CloseButton, Loader } from '@mantine/core';
import {
  IconAlertTriangle,
  IconBell,
  IconCircleCheck,
  IconCircleX,
  IconDownload,
  IconInfoCircle,
  IconRefresh,
  IconWifi,
  IconWifiOff,
  type TablerIcon,
} from '@tabler/icons-react';
import { type ReactNode, useEffect, useReducer, useRef, useState } from 'react';
import { answerBothChanged } from '@/shared/bothChanged';
import { listenToNotices, type NoticeAction, type NoticeKind, type NoticeOptions } from '@/shared/notices';
import { type Tone, toneClass } from '../marks/tones';
import { askBothChanged } from './askBothChanged';
import styles from './NoticeViewports.module.css';
import {
  changeNotices,
  type KindNotice,
  lastingMsOf,
  type NoticeChange,
  noNotices,
  type ShownNotices,
  type ShownTitled,
} from './shownNotices';
import { useFreePlace } from './useFreePlace';

/**
 * Colour and picture for each kind. Titled notices borrow two of them, `error` and `success`.
 */
const looks: Record<NoticeKind, { tone: Tone; icon: TablerIcon }> = {
  success: { tone: 'success', icon: IconCircleCheck },
  error: { tone: 'danger', icon: IconCircleX },
  info: { tone: 'info', icon: IconInfoCircle },
  warning: { tone: 'warning', icon: IconAlertTriangle },
  loading: { tone: 'accent', icon: IconRefresh },
};

/**
 * A picture asked for by name replaces only the icon; the tone still follows the kind.
 */
const namedIcons: Record<NonNullable<NoticeOptions['icon']>, TablerIcon> = {
  download: IconDownload,
  refresh: IconRefresh,
  offline: IconWifiOff,
  online: IconWifi,
  bell: IconBell,
};

const TITLED_LASTS_MS = 5_000;

/** The two places where notices appear, and the question about a field that two people changed; mount once, above all pages. */
export function NoticeViewports() {
  // The reducer's `change` stays the same function through all renders, which is why the listener
  // below can be set up once with an empty dependency list.
  const [shown, change] = useReducer(
    (before: ShownNotices, change: NoticeChange) => changeNotices(before, change),
    noNotices,
  );
  useEffect(() => listenToNotices(change), []);
  useEffect(() => answerBothChanged(askBothChanged), []);
  const stack = useRef<HTMLDivElement>(null);
  // Gets the shown notices along with the element, since the size of the stack depends on them.
  useFreePlace(stack, shown);
  const close = (key: string) => change({ type: 'closed', key });
  // A missing `inPage` counts as false, so each notice lands in exactly one of the two places.
  const cards = (inPage: boolean) =>
    shown.kinds
      .filter(({ options }) => Boolean(options.inPage) === inPage)
      .map((notice) => <KindCard key={notice.key} notice={notice} onClose={() => close(notice.key)} />);
  return (
    <>
      <section className={styles.inPage} aria-label="Sugestões" aria-live="polite">
        {cards(true)}
      </section>
      <div ref={stack} className={styles.stack}>
        <section className={styles.viewport} aria-label="Avisos" aria-live="polite">
          {shown.titled.map((titled) => (
            <TitledCard key={titled.key} titled={titled} onClose={() => close(titled.key)} />
          ))}
        </section>
        <section className={styles.viewport} aria-label="Notificações" aria-live="polite">
          {cards(false)}
        </section>
      </div>
    </>
  );
}

/**
 * Has no revision and a fixed time. Running out and being closed by hand come to the same here.
 */
function TitledCard({ titled, onClose }: { titled: ShownTitled; onClose: () => void }) {
  const { title, description, variant } = titled.notice;
  const isBad = variant === 'destructive';
  const look = looks[isBad ? 'error' : 'success'];
  return (
    <Card
      tone={look.tone}
      icon={<look.icon size={22} />}
      {...{ title, description }}
      isUrgent={isBad}
      lastsMs={TITLED_LASTS_MS}
      onTimeOut={onClose}
      onDismiss={onClose}
    />
  );
}

/**
 * Timing out, pressing a button and dismissing all close the notice, but only dismissing calls the
 * caller's `onDismiss`.
 */
function KindCard({ notice, onClose }: { notice: KindNotice; onClose: () => void }) {
  const { kind, text, options, revision } = notice;
  const { tone, icon } = looks[kind];
  const Icon = options.icon ? namedIcons[options.icon] : icon;

  // Makes the click handler for either button.
  const press = (action: NoticeAction) => () => {
    // Closed first: the deed may raise a notice under the same id, which must stay.
    onClose();
    action.onClick();
  };

  return (
    <Card
      tone={tone}
      icon={kind === 'loading' && !options.icon ? <Loader size={20} /> : <Icon size={22} />}
      title={text}
      description={options.description}
      isUrgent={kind === 'error'}
      lastsMs={lastingMsOf(notice)}
      revision={revision}
      onTimeOut={onClose}
      onDismiss={() => {
        onClose();
        options.onDismiss?.();
      }}
    >
      {(options.action || options.cancel) && (
        <div className={styles.actions}>
          {options.action && <Button onClick={press(options.action)}>{options.action.label}</Button>}
          {options.cancel && (
            <Button variant="subtle" color="gray" onClick={press(options.cancel)}>
              {options.cancel.label}
            </Button>
          )}
        </div>
      )}
    </Card>
  );
}

type CardProps = {
  tone: Tone;
  icon: ReactNode;
  title: string;
  description?: string;
  isUrgent: boolean;
  /**
   * A value that is not finite means no timer, and a tap on the text doesn't close the card
   * either; the close button still does.
   */
  lastsMs: number;
  /** Changes when the notice was raised again: its time starts anew. */
  revision?: number;
  /**
   * Kept apart from `onDismiss` so that a caller can tell a notice that ran out from one that the
   * user closed.
   */
  onTimeOut: () => void;
  onDismiss: () => void;
  children?: ReactNode;
};

function Card({
  tone,
  icon,
  title,
  description,
  isUrgent,
  lastsMs,
  revision,
  onTimeOut,
  onDismiss,
  children,
}: CardProps) {
  // True while a mouse is over the card or the focus is in it. Touch is left out on entering.
  const [isHeld, setIsHeld] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: `onTimeOut` is new in every render, the time is not
  useEffect(() => {
    // Holding the card clears the timer, and letting go starts the full time again: a notice of
    // 5000 ms that is held after 3000 gets 5000 more, not 2000.
    if (isHeld || !Number.isFinite(lastsMs)) return;
    const timer = setTimeout(onTimeOut, lastsMs);
    // Also runs when the card goes away or its revision changes, so an earlier timer can't close a
    // notice that was raised again.
    return () => clearTimeout(timer);
  }, [isHeld, lastsMs, revision]);

  // The text closes the card on a tap only when there are no children: a click on a button inside
  // would bubble up and count as a dismissal too.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only waits longer while the user is on it
    <div
      className={`${styles.notice} ${toneClass(tone)}`}
      role={isUrgent ? 'alert' : 'status'}
      onPointerEnter={(event) => event.pointerType === 'mouse' && setIsHeld(true)}
      onPointerLeave={() => setIsHeld(false)}
      onFocus={() => setIsHeld(true)}
      onBlur={() => setIsHeld(false)}
    >
      <span className={styles.icon} aria-hidden>
        {icon}
      </span>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the button beside it does the same */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: see above; a tap anywhere uncovers the page at once */}
      <div className={styles.body} onClick={children || !Number.isFinite(lastsMs) ? undefined : onDismiss}>
        <p className={styles.title}>{title}</p>
        {description && <p className={styles.description}>{description}</p>}
        {children}
      </div>
      <CloseButton aria-label="Fechar aviso" onClick={onDismiss} />
    </div>
  );
}
