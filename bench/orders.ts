import { spreadSearch } from './spread';

/** `npx tsx bench/orders.ts --runs 20000` writes that many honest orders and compares what form and backend make of them. */
await spreadSearch({
  tests: 'src/orders/entry/data/saving/honest',
  prefix: 'ORDER',
  tally: /orders: (\d+) saved/,
  success: (lived, seconds) => `${lived} orders in ${seconds} s: form and backend agree`,
  usual: 20_000,
});
