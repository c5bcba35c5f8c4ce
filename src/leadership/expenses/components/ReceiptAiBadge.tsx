/*
 * Condenses the receipt check into one coloured mark with a tooltip that holds the details. A
 * single verdict decides icon, tone and wording, so the three cannot disagree.
 */
import { Tooltip } from '@mantine/core';
import { IconAlertTriangle, IconCheck, IconLoader2, IconX, type TablerIcon } from '@tabler/icons-react';
import { toneClass } from '@/kit/marks/tones';
import { type ReceiptAnalysis, type Verdict, verdictLooks, verdictOf } from '../rules/receipt';

/**
 * Typed by `Verdict`, so a new verdict does not compile until it has an icon here. The receipt
 * tiles use the same map.
 */
export const verdictIcons: Record<Verdict, TablerIcon> = {
  waiting: IconLoader2,
  passed: IconCheck,
  prohibited: IconX,
  toCheck: IconAlertTriangle,
};

type Props = { aiAnalysis: ReceiptAnalysis | null | undefined; compact?: boolean };

/** What the receipt check thinks, in a word or just its mark. */
export function ReceiptAiBadge({ aiAnalysis, compact = false }: Props) {
  // Also asked when there is no analysis yet, so a verdict exists for every receipt.
  const verdict = verdictOf(aiAnalysis);
  const { tone, badge } = verdictLooks[verdict];
  const Icon = verdictIcons[verdict];
  // Joined into the tooltip for a prohibited verdict only. In compact form the word is hidden, but
  // it stays as the label for screen readers.
  const items = aiAnalysis?.prohibited_items_found ?? [];
  return (
    <Tooltip
      multiline
      label={
        <>
          {aiAnalysis ? aiAnalysis.validation_message : 'O comprovante ainda não foi conferido.'}
          {verdict === 'prohibited' && <div>Itens: {items.join(', ')}</div>}
        </>
      }
    >
      <span
        className={toneClass(tone)}
        style={{
          display: 'inline-flex',
          alignItems: 'center',
          gap: 4,
          color: 'var(--tone)',
          fontWeight: 600,
        }}
        role="img"
        aria-label={badge}
      >
        <Icon size={compact ? 16 : 18} aria-hidden />
        {!compact && badge}
      </span>
    </Tooltip>
  );
}
