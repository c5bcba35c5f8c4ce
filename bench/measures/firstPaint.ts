import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import type { Measure } from '../measure.ts';

const KB = 1024;

/** Whatever the page names for this app, and what those files import before they run. */
async function scriptsBeforeFirstPaint(
  site: string,
  entry: 'index' | 'visitors',
): Promise<Map<string, number>> {
  const page = await readFile(join(site, 'index.html'), 'utf8');
  // The tags of the visitors' app stand in single quotes. What it asks for early is named beside it.
  const quote = entry === 'visitors' ? "'" : '"';
  const named = new RegExp(`(?:src|href)=${quote}/(assets/[^"']+\\.js)${quote}`, 'g');
  const waiting = [...page.matchAll(named)].map(([, path]) => path!);
  const sizes = new Map<string, number>();
  for (const path of waiting) {
    if (sizes.has(path)) continue;
    const code = await readFile(join(site, path), 'utf8');
    sizes.set(path, gzipSync(code).length);
    for (const [, name] of code.matchAll(/(?:\bfrom|\bimport)\s*["']\.\/([^"']+\.js)["']/g)) {
      waiting.push(`assets/${name}`);
    }
  }
  return sizes;
}

export async function compressedSize(site: string, entry: 'index' | 'visitors') {
  const sizes = await scriptsBeforeFirstPaint(site, entry);
  const bytes = [...sizes.values()].reduce((sum, size) => sum + size, 0);
  if (bytes === 0) throw new Error('The page names no script.');
  return { value: bytes / KB, detail: `in ${sizes.size} files` };
}

export const measure: Measure = {
  what: 'JavaScript for the first paint, compressed',
  aim: 520,
  unit: ' KB',
  take: async ({ app }) => compressedSize((await app()).site, 'index'),
};
