import { roundAsErp } from './roundAsErp';

type Reduced = {
  discountPercent: number;
  percentualFlexibilidade?: number;
  volumeDiscountPercent?: number;
};

/** Price cut and discount together, in percent. */
export const reductionOf = (line: Reduced) => (line.percentualFlexibilidade ?? 0) + line.discountPercent;

/** In hundredths, as percentages are stored: the office's limits and tiers may have more places. */
export const exceeds = (line: Reduced, percent: number) =>
  roundAsErp(reductionOf(line)) > roundAsErp(percent);

/** Prices have whole cents and percentages two places: so much less may come of an offer that was taken as it stands. */
export const isWithinRounding = (price: number, percent: number) =>
  (price * percent) / 100 <= 0.005 + price * 0.00005;

/** The volume discount, and nothing typed on top of it. */
export const isVolumeDiscount = (line: Reduced) => {
  const volume = line.volumeDiscountPercent ?? 0;
  return volume > 0 && !exceeds(line, volume);
};
