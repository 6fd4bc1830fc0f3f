import { createHash } from 'node:crypto';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const SOURCE = join(import.meta.dirname, '../src/client/offline/serviceWorker/serviceWorker.ts');
const FILE_NAME = 'service-worker.js';

/** Of the fonts only the Latin ones: for other scripts the system's font stands in while the service is away. */
const KEPT_FILES = /^assets\/.*(\.js|\.css|\.svg|-latin-\d.*\.woff2)$/;

/** Builds the service worker at the root of the page, and tells it the files of this build. */
export const serviceWorkerPlugin = (): Plugin => ({
  name: 'service-worker',
  apply: 'build',
  enforce: 'post',

  buildStart() {
    this.emitFile({ type: 'chunk', id: SOURCE, fileName: FILE_NAME });
  },

  generateBundle(_options, bundle) {
    const worker = bundle[FILE_NAME];
    if (worker?.type !== 'chunk') throw new Error('The service worker was not built.');

    const names = Object.keys(bundle).filter((name) => KEPT_FILES.test(name));
    const files = names.sort().map((name) => `/${name}`);
    const id = createHash('sha256').update(files.join()).digest('hex').slice(0, 12);
    worker.code = `const BUILD = ${JSON.stringify({ id, files })};\n${worker.code}`;
  },
});
