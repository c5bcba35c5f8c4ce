/*
 * Shows one step at a time and moves between steps by fading the old one out before the new one is
 * drawn. All of it runs on a single state object: buttons, dots and the timer each replace it
 * whole, and one effect turns it into at most one pending timeout. A change of step goes through
 * `fadeTo`, which hides the stage and parks the coming state in `next`; the effect then puts that
 * state in place once its delay is over.
 */
import { ActionIcon } from '@mantine/core';
import { IconPlayerPauseFilled, IconPlayerPlay, IconPlayerPlayFilled, IconRotate } from '@tabler/icons-react';
import { type ReactNode, useEffect, useState } from 'react';
import styles from './StepPlayer.module.css';
import { type Tone, toneClass } from './tones';

const CHANGE_MS = 300;
const JUMP_MS = 200;

export type PlayerStep = {
  title: string;
  description: string;
  /** A picture made of the app's own elements. */
  visual: ReactNode;
  highlight?: { text: ReactNode; tone: Tone };
};

type Props = {
  steps: readonly PlayerStep[];
  title?: string;
  /** How long each step stays while playing. */
  stepMs?: number;
  /** The stage stays empty until the player is started. */
  startsEmpty?: boolean;
  /** The line at the foot. */
  hint?: (place: number, total: number) => string;
};

/** `next` is what follows once the old content has faded. */
type State = {
  /**
   * During a fade this is still the old step, so its content does not switch while it is
   * disappearing.
   */
  step: number;
  /**
   * False during a fade even when playing goes on; `next.isPlaying` holds that until the fade is
   * over.
   */
  isPlaying: boolean;
  isVisible: boolean;
  /**
   * Becomes the whole state after `after` milliseconds. It has no `next` of its own, which is what
   * ends the fade.
   */
  next?: { step: number; isPlaying: boolean; isVisible: boolean; after: number };
};

/** Explains something in a few pictures, one after the other or as the user picks them. */
export function StepPlayer({
  steps,
  title = 'Tutorial Visual',
  stepMs = 3_000,
  startsEmpty = false,
  hint = (place, total) => `Passo ${place} de ${total} • Clique ▶️ para iniciar`,
}: Props) {
  const [state, setState] = useState<State>({ step: 0, isPlaying: false, isVisible: !startsEmpty });
  const { step, isPlaying, isVisible, next } = state;
  // Index of the last step, not the count: 3 for four steps.
  const last = steps.length - 1;

  // Each state change clears the pending timer before another is set, so a click on pause, restart
  // or a dot cannot be overtaken by an older timeout.
  useEffect(() => {
    if (next) {
      // A fade comes before playing: the time of a step starts only once the step is in place.
      // With the defaults, steps follow each other every 3,000 + 300 ms.
      const timer = setTimeout(() => setState(next), next.after);
      return () => clearTimeout(timer);
    }
    if (!isPlaying) return;
    // The last step also gets its full time, then playing stops with that step still on show.
    const timer = setTimeout(
      () =>
        setState(
          step === last
            ? { step, isPlaying: false, isVisible: true }
            : fadeTo(step, { step: step + 1, isPlaying: true, isVisible: true, after: CHANGE_MS }),
        ),
      stepMs,
    );
    return () => clearTimeout(timer);
  }, [step, isPlaying, next, last, stepMs]);

  // From the last step, playing starts over at the first through a fade. From any other it goes on
  // where it stands, and also fills a stage that was empty so far.
  const play = () =>
    setState(
      step === last
        ? fadeTo(0, { step: 0, isPlaying: true, isVisible: true, after: CHANGE_MS })
        : { step, isPlaying: true, isVisible: true },
    );
  // Counts the fade between two played steps as playing; otherwise the button would flip to "play"
  // for 300 ms at each change. Pausing during such a fade drops `next` and brings the old step
  // back.
  const isOn = isPlaying || !!next?.isPlaying;
  return (
    <div className={styles.tutorial}>
      <div className={styles.head}>
        <IconPlayerPlay size={18} aria-hidden />
        <strong>{title}</strong>
        <ActionIcon
          aria-label={isOn ? 'Pausar tutorial' : 'Iniciar tutorial'}
          onClick={isOn ? () => setState({ step, isPlaying: false, isVisible: true }) : play}
        >
          {isOn ? <IconPlayerPauseFilled size={18} /> : <IconPlayerPlayFilled size={18} />}
        </ActionIcon>
        <ActionIcon
          aria-label="Reiniciar tutorial"
          onClick={() =>
            setState(fadeTo(step, { step: 0, isPlaying: false, isVisible: !startsEmpty, after: JUMP_MS }))
          }
        >
          <IconRotate size={18} />
        </ActionIcon>
      </div>
      <div className={styles.dots}>
        {steps.map((one, place) => (
          <button
            key={one.title}
            type="button"
            aria-label={`Passo ${place + 1}: ${one.title}`}
            aria-current={place === step ? 'step' : undefined}
            data-past={place < step || undefined}
            onClick={() =>
              setState(fadeTo(step, { step: place, isPlaying: false, isVisible: true, after: JUMP_MS }))
            }
          />
        ))}
      </div>
      <div className={styles.stage}>
        <Stage {...steps[step]!} isVisible={isVisible} isChanging={!!next} />
      </div>
      <p className={styles.hint}>{hint(step + 1, steps.length)}</p>
    </div>
  );
}

/**
 * The state while the old content disappears: `step` is the one being left, `next` the one to
 * come.
 */
const fadeTo = (step: number, next: NonNullable<State['next']>): State => ({
  step,
  isPlaying: false,
  isVisible: false,
  next,
});

type StageProps = PlayerStep & { isVisible: boolean; isChanging: boolean };

/**
 * The live region stays mounted through all steps and only its content changes, since screen
 * readers announce changes inside a region they already know.
 */
const Stage = ({ title, description, visual, highlight, isVisible, isChanging }: StageProps) => (
  <div className={styles.step} data-visible={isVisible || undefined} data-changing={isChanging || undefined}>
    {/* The words alone are read out with each step: a whole picture would take longer than the step lasts. */}
    <div className={styles.words} aria-live="polite">
      {/* While nothing is to be seen, nothing is read out either. */}
      <div aria-hidden={!isVisible}>
        <strong>{title}</strong>
        <p>{description}</p>
      </div>
    </div>
    <div aria-hidden={!isVisible}>
      <div className={styles.visual}>{visual}</div>
      {highlight && (
        <span className={`${styles.highlight} ${toneClass(highlight.tone)}`}>{highlight.text}</span>
      )}
    </div>
  </div>
);
