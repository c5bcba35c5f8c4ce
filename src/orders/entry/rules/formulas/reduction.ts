type Reduced = {
  discountPercent: number;
  percentualFlexibilidade?: number;
  volumeDiscountPercent?: number;
};

/** Price cut and discount together, in percent. */
export const reductionOf = (line: Reduced) => (line.percentualFlexibilidade ?? 0) + line.discountPercent;

/** Stored percentages have two decimals, the office's tiers may have more. */
const STORED_ROUNDING = 0.005;

/** The volume discount, and nothing typed on top of it. */
export const isVolumeDiscount = (line: Reduced) => {
  const volume = line.volumeDiscountPercent ?? 0;
  return volume > 0 && reductionOf(line) <= volume + STORED_ROUNDING;
};
