import type { CSSProperties } from 'react';

/** The colour comes from the analysis; anything else than one stays out of the page's style. */
export const clusterColour = (colour: string | null) =>
  ({ '--cluster': /^#[0-9a-f]{6}$/i.test(colour ?? '') ? colour : '#94a3b8' }) as CSSProperties;
