import type { Browser } from '@playwright/test';

export type BenchHouse = {
  browser: Browser;
  /** The app's sources as a browser can import them, as in `${address}/src/offline/store/catalogRows.ts`. */
  address: string;
};

export type MeasureResult = {
  value: number;
  /** The figures behind the value, in one line. */
  detail: string;
};

/** One file in `bench/measures/` exports one of these as `measure`. */
export type Measure = {
  what: string;
  /** The value must not be above this. */
  aim: number;
  /** Written after the value: "×", " ms". */
  unit: string;
  take: (house: BenchHouse) => Promise<MeasureResult>;
};
