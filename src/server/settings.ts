import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { locateBrowser } from '#chromium/locate.ts';
import { readMailServer } from './app/components/mail/mailServer.ts';

function getUserDataFolder(env: NodeJS.ProcessEnv) {
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support');
  if (process.platform === 'win32') return env.APPDATA || join(homedir(), 'AppData/Roaming');
  return env.XDG_DATA_HOME || join(homedir(), '.local/share');
}

const MAX_PORT = 65_535;

function readPort(env: NodeJS.ProcessEnv, name: string, standard: number) {
  const text = env[name];
  const port = text ? Number(text) : standard;
  if (Number.isInteger(port) && port >= 0 && port <= MAX_PORT) return port;
  throw new Error(`${name} must be the number of a port, such as ${standard}, and not "${text}".`);
}

function readSwitch(env: NodeJS.ProcessEnv, name: string) {
  const text = env[name];
  if (text && !['on', 'off'].includes(text)) throw new Error(`${name} must be "on" or "off", and not "${text}".`);
  return text !== 'off';
}

function readOrigin(env: NodeJS.ProcessEnv, name: string) {
  const text = env[name];
  if (!text) return undefined;
  const url = URL.parse(text);
  // An address that holds no more than its origin.
  if (url && /^https?:$/.test(url.protocol) && url.href === `${url.origin}/`) return url.origin;
  throw new Error(`${name} must be an address without a path, such as https://boards.example.org, and not "${text}".`);
}

/** Uploads are not trusted, so they need an origin of their own. */
function readPorts(env: NodeJS.ProcessEnv) {
  const port = readPort(env, 'QUORVINE_PORT', 4870);
  const filesPort = readPort(env, 'QUORVINE_FILES_PORT', 4871);
  if (port && port === filesPort) throw new Error('QUORVINE_PORT and QUORVINE_FILES_PORT must be two different ports.');
  return { port, filesPort };
}

/** The addresses under which browsers reach the two ports, when that is not by the ports themselves. */
function readPublicOrigins(env: NodeJS.ProcessEnv) {
  const url = readOrigin(env, 'QUORVINE_URL');
  const filesUrl = readOrigin(env, 'QUORVINE_FILES_URL');
  if (!url !== !filesUrl) throw new Error('QUORVINE_URL and QUORVINE_FILES_URL belong together: set both or neither.');
  if (url && url === filesUrl)
    throw new Error('QUORVINE_URL and QUORVINE_FILES_URL must be two addresses that differ in their host or port.');
  if (url?.startsWith('https:') && !filesUrl?.startsWith('https:'))
    throw new Error(
      'QUORVINE_FILES_URL must begin with https, as QUORVINE_URL does: browsers block the files otherwise.',
    );
  return { url, filesUrl };
}

/** The mail server's address, with its password. */
function readMail({ QUORVINE_MAIL: mail }: NodeJS.ProcessEnv) {
  if (mail) readMailServer(mail);
  return mail || undefined;
}

/** An empty setting counts as none. One that makes no sense is refused by its name. */
export const readSettings = (env: NodeJS.ProcessEnv) => ({
  host: env.QUORVINE_HOST || '127.0.0.1',
  ...readPorts(env),
  ...readPublicOrigins(env),
  dataDir: resolve(env.QUORVINE_DATA_DIR || join(getUserDataFolder(env), 'quorvine')),
  pageDir: resolve(env.QUORVINE_PAGE_DIR || join(import.meta.dirname, '../../dist/page')),
  /** Draws boards for exports. */
  browser: { program: locateBrowser(env), hasSandbox: readSwitch(env, 'QUORVINE_BROWSER_SANDBOX') },
  mail: readMail(env),
  isOutboxOn: readSwitch(env, 'QUORVINE_OUTBOX'),
  /** Set by `npm run dev`, whose page has another port. */
  devPage: readOrigin(env, 'QUORVINE_DEV_PAGE'),
});

export type Settings = ReturnType<typeof readSettings>;

/** For the start of a program, which a wrong setting ends with a sentence. */
export function readSettingsOrEnd() {
  try {
    return readSettings(process.env);
  } catch (error) {
    console.error((error as Error).message);
    process.exit(1);
  }
}
