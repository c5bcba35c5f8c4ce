import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { buildIdentity } from './scripts/buildIdentity.ts';

const port = Number(process.env.PORT ?? 5173);

export default defineConfig({
  plugins: [react(), buildIdentity()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  server: { port, strictPort: true, host: 'localhost' },
  preview: { port, strictPort: true, host: 'localhost' },
  build: { target: 'es2022', chunkSizeWarningLimit: 4000 },
});
