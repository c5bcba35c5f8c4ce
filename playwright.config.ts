import { defineConfig, devices } from '@playwright/test';
import { findBrowser } from './scripts/browser.mjs';

// Calendar days are local days for every user of the app: walks read the clock where the users do.
process.env.TZ = 'America/Sao_Paulo';

const APP_PORT = Number(process.env.PORT ?? 4173);
const BACKEND_PORT = Number(process.env.BACKEND_PORT ?? 54329);
const DATA_DIR = process.env.DATA_DIR ?? '.data/e2e';

// The system's own browser where there is one; otherwise the test tool's download.
const executablePath = findBrowser() ?? undefined;

export default defineConfig({
  testDir: 'e2e',
  timeout: 60_000,
  expect: { timeout: 10_000 },
  // Several walks write to the same sample company; each uses customers and users of its own.
  fullyParallel: false,
  workers: process.env.CI ? 4 : 3,
  retries: 0,
  reporter: [['list']],
  use: {
    baseURL: `http://localhost:${APP_PORT}`,
    locale: 'pt-BR',
    timezoneId: 'America/Sao_Paulo',
    trace: 'retain-on-failure',
    launchOptions: { executablePath },
  },
  projects: [{ name: 'celular', use: { ...devices['Pixel 7'], viewport: { width: 360, height: 780 } } }],
  webServer: {
    command: 'node scripts/start.mjs --preview --fresh',
    url: `http://localhost:${APP_PORT}`,
    timeout: 180_000,
    env: { PORT: String(APP_PORT), BACKEND_PORT: String(BACKEND_PORT), DATA_DIR },
    stdout: 'pipe',
    // An app that is already served there is walked as it is, which is quicker while writing a test.
    reuseExistingServer: !process.env.CI,
  },
});
