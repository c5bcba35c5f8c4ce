import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

// Calendar days are local days for every user of the app: tests read the clock where the users do.
process.env.TZ = 'America/Sao_Paulo';

export default defineConfig({
  define: { __BUILD_ID__: JSON.stringify('2026-01-01T00:00:00.000Z') },
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  test: {
    setupFiles: ['src/backend/testSetup.ts'],
    include: ['src/**/*.test.{ts,tsx}', 'local-backend/**/*.test.ts', 'scripts/**/*.test.ts'],
    env: { VITE_SUPABASE_URL: 'http://backend.test', VITE_SUPABASE_ANON_KEY: 'anon-key' },
    testTimeout: 20_000,
    hookTimeout: 60_000,
  },
});
