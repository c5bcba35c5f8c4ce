import type { Measure } from '../measure.ts';

const seconds = (ms: number) => `${(ms / 1000).toFixed(1)} s`;

export const measure: Measure = {
  what: 'catalog of 10,000 products, 5,000 customers and 200,000 prices written, against a bare bulk write',
  aim: 1.3,
  unit: '×',
  async take({ browser, address }) {
    const page = await browser.newPage();
    await page.goto(`${address}/bench/pages/blank.html`);
    const { bareMs, plainMs, catalogMs, againMs, readMs } = await page.evaluate(async (url) => {
      const { timeCatalogWrite } = (await import(url)) as typeof import('../pages/catalogWrite.ts');
      return timeCatalogWrite();
    }, `${address}/bench/pages/catalogWrite.ts`);
    await page.close();
    return {
      value: catalogMs / bareMs,
      detail: [
        `bare ${seconds(bareMs)} (${seconds(plainMs)} without the catalog's own key and index)`,
        `catalog ${seconds(catalogMs)}`,
        `the same download again ${seconds(againMs)}`,
        `all products read in ${Math.round(readMs)} ms`,
      ].join(', '),
    };
  },
};
