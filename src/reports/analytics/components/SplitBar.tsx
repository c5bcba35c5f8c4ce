import { Progress } from '@mantine/core';
import { formatPercentPoint, shareOf } from '@/shared/numbers';

type Share = {
  label: string;
  count: number;
  tone: string;
  /** For whoever points at it: the same deed has a button beside the bar. */
  onClick?: () => void;
};

/** How customers divide; what each part stands for is written beside the bar. */
export function SplitBar({ label, shares }: { label: string; shares: readonly Share[] }) {
  const total = shares.reduce((sum, { count }) => sum + count, 0);
  return (
    <Progress.Root size="lg" role="group" aria-label={label}>
      {shares.map((share) => {
        const text = `${share.label}: ${share.count} (${formatPercentPoint(shareOf(share.count, total))})`;
        return (
          <Progress.Section
            key={share.label}
            value={shareOf(share.count, total)}
            color={`var(--${share.tone})`}
            title={text}
            aria-label={text}
            onClick={share.onClick}
            style={share.onClick && { cursor: 'pointer' }}
          />
        );
      })}
    </Progress.Root>
  );
}
