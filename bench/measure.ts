import type { Browser } from '@playwright/test';
import type { BenchApp } from './app.ts';

export type BenchHouse = {
  browser: Browser;
  /** The Chromium of this machine; without one the test tool uses its own. */
  executable: string | undefined;
  /** The app's sources as a browser can import them, as in `${address}/src/offline/store/catalogRows.ts`. */
  address: string;
  /** The production build over a company with a large catalog; started by the first measure that asks. */
  app: () => Promise<BenchApp>;
  /** Of the full number of rows: 1, or less for a quick look. */
  share: number;
};

export type MeasureResult = {
  value: number;
  /** The figures behind the value, in one line. */
  detail: string;
};

/** One file in `bench/measures/` exports one of these, or several, as `measure`. */
export type Measure = {
  what: string;
  /** The value must not be above this. */
  aim: number;
  /** Written after the value: " ×", " ms". */
  unit: string;
  take: (house: BenchHouse) => Promise<MeasureResult>;
};
