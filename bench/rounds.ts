import type { MeasureResult } from './measure.ts';

const at = (part: number, sorted: readonly number[]) => sorted[Math.ceil(sorted.length * part) - 1] ?? NaN;

/**
 * Takes the times of several rounds and reports the 95th percentile of the quietest: what else the machine does
 * can only add to them.
 */
export async function quietestRound(rounds: number, take: () => Promise<number[]>): Promise<MeasureResult> {
  const all: number[][] = [];
  for (let round = 0; round < rounds; round++) all.push((await take()).sort((a, b) => a - b));
  all.sort((a, b) => at(0.95, a) - at(0.95, b));
  const [quietest = [], ...others] = all;
  const half = `half within ${at(0.5, quietest).toFixed(0)} ms`;
  const slowest = `the slowest ${at(1, quietest).toFixed(0)} ms, of ${quietest.length}`;
  const rest = others.map((times) => `${at(0.95, times).toFixed(0)} ms`).join(' and ');
  return { value: at(0.95, quietest), detail: `${half}, ${slowest}; other rounds ${rest}` };
}
