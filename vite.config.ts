import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { bundleGroupsPlugin } from './scripts/bundleGroupsPlugin.ts';
import { phonePreloadPlugin } from './scripts/phonePreloadPlugin.ts';
import { plainScriptPlugin } from './scripts/plainScriptPlugin.ts';
import { preloadOrderPlugin } from './scripts/preloadOrderPlugin.ts';
import { serviceWorkerPlugin } from './scripts/serviceWorkerPlugin.ts';
import { readSettings } from './src/server/settings.ts';

export default defineConfig({
  root: 'src/client',
  plugins: [
    react(),
    plainScriptPlugin(),
    bundleGroupsPlugin(),
    preloadOrderPlugin(),
    phonePreloadPlugin(),
    serviceWorkerPlugin(),
  ],
  // The drag and drop library brings an older copy, of which it only calls `createStore`.
  resolve: { dedupe: ['redux'] },
  // The block editor's framework expects Node's name for the global object.
  define: { global: 'globalThis' },
  worker: { format: 'es' },
  build: {
    outDir: readSettings(process.env).pageDir,
    emptyOutDir: true,
    chunkSizeWarningLimit: 1000,
    // A constant that is written out where it is used needs no export from the first bundle.
    rolldownOptions: { optimization: { inlineConst: { mode: 'all', pass: 3 } } },
  },
});
