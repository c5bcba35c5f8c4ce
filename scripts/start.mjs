import { ensureInstalled, stopWith } from './install.mjs';

ensureInstalled();
// The rest is TypeScript and needs the packages.
const { register } = await import('tsx/esm/api');
register();
const { isExplained, start } = await import('./start.ts');
try {
  await start(process.argv.slice(2));
} catch (error) {
  if (isExplained(error)) stopWith(error.message);
  console.error(error);
  process.exit(1);
}
