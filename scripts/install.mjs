// Plain JavaScript with nothing but Node: it runs before any package is there.
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
const readJson = (path) => JSON.parse(readFileSync(`${root}/${path}`, 'utf8'));

/** Ends the process with a sentence instead of a stack trace: what happened and what to do. */
export function stopWith(message) {
  console.error(`\n${message}\n`);
  process.exit(1);
}

/** Compares what the lock file asks for with what npm noted down as installed. */
export function isInstalled() {
  const wanted = readJson('package-lock.json').packages;
  let present;
  try {
    present = readJson('node_modules/.package-lock.json').packages;
  } catch {
    return false; // Never installed, or broken off before npm wrote its note.
  }
  // Optional packages are for other systems, so their absence says nothing.
  return Object.entries(wanted).every(
    ([path, entry]) =>
      path === '' || present[path]?.version === entry.version || (entry.optional && !present[path]),
  );
}

export function ensureInstalled() {
  const needed = readJson('package.json').engines.node.match(/\d+(\.\d+)?/)[0];
  const [major, minor = 0] = needed.split('.').map(Number);
  const [ownMajor, ownMinor] = process.versions.node.split('.').map(Number);
  if (ownMajor < major || (ownMajor === major && ownMinor < minor)) {
    stopWith(
      `Este projeto precisa do Node.js ${needed} ou mais novo; aqui está a versão ${process.versions.node}.\n` +
        'Atualize o Node.js (https://nodejs.org) e tente de novo.',
    );
  }
  if (isInstalled()) return;
  console.log('Instalando as dependências (só na primeira vez ou depois de uma atualização)…');
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) {
    stopWith('A instalação das dependências falhou. Verifique a conexão com a internet e tente de novo.');
  }
}
