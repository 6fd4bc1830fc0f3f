import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';
import { connectPipe, ignoreFailure } from '#chromium/pipe.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import { getTestFlags } from './testing.ts';
import { finishesWithin } from './waiting.ts';

export type WindowBounds = { x?: number; y?: number; width: number; height: number };

type BrowserOptions = { program: string; profileDir: string; url: string; bounds: WindowBounds };

const ANSWER_TIMEOUT = 30_000;
const CLOSE_TIMEOUT = 5000;
const START_ATTEMPTS = 5;
const RETRY_DELAY = 400;

const listFlags = ({ profileDir, url, bounds }: BrowserOptions) => [
  '--remote-debugging-pipe',
  `--user-data-dir=${profileDir}`,
  `--app=${url}`,
  `--class=${APP_NAME}`,
  `--window-size=${bounds.width},${bounds.height}`,
  ...(bounds.x === undefined ? [] : [`--window-position=${bounds.x},${bounds.y}`]),
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-quic',
  ...getTestFlags(process.env),
];

/** What has no place in an application's window: offers to save the password or to translate, the list of downloads. */
const PREFERENCES = {
  credentials_enable_service: false,
  translate: { enabled: false },
  download_bubble: { partial_view_enabled: false },
};

function prepareProfile(profileDir: string) {
  const file = join(profileDir, 'Default/Preferences');
  if (existsSync(file)) return;
  mkdirSync(dirname(file), { recursive: true, mode: 0o700 });
  writeFileSync(file, JSON.stringify(PREFERENCES));
}

function spawnBrowser(options: BrowserOptions) {
  // The browser is detached: Ctrl+C in a terminal would otherwise end it before the page has saved. It still ends when
  // the pipe closes.
  const child = spawn(options.program, listFlags(options), {
    detached: true,
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
  });
  const pipe = connectPipe(child.stdio[3] as Writable, child.stdio[4] as Readable);

  let lastComplaint = '';
  child.stderr?.on('data', (text) => {
    lastComplaint = String(text).trim();
  });
  const ended = new Promise<{ status: number | null; complaint: string }>((resolve) => {
    child.once('exit', (status) => resolve({ status, complaint: lastComplaint }));
    child.once('error', (error) => resolve({ status: null, complaint: error.message }));
  });

  /** Asks the browser to close by itself: a killed one loses the last seconds of local storage. */
  async function close() {
    pipe.send('Browser.close').catch(ignoreFailure);
    if (!(await finishesWithin(CLOSE_TIMEOUT, ended))) child.kill('SIGKILL');
  }

  return { pipe, ended, close };
}

export type Browser = ReturnType<typeof spawnBrowser>;

/** Starts the browser with its one application window. Rejects with a sentence for the user. */
export async function launchBrowser(options: BrowserOptions): Promise<Browser> {
  prepareProfile(options.profileDir);
  for (let attempt = 1; attempt <= START_ATTEMPTS; attempt += 1) {
    const browser = spawnBrowser(options);
    const outcome = await finishesWithin(ANSWER_TIMEOUT, browser.pipe.send('Browser.getVersion')).then(
      (isInTime) => (isInTime ? 'answered' : 'silent'),
      () => 'ended',
    );
    if (outcome === 'answered') return browser;
    if (outcome === 'silent') {
      await browser.close();
      throw new Error(`${options.program} does not answer. A policy of this computer may forbid remote debugging.`);
    }
    const { status, complaint } = await browser.ended;
    if (status !== 0) throw new Error(`${options.program} could not be started. ${complaint}`);
    // With status 0 the browser has handed over to one that still holds the profile, usually that of the last run.
    await sleep(RETRY_DELAY);
  }
  throw new Error(`Another browser is using the profile ${options.profileDir}: close its windows.`);
}
