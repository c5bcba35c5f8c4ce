/*
 * Times one catalog write in a blank page and compares it with three other ways of writing. The
 * three measures differ in the time they divide by and share one run through `times`.
 */
import type { BenchHouse, Measure } from '../measure.ts';

const seconds = (ms: number) => `${(ms / 1000).toFixed(1)} s`;

type Times = Awaited<ReturnType<typeof import('../pages/catalogWrite.ts').timeCatalogWrite>>;

async function timeWrites({ browser, address, share }: BenchHouse): Promise<Times> {
  const page = await browser.newPage();
  await page.goto(`${address}/bench/pages/blank.html`);
  // The function is sent to the page as text, so the address and the share must be passed in as
  // arguments.
  const times = await page.evaluate(
    async ({ url, share }) => {
      const { timeCatalogWrite } = (await import(url)) as typeof import('../pages/catalogWrite.ts');
      return timeCatalogWrite(share);
    },
    { url: `${address}/bench/pages/catalogWrite.ts`, share },
  );
  await page.close();
  return times;
}

let times: Promise<Times> | undefined;

/** All ways write the same rows in one run, so that the machine's speed doesn't matter. */
const against = (
  what: string,
  aim: number,
  other: (times: Times) => number,
  more: (times: Times) => string = () => '',
): Measure => ({
  what: `catalog written to the device, against ${what}`,
  aim,
  unit: ' ×',
  async take(house) {
    // The promise itself is kept, so a measure that comes while the run is still going waits for
    // it too.
    times ??= timeWrites(house);
    const all = await times;
    const detail = `${seconds(all.catalogMs)} against ${seconds(other(all))}${more(all)}`;
    // Below 1 the catalog is quicker: 2 s against 8 s gives 0.25.
    return { value: all.catalogMs / other(all), detail };
  },
});

export const measure: Measure[] = [
  against(
    'a bare bulk write',
    0.3,
    ({ bareMs }) => bareMs,
    ({ againMs, readMs }) =>
      `; the next download ${seconds(againMs)}, all products read in ${Math.round(readMs)} ms`,
  ),
  against("Dexie's bulk write", 1, ({ dexieMs }) => dexieMs),
  against("RxDB's bulk write", 1, ({ rxdbMs }) => rxdbMs),
];
