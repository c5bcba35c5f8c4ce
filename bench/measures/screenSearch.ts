import type { Page } from '@playwright/test';
import { phone, signIn } from '../app.ts';
import type { BenchHouse, Measure } from '../measure.ts';
import { quietestRound } from '../rounds.ts';
import { timeTypingInto } from '../typing.ts';

const ROUNDS = 3;

let admin: Promise<Page> | undefined;

/** Signed in once, with the whole company on the device. */
async function adminPage({ app, browser }: BenchHouse): Promise<Page> {
  return signIn(await browser.newContext(phone), (await app()).address, 'admin@exemplo.com.br');
}

const onScreen = (
  what: string,
  path: string,
  field: string,
  list: string,
  words: readonly string[],
): Measure => ({
  what,
  aim: 25,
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
    'refrigerante',
    '1001',
    'sabão',
    'água',
    'biscoito',
  ]),
  onScreen(
    'a key typed on the customers page with 5,000 of them',
    '/clientes',
    'Buscar clientes',
    'Clientes',
    ['padaria', 'mercado', 'vinhedo', '1001'],
  ),
];
