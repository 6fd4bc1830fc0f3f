import type { Plugin } from 'vite';

const PRELOAD_LINK = /^ *<link rel="modulepreload".*\n/gm;

/**
 * When the service is far away, only the first two scripts find an open connection, and the others wait a round longer
 * for theirs. So the largest go first, which the browser also takes longest to read.
 */
export const preloadOrderPlugin = (): Plugin => ({
  name: 'preload-order',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      const getSize = (link: string) => {
        const file = Object.values(bundle).find(({ fileName }) => link.includes(fileName));
        return file?.type === 'chunk' ? file.code.length : 0;
      };
      const links = [...(html.match(PRELOAD_LINK) ?? [])].sort((a, b) => getSize(b) - getSize(a));
      return html.replace(PRELOAD_LINK, () => links.shift() ?? '');
    },
  },
});
