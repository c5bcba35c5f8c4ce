import { defineConfig, devices } from '@playwright/test';
import { findBrowser, PLAIN_DRAWING } from './scripts/browser.mjs';

// Calendar days are local days for every user of the app: walks read the clock where the users do.
process.env.TZ = 'America/Sao_Paulo';

// The system's own browser where there is one; otherwise the test tool's download.
const executablePath = findBrowser() ?? undefined;

export default defineConfig({
  testDir: 'e2e',
  timeout: 60_000,
  expect: { timeout: 10_000 },
  globalSetup: './e2e/company/prepare.ts',
  fullyParallel: true,
  workers: 4,
  // A machine that stumbles once fails no build; what needed its second try is listed as flaky.
  retries: 1,
  reporter: [['list']],
  use: {
    locale: 'pt-BR',
    timezoneId: 'America/Sao_Paulo',
    // Keeping each step of every walk, in case it fails, makes all of them slower.
    trace: 'on-first-retry',
    launchOptions: { executablePath, args: PLAIN_DRAWING },
  },
  projects: [{ name: 'celular', use: { ...devices['Pixel 7'], viewport: { width: 360, height: 780 } } }],
});
