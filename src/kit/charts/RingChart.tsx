import type { ReactNode } from 'react';
import { formatPercent } from '@/shared/numbers';
import { DrawnLast, EmptyChart } from './ChartFrame';
import { colorOf, type RingSlice } from './chartParts';
import styles from './charts.module.css';

type Props = {
  label: string;
  slices: readonly RingSlice[];
  format?: (value: number) => string;
  /** Stands inside the ring. */
  middle?: string;
  /** What the shares are of, where the ring shows only the largest parts. */
  whole?: number;
  /** So many stand in the list beside the ring. */
  listed?: number;
  /** How a share is written. */
  formatShare?: (percent: number) => string;
  empty?: ReactNode;
  /** For narrow places and long lists: the ring stays whole above it. */
  listBelow?: boolean;
};

/** Parts of a whole; the list beside the ring names each with its share. */
export function RingChart({
  label,
  slices,
  format = String,
  middle,
  whole,
  listed,
  formatShare = (percent) => formatPercent(percent, 0),
  empty,
  listBelow,
}: Props) {
  const shown = slices.filter(({ value }) => value > 0);
  const total = whole ?? shown.reduce((sum, { value }) => sum + value, 0);
  if (total === 0) return <EmptyChart text={empty} />;
  return (
    <figure className={styles.ring} data-below={listBelow || undefined} aria-label={label}>
      <div aria-hidden style={{ width: 168, height: 168 }}>
        <DrawnLast height={168} round>
          {({ Ring }) => <Ring slices={shown} format={format} middle={middle} />}
        </DrawnLast>
      </div>
      <ul className={styles.slices}>
        {shown.slice(0, listed).map(({ name, value, tone, color }) => (
          <li key={name}>
            <i style={{ background: color ?? colorOf(tone) }} />
            <span>
              {name} {formatShare((value / total) * 100)}
            </span>
            <strong>{format(value)}</strong>
          </li>
        ))}
      </ul>
    </figure>
  );
}
