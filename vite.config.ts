import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { buildIdentity } from './scripts/buildIdentity.ts';
import { chooseApp } from './scripts/chooseApp.ts';
import { compileAhead } from './scripts/compileAhead.ts';
import { laterParts } from './scripts/laterParts.ts';

const port = Number(process.env.PORT ?? 5173);

export default defineConfig({
  plugins: [react(), buildIdentity(), laterParts(), compileAhead(), chooseApp()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  // The visitors' app is not named by the page that the development server looks through.
  optimizeDeps: { include: ['@supabase/postgrest-js', 'docx'] },
  server: { port, strictPort: true, host: 'localhost' },
  preview: { port, strictPort: true, host: 'localhost' },
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 4000,
    rolldownOptions: {
      input: { index: 'index.html', visitors: 'src/app/visitors/main.ts', sw: 'src/worker/sw.ts' },
      // The worker's reach is its own folder: only from the root can it answer for the whole site.
      output: { entryFileNames: ({ name }) => (name === 'sw' ? 'sw.js' : 'assets/[name]-[hash].js') },
    },
  },
});
