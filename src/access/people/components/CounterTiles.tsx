/*
 * Renders a row of labelled counts as a description list, with a colour class and a data attribute
 * on the tiles that have a tone.
 */
import type { ReactNode } from 'react';
import { type Tone, toneClass } from '@/kit/marks/tones';
import styles from './CounterTiles.module.css';

/**
 * The key must be unique among the counters of one list. Without a tone the tile stays plain.
 */
export type Counter = { key: string; title: ReactNode; value: number; tone?: Tone };

/** Small counts above a list, three a row on a phone. */
export const CounterTiles = ({ counters }: { counters: readonly Counter[] }) => (
  <dl className={styles.tiles}>
    {counters.map(({ key, title, value, tone }) => (
      <div
        key={key}
        className={`${styles.tile} ${tone ? toneClass(tone) : ''}`}
        data-toned={tone ? true : undefined}
      >
        <dt>{title}</dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
);
