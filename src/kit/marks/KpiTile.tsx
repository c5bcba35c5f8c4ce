import type { TablerIcon } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { formatNumber } from '@/shared/numbers';
import { InfoMark } from './InfoMark';
import styles from './KpiTile.module.css';
import { type Tone, toneClass } from './tones';

type Props = {
  title: string;
  value: ReactNode;
  subtitle?: ReactNode;
  icon?: TablerIcon;
  /** Percentage against an earlier time. */
  trend?: { value: number; label?: string };
  /** Tints the whole tile; leave out for the plain one. */
  tone?: Tone;
  /** Explains the figure behind a small mark. */
  description?: string;
  onClick?: () => void;
  /** For a tile that is a filter. */
  isPressed?: boolean;
};

/** From ten million reais on, an amount is wider than half a phone. */
const LONG = 15;

/** One figure that matters, with its name. */
export function KpiTile({
  title,
  value,
  subtitle,
  icon: Icon,
  trend,
  tone,
  description,
  onClick,
  isPressed,
}: Props) {
  // The mark never stands on a line of its own.
  const lastWord = description ? title.lastIndexOf(' ') + 1 : title.length;
  const content = (
    <>
      <span className={styles.head}>
        <span>
          {title.slice(0, lastWord)}
          <span className={styles.lastWord}>
            {title.slice(lastWord)}
            {description && <InfoMark text={description} />}
          </span>
        </span>
        {Icon && <Icon size={20} className={styles.icon} aria-hidden />}
      </span>
      <span
        className={styles.value}
        data-long={(typeof value === 'string' && value.length > LONG) || undefined}
      >
        {typeof value === 'number' ? formatNumber(value) : value}
      </span>
      {subtitle && <span className={styles.subtitle}>{subtitle}</span>}
      {trend && (
        <span className={styles.trend} data-falling={trend.value < 0 || undefined}>
          <strong>
            {trend.value >= 0 && '+'}
            {formatNumber(trend.value, 1)}%
          </strong>{' '}
          {trend.label}
        </span>
      )}
    </>
  );
  const shared = { className: `${styles.tile} ${toneClass(tone ?? 'accent')}`, 'data-tinted': tone && true };
  return onClick ? (
    <button type="button" onClick={onClick} aria-pressed={isPressed} {...shared}>
      {content}
    </button>
  ) : (
    <div {...shared}>{content}</div>
  );
}

/** Two tiles a row on a phone, as many as fit on a desk. */
export const KpiGrid = ({ children }: { children: ReactNode }) => (
  <div className={styles.grid}>{children}</div>
);
