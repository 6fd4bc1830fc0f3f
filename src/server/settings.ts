import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { locateBrowser } from '#chromium/locate.ts';

function getUserDataFolder(env: NodeJS.ProcessEnv) {
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support');
  if (process.platform === 'win32') return env.APPDATA ?? join(homedir(), 'AppData/Roaming');
  return env.XDG_DATA_HOME ?? join(homedir(), '.local/share');
}

export const readSettings = (env: NodeJS.ProcessEnv) => ({
  host: env.QUORVINE_HOST ?? '127.0.0.1',
  port: Number(env.QUORVINE_PORT ?? 4870),
  filesPort: Number(env.QUORVINE_FILES_PORT ?? 4871),
  dataDir: resolve(env.QUORVINE_DATA_DIR ?? join(getUserDataFolder(env), 'quorvine')),
  pageDir: resolve(env.QUORVINE_PAGE_DIR ?? join(import.meta.dirname, '../../dist/page')),
  /** Draws boards for exports. */
  browser: { program: locateBrowser(env), hasSandbox: env.QUORVINE_BROWSER_SANDBOX !== 'off' },
  /** The mail server's address, with its password. */
  mail: env.QUORVINE_MAIL || undefined,
  isOutboxOn: (env.QUORVINE_OUTBOX ?? 'on') === 'on',
});

export type Settings = ReturnType<typeof readSettings>;
