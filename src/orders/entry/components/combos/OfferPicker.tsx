/*
 * Draws a foldable offer and keeps the quantities typed into it until they are applied.
 * ProductQuantities reports a whole new set of quantities on every change; their sum feeds the
 * badge, its tone and the state of the button. The caller decides through toneOf and canApply what
 * a total means, so the same picker serves offers with different limits. On applying, the
 * quantities are turned into chosen products, handed over, and the picker goes back to empty and
 * folded.
 */
import { Button, Collapse, UnstyledButton } from '@mantine/core';
import { IconChevronDown, type TablerIcon } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import type { BonusProductOffer, Chosen } from '../../rules/combos/records';
import styles from './combos.module.css';
import { chosenFrom, ProductQuantities, type Quantities, totalOf } from './ProductQuantities';

type Props<Offer> = {
  icon: TablerIcon;
  title: string;
  summary: ReactNode;
  prompt: string;
  offers: readonly Offer[];
  /**
   * Limit for each single product, apart from the limit on the sum that canApply sets. Null,
   * undefined and 0 all mean no limit.
   */
  cap?: number | null;
  /**
   * Read at the first render only; a later change of this prop does not reach the fields.
   */
  initial?: Quantities;
  /** Of the badge: how many are chosen against how many are wanted. */
  wanted: number;
  toneOf: (total: number) => 'open' | 'full' | 'over';
  canApply: (total: number) => boolean;
  applyLabel: string;
  onApply: (chosen: Chosen<Offer>[]) => void;
};

/** An offer that opens into its products, of which the user chooses how many. */
export function OfferPicker<Offer extends BonusProductOffer>({
  icon: Icon,
  title,
  summary,
  prompt,
  offers,
  cap,
  initial = {},
  wanted,
  toneOf,
  canApply,
  applyLabel,
  onApply,
}: Props<Offer>) {
  const [quantities, setQuantities] = useState<Quantities>(initial);
  // Starts open when there are quantities already, so that they are in sight.
  const [expanded, setExpanded] = useState(() => totalOf(initial) > 0);
  const total = totalOf(quantities);

  function apply() {
    const chosen = chosenFrom(offers, quantities);
    // The total adds up every stored quantity, while chosen holds just the products found in
    // offers, so the list can be empty although the total passes.
    if (chosen.length === 0 || !canApply(total)) return;
    // Typing is already held to the cap, but initial quantities are not, nor are those typed
    // before the cap became lower. One product above it stops the whole choice.
    if (cap && chosen.some(({ quantidade }) => quantidade > cap)) return;
    onApply(chosen);
    // Back to nothing rather than to the initial quantities, so the same choice is not applied
    // twice by a second press.
    setQuantities({});
    setExpanded(false);
  }

  return (
    <div className={styles.picker}>
      <UnstyledButton
        className={styles.pickerHead}
        aria-expanded={expanded}
        onClick={() => setExpanded(!expanded)}
      >
        <Icon size={22} aria-hidden />
        <span className={styles.text}>
          <b>{title}</b>
          <span>{summary}</span>
        </span>
        <IconChevronDown size={20} className={styles.chevron} aria-hidden />
      </UnstyledButton>
      <Collapse expanded={expanded}>
        <div className={styles.pickerBody}>
          <div className={styles.prompt}>
            <span>{prompt}</span>
            <span className={styles.pill} data-tone={toneOf(total)}>
              {total} / {wanted} un.
            </span>
          </div>
          <ProductQuantities offers={offers} quantities={quantities} onChange={setQuantities} cap={cap} />
          <Button disabled={!canApply(total)} onClick={apply}>
            {applyLabel}
          </Button>
        </div>
      </Collapse>
    </div>
  );
}
