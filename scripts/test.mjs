// Runs everything that the build server runs: types, lint, unit tests, browser tests.
import { spawnSync } from 'node:child_process';
import { ensureBrowser } from './browser.mjs';
import { ensureInstalled } from './install.mjs';

ensureInstalled();
const browser = ensureBrowser();

/**
 * The loop stops at the first failure, so the order decides which problem is seen first and which
 * steps are not reached.
 */
const steps = [
  ['Tipos', 'npx', ['tsc', '--noEmit']],
  ['Tipos do banco', 'npm', ['run', '--silent', 'types', '--', '--check']],
  ['Estilo, andares e círculos', 'npx', ['biome', 'check', '--error-on-warnings', '.']],
  ['Assuntos em uma só direção', 'node', ['scripts/subjects.mjs']],
  ['Leituras e gravações', 'node', ['scripts/reads.mjs']],
  ['Nada sem uso', 'npx', ['knip', '--no-progress', '--no-config-hints']],
  ['Testes de unidade', 'npx', ['vitest', 'run']],
  ['Testes no navegador', 'npx', ['playwright', 'test']],
];

for (const [name, command, args] of steps) {
  console.log(`\n== ${name}`);
  const started = Date.now();
  // Blocks until the command ends, so steps never overlap. Windows needs a shell because npx and
  // npm are command scripts there. The fixed time zone keeps date results independent of the
  // machine.
  const { status } = spawnSync(command, args, {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    env: { ...process.env, CHROMIUM_PATH: browser, TZ: 'America/Sao_Paulo' },
  });
  // status is null when a signal ended the command or it could not start; that counts as a failure
  // and exits with 1.
  if (status !== 0) {
    console.error(`\n${name}: falhou.`);
    process.exit(status ?? 1);
  }
  console.log(`== ${name}: ${Math.round((Date.now() - started) / 1000)} s`);
}
