/*
 * Draws a percentage as an arc over a full track, with optional words in the middle. The svg is
 * hidden from screen readers, so only `value` and `label` are read out.
 */
import styles from './ProgressRing.module.css';

type Props = {
  /** 0 to 100. */
  progress: number;
  size?: number;
  strokeWidth?: number;
  value?: string;
  label?: string;
  className?: string;
  /** In place of the usual one, which turns green at 80. */
  tone?: 'success' | 'warning' | 'danger';
};

/**
 * Each bound belongs to the better tone: 80 is success, 79 and 50 are warning, 49 is danger.
 */
const toneOf = (progress: number) => (progress >= 80 ? 'success' : progress >= 50 ? 'warning' : 'danger');

/** How much of a goal is reached, readable from an arm's length. */
export function ProgressRing({
  progress,
  size = 120,
  strokeWidth = 10,
  value,
  label,
  className = '',
  tone = toneOf(progress),
}: Props) {
  // Half the stroke lies outside the radius: 120 wide with a stroke of 10 gives 55, so the edge
  // just fits.
  const radius = (size - strokeWidth) / 2;
  // One dash spans the whole circle and the offset hides the rest: at 75, a quarter of the length.
  const length = 2 * Math.PI * radius;
  const circle = { cx: size / 2, cy: size / 2, r: radius, strokeWidth, fill: 'none' };
  return (
    <div className={`${styles.ring} ${className}`} style={{ width: size, height: size }}>
      <svg width={size} height={size} aria-hidden>
        <circle {...circle} className={styles.track} />
        <circle
          {...circle}
          className={styles.arc}
          data-tone={tone}
          strokeDasharray={length}
          strokeDashoffset={length - (progress / 100) * length}
        />
      </svg>
      <div className={styles.text}>
        {value && <strong>{value}</strong>}
        {label && <small>{label}</small>}
      </div>
    </div>
  );
}
