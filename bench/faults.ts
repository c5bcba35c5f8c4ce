import { spawn } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { parseArgs } from 'node:util';

/**
 * `npm run test:faults -- --runs 5000` lives through that many histories of faults, spread over the processors.
 * A failure names its seed; `--seed` with the same number of runs repeats it in one process.
 */
const { values } = parseArgs({ options: { runs: { type: 'string' }, seed: { type: 'string' } } });
const runs = Number(values.runs ?? 2000);
if (!Number.isInteger(runs) || runs < 1) throw new Error('--runs takes a whole number above 0');

const processes = values.seed ? 1 : Math.min(runs, Math.max(1, availableParallelism() - 1));
const startedAt = Date.now();

const live = (share: number) =>
  new Promise<number>((done) => {
    const env = { ...process.env, FAULT_RUNS: String(share), FAULT_SEED: values.seed ?? '' };
    const child = spawn('npx', ['vitest', 'run', 'src/offline/faults'], { env, stdio: 'inherit' });
    child.on('close', (code) => done(code ?? 1));
  });

const shares = Array.from(
  { length: processes },
  (_, index) => Math.floor(runs / processes) + (index < runs % processes ? 1 : 0),
);
const codes = await Promise.all(shares.map(live));
const seconds = ((Date.now() - startedAt) / 1000).toFixed(0);
const failed = codes.filter((code) => code !== 0).length;
console.log(
  failed === 0
    ? `${runs} histories in ${seconds} s: nothing lost, nothing doubled`
    : `${failed} of ${processes} runs failed: see their seeds above`,
);
process.exitCode = failed === 0 ? 0 : 1;
