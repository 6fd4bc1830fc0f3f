import type { Plugin } from 'vite';

const PHONE_SCREEN = '(max-width: 600px)';

/** Has phones ask for their layout while the first scripts are being read, and not only when these have run. */
export const phonePreloadPlugin = (): Plugin => ({
  name: 'phone-preload',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      const layout = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === 'phone');
      if (layout?.type !== 'chunk') throw new Error('The page has no bundle for phones.');

      const files = [layout.fileName, ...layout.imports].filter((file) => !html.includes(file));
      return files.map((file) => ({
        tag: 'link',
        attrs: { rel: 'modulepreload', crossorigin: true, fetchpriority: 'low', media: PHONE_SCREEN, href: `/${file}` },
        injectTo: 'head',
      }));
    },
  },
});
