/*
 * Adapts a tutorial's steps to what StepPlayer takes: it frames the picture, turns the kind of
 * highlight into a tone and passes the title and description on unchanged.
 */
import type { ReactNode } from 'react';
import { StepPlayer } from '@/kit/marks/StepPlayer';
import styles from './mockups.module.css';

export type TutorialStep = {
  title: string;
  description: string;
  /** A still picture of the screen, made of its own elements. */
  visual: ReactNode;
  highlight?: { text: string; type: keyof typeof highlightTones };
};

/**
 * Only "error" gets another name, "danger". The keys are also the kinds that a step may use, so a
 * new kind starts here.
 */
const highlightTones = { success: 'success', warning: 'warning', info: 'info', error: 'danger' } as const;

type Props = {
  steps: readonly TutorialStep[];
  title?: string;
  /** How long each step stays while playing. */
  autoPlayDelay?: number;
};

export const TutorialPlayer = ({ steps, title, autoPlayDelay }: Props) => (
  <StepPlayer
    title={title}
    stepMs={autoPlayDelay}
    steps={steps.map(({ visual, highlight, ...step }) => ({
      ...step,
      visual: <div className={styles.picture}>{visual}</div>,
      highlight: highlight && { text: highlight.text, tone: highlightTones[highlight.type] },
    }))}
  />
);
