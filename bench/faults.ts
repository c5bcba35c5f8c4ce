import { spreadSearch } from './spread';

/** `npm run test:faults -- --runs 5000` lives through that many histories of faults. */
await spreadSearch({
  tests: 'src/offline/faults',
  prefix: 'FAULT',
  tally: /faults: (\d+) histories/,
  success: (lived, seconds) => `${lived} histories in ${seconds} s: nothing lost, nothing doubled`,
  usual: 2000,
});
