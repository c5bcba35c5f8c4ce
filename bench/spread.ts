import { spawn } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { parseArgs } from 'node:util';

type Search = {
  /** The tests that live through the cases, as vitest finds them. */
  tests: string;
  /** Its environment is `<prefix>_RUNS`, `_SECONDS` and `_SEED`. */
  prefix: string;
  /** How a run tells what it has lived through: its first group is the number. */
  tally: RegExp;
  success: (lived: number, seconds: string) => string;
  usual: number;
};

/**
 * Spreads a search for faults over the processors. `--runs` says how long, `--minutes` ends earlier, with as many as there
 * was time for. A failure names its seed; `--seed` with the same number of runs repeats it in one process.
 */
export async function spreadSearch({ tests, prefix, tally, success, usual }: Search): Promise<void> {
  const { values } = parseArgs({
    options: { runs: { type: 'string' }, minutes: { type: 'string' }, seed: { type: 'string' } },
  });
  const runs = Number(values.runs ?? usual);
  if (!Number.isInteger(runs) || runs < 1) throw new Error('--runs takes a whole number above 0');
  const minutes = Number(values.minutes ?? 50);
  if (!(minutes > 0)) throw new Error('--minutes takes a number above 0');

  const processes = values.seed ? 1 : Math.min(runs, Math.max(1, availableParallelism() - 1));
  const startedAt = Date.now();
  let lived = 0;

  const live = (share: number) =>
    new Promise<number>((done) => {
      const env = {
        ...process.env,
        [`${prefix}_RUNS`]: String(share),
        [`${prefix}_SECONDS`]: String(minutes * 60),
        [`${prefix}_SEED`]: values.seed ?? '',
      };
      const child = spawn('npx', ['vitest', 'run', tests], { env, stdio: ['ignore', 'pipe', 'inherit'] });
      child.stdout.on('data', (text: Buffer) => {
        process.stdout.write(text);
        lived += Number(tally.exec(text.toString())?.[1] ?? 0);
      });
      child.on('close', (code) => done(code ?? 1));
    });

  const shares = Array.from(
    { length: processes },
    (_, index) => Math.floor(runs / processes) + (index < runs % processes ? 1 : 0),
  );
  const codes = await Promise.all(shares.map(live));
  const failed = codes.filter((code) => code !== 0).length;
  console.log(
    failed === 0
      ? success(lived, ((Date.now() - startedAt) / 1000).toFixed(0))
      : `${failed} of ${processes} runs failed: see their seeds above`,
  );
  process.exitCode = failed === 0 ? 0 : 1;
}
