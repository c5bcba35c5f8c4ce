import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';

/** Draws pages without a window and the rest of a browser: walks take half of the processor's time. */
const LIGHT = 'chromium-headless-shell';
const WHOLE = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];
const PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
];

/** The Chromium of this machine: from CHROMIUM_PATH, the path, or the usual places; `null` when there is none. */
export function findBrowser(names = [LIGHT, ...WHOLE]) {
  const { CHROMIUM_PATH } = process.env;
  if (CHROMIUM_PATH) return CHROMIUM_PATH;
  for (const name of names) {
    const found = spawnSync(process.platform === 'win32' ? 'where' : 'which', [name], { encoding: 'utf8' });
    if (found.status === 0) return found.stdout.split('\n')[0].trim();
  }
  return PLACES.find((place) => existsSync(place)) ?? null;
}

/** Without a graphics card to pretend, which takes more of the processor than the pages themselves. */
export const PLAIN_DRAWING = ['--disable-gpu'];

/** One that keeps a site's worker and data from start to start, as a phone does. */
export const findWholeBrowser = () => findBrowser(WHOLE);

const installPackage = (name) =>
  execFileSync('apt-get', ['install', '-y', '-qq', name], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  });

/** Installs a Chromium where none is found, with the system's packages or else with the test tool's own download. */
export function ensureBrowser() {
  const found = findBrowser();
  if (found) return found;
  console.log('Nenhum Chromium encontrado: instalando um para os testes no navegador.');
  try {
    if (process.platform === 'linux' && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
      execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' });
      try {
        installPackage(LIGHT);
      } catch {
        // Older systems have only the whole browser.
        installPackage('chromium');
      }
      return findBrowser();
    }
    execFileSync('npx', ['playwright', 'install', 'chromium'], { stdio: 'inherit' });
    // The tool finds its own download when it is given no path.
    return '';
  } catch {
    console.error('Instale o Chromium ou o Google Chrome, ou diga em CHROMIUM_PATH onde ele está.');
    process.exit(1);
  }
}
