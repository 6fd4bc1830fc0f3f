import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { serviceWorkerPlugin } from './scripts/serviceWorkerPlugin.ts';
import { readSettings } from './src/server/settings.ts';

export default defineConfig({
  root: 'src/client',
  plugins: [react(), serviceWorkerPlugin()],
  worker: { format: 'es' },
  build: { outDir: readSettings(process.env).pageDir, emptyOutDir: true, chunkSizeWarningLimit: 1000 },
});
