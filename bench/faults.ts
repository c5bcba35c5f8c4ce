import { spawn } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { parseArgs } from 'node:util';

/**
 * `npm run test:faults -- --runs 5000` lives through that many histories of faults, spread over the processors.
 * `--minutes` ends earlier, with as many as there was time for. A failure names its seed; `--seed` with the same number of runs repeats it in one process.
 */
const { values } = parseArgs({
  options: { runs: { type: 'string' }, minutes: { type: 'string' }, seed: { type: 'string' } },
});
const runs = Number(values.runs ?? 2000);
if (!Number.isInteger(runs) || runs < 1) throw new Error('--runs takes a whole number above 0');

const processes = values.seed ? 1 : Math.min(runs, Math.max(1, availableParallelism() - 1));
const minutes = Number(values.minutes ?? 50);
if (!(minutes > 0)) throw new Error('--minutes takes a number above 0');
const startedAt = Date.now();

let lived = 0;

const live = (share: number) =>
  new Promise<number>((done) => {
    const env = {
      ...process.env,
      FAULT_RUNS: String(share),
      FAULT_SECONDS: String(minutes * 60),
      FAULT_SEED: values.seed ?? '',
    };
    const child = spawn('npx', ['vitest', 'run', 'src/offline/faults'], {
      env,
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    child.stdout.on('data', (text: Buffer) => {
      process.stdout.write(text);
      lived += Number(/faults: (\d+) histories/.exec(text.toString())?.[1] ?? 0);
    });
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
    ? `${lived} histories in ${seconds} s: nothing lost, nothing doubled`
    : `${failed} of ${processes} runs failed: see their seeds above`,
);
process.exitCode = failed === 0 ? 0 : 1;
