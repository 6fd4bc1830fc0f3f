import { dirname, join } from 'node:path';
import { build, type Plugin } from 'vite';

const PLAIN_SCRIPT = /(?<=<script) src="([^"]+\.ts)">(?=<\/script>)/;

/** Builds the one file, and what it uses of others. */
async function buildScript(input: string) {
  const output = await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      write: false,
      modulePreload: false,
      rolldownOptions: { input, treeshake: { moduleSideEffects: false }, output: { format: 'iife' } },
    },
  });
  if (!('output' in output)) throw new Error(`${input} was not built.`);
  return output.output[0].code;
}

/** Writes a script that must not wait for the rest of the page into its markup, with all that it imports. */
export const plainScriptPlugin = (): Plugin => ({
  name: 'plain-script',
  transformIndexHtml: {
    order: 'pre',
    async handler(html, { filename }) {
      const file = PLAIN_SCRIPT.exec(html)?.[1];
      if (!file) return html;
      const code = await buildScript(join(dirname(filename), file));
      return html.replace(PLAIN_SCRIPT, () => `>${code.trim()}`);
    },
  },
});
