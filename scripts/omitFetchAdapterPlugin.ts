import type { Plugin } from 'vite';

/** In a browser axios takes XMLHttpRequest. Its adapter for `fetch` would be a fifth of its size and never run. */
export const omitFetchAdapterPlugin = (): Plugin => ({
  name: 'omit-fetch-adapter',
  apply: 'build',
  enforce: 'pre',

  load: {
    filter: { id: /\/axios\/lib\/adapters\/fetch\.js$/ },
    handler: () => 'export const getFetch = () => false, isFetchAdapter = () => false;',
  },
});
