import type { Page } from '@playwright/test';
import type { BenchHouse, Measure } from '../measure.ts';
import { quietestRound } from '../rounds.ts';
import { timeTypingInto } from '../typing.ts';

const ROUNDS = 2;

let admin: Promise<Page> | undefined;

/** Signed in once, with the whole company on the device. */
async function adminPage({ app, browser }: BenchHouse): Promise<Page> {
  const page = await (await app()).signIn(browser, 'admin@exemplo.com.br');
  const isReady = () => localStorage.getItem('offline:catalogReadiness') !== null;
  await page.waitForFunction(isReady, null, { timeout: 180_000 });
  return page;
}

const onScreen = (
  what: string,
  path: string,
  field: string,
  list: string,
  words: readonly string[],
): Measure => ({
  what,
  aim: 50,
  unit: ' ms',
  async take(house) {
    admin ??= adminPage(house);
    const page = await admin;
    const { address } = await house.app();
    return quietestRound(ROUNDS, async () => {
      await page.goto(`${address}${path}`);
      await page.getByRole('list', { name: list }).getByRole('listitem').first().waitFor();
      await page.waitForLoadState('networkidle');
      const search = page.getByRole('searchbox', { name: field });
      return timeTypingInto(search, `${house.address}/bench/pages/painted.ts`, words);
    });
  },
});

export const measure: Measure[] = [
  onScreen('a key typed on the stock page with 10,000 products', '/estoque', 'Buscar', 'Produtos', [
    'arroz',
    'refri',
    '1001',
    'sab',
  ]),
  onScreen(
    'a key typed on the customers page with 5,000 of them',
    '/clientes',
    'Buscar clientes',
    'Clientes',
    ['padaria', 'merc', 'vinhedo', '1001'],
  ),
];
