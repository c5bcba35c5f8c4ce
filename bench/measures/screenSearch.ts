/*
 * Types words into the search fields of three screens of the built app and times each key to the
 * painted result. Signing in is slow, so each of the two accounts gets one page, opened by the
 * first measure that needs it and used again by the others. `onScreen` brings that page to its own
 * path before each round.
 */
import type { Page } from '@playwright/test';
import { samplePassword } from '../../local-backend/sample/index.ts';
import { phone, signIn } from '../app.ts';
import type { BenchHouse, Measure } from '../measure.ts';
import { quietestRound } from '../rounds.ts';
import { timeTypingInto } from '../typing.ts';

const ROUNDS = 3;

type OpenPage = (house: BenchHouse) => Promise<Page>;

/** One page for all measures that ask for it. */
function once(open: OpenPage): OpenPage {
  let page: Promise<Page> | undefined;
  return (house) => {
    // The promise is stored at once, so calls that overlap get the same page too. The `house` of
    // later calls is not looked at.
    page ??= open(house);
    return page;
  };
}

/** With the whole company on the device. */
const asAdmin = once(async ({ app, browser }) =>
  signIn(await browser.newContext(phone), (await app()).address, 'admin@exemplo.com.br'),
);

/** His home is the portal, and his device holds no catalog. */
const asCustomer = once(async ({ app, browser }) => {
  // `signIn` would not do here: it waits for the path `/` and for a catalog on the device.
  const page = await (await browser.newContext(phone)).newPage();
  const { address } = await app();
  await page.goto(`${address}/auth`);
  await page.getByLabel('Email').fill('cliente@exemplo.com.br');
  await page.getByLabel('Senha', { exact: true }).fill(samplePassword);
  await page.keyboard.press('Enter');
  await page.waitForURL(`${address}/b2b`);
  return page;
});

const onScreen = (
  what: string,
  path: string,
  field: string,
  list: string,
  words: readonly string[],
  open = asAdmin,
): Measure => ({
  what,
  aim: 25,
  unit: ' ms',
  async take(house) {
    const page = await open(house);
    const { address } = await house.app();
    return quietestRound(ROUNDS, async () => {
      // Loading the page anew in each round empties the search field.
      await page.goto(`${address}${path}`);
      // Typing starts once a row is shown and the network is quiet, so that loading isn't counted
      // with the keys.
      await page.getByRole('list', { name: list }).getByRole('listitem').first().waitFor();
      await page.waitForLoadState('networkidle');
      const search = page.getByRole('searchbox', { name: field });
      // The timing helper comes from the sources' address, while the page itself belongs to the
      // built app.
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
  onScreen(
    "a key typed in the customers' portal with 10,000 products",
    '/b2b',
    'Buscar',
    'Produtos',
    ['arroz', 'refrigerante', '1001', 'sabão', 'água', 'biscoito'],
    asCustomer,
  ),
];
