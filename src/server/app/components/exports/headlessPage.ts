import { spawn } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { Semaphore } from 'es-toolkit';
import { connectPipe, ignoreFailure, type Pipe, type Session } from '#chromium/pipe.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { Settings } from '#server/settings.ts';
import { cannotExport } from './exportRefusals.ts';

/** The client waits two minutes, also for its turn. */
const TIME_LIMIT = 100 * SECOND;

/** Each browser keeps several cores busy. Ten at once would hold up everybody, and none would be done in time. */
const turns = new Semaphore(2);

const FLAGS = [
  '--headless=new',
  '--remote-debugging-pipe',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--hide-scrollbars',
];

/** For each browser that is lent out, the function that takes it away. */
const withdrawals = new Set<() => Promise<void>>();

/** Who still waits for a browser when all are taken away gets none. */
let withdrawalCount = 0;

/** For the end of the service, which would leave the profiles behind. */
export function withdrawHeadlessBrowsers() {
  withdrawalCount++;
  return Promise.all([...withdrawals].map((withdraw) => withdraw()));
}

/** Lends a browser with an empty profile when it is the caller's turn, until the time is up. */
export async function withHeadlessBrowser<Result>(
  { program, hasSandbox }: Settings['browser'],
  use: (browser: Pipe) => Promise<Result>,
) {
  if (!program) throw cannotExport('This export needs Chromium, Chrome or Edge');

  const [deadline, countBefore] = [Date.now() + TIME_LIMIT, withdrawalCount];
  await turns.acquire();
  try {
    const timeLeft = deadline - Date.now();
    if (timeLeft <= 0 || withdrawalCount !== countBefore)
      throw cannotExport('Too many exports are being made. Please try again in a minute');
    return await lendBrowser({ program, hasSandbox, timeLeft }, use);
  } finally {
    turns.release();
  }
}

type Loan = { program: string; hasSandbox: boolean; timeLeft: number };

async function lendBrowser<Result>({ program, hasSandbox, timeLeft }: Loan, use: (browser: Pipe) => Promise<Result>) {
  const profileDir = await mkdtemp(join(tmpdir(), 'quorvine-export-'));
  const child = spawn(program, [...FLAGS, `--user-data-dir=${profileDir}`, ...(hasSandbox ? [] : ['--no-sandbox'])], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  });
  const ended = new Promise((resolve) => child.once('exit', resolve).once('error', resolve));
  const browser = connectPipe(child.stdio[3] as Writable, child.stdio[4] as Readable);

  async function removeProfile() {
    await ended;
    await rm(profileDir, { recursive: true, force: true, maxRetries: 5 });
  }
  function withdraw() {
    child.kill('SIGKILL');
    return removeProfile();
  }

  withdrawals.add(withdraw);
  let isLate = false;
  const timer = setTimeout(() => {
    isLate = child.kill('SIGKILL');
  }, timeLeft);
  try {
    return await use(browser);
  } catch (error) {
    throw isLate ? cannotExport('This takes too long to draw') : error;
  } finally {
    browser.send('Browser.close').catch(ignoreFailure);
    await removeProfile();
    clearTimeout(timer);
    withdrawals.delete(withdraw);
  }
}

export async function openHeadlessPage(browser: Pipe, url = 'about:blank') {
  const { targetId } = await browser.send<{ targetId: string }>('Target.createTarget', { url }).catch(() => {
    throw cannotExport('The browser for this export did not start');
  });
  const { sessionId } = await browser.send<{ sessionId: string }>('Target.attachToTarget', { targetId, flatten: true });
  return browser.getSession(sessionId);
}

export const withHeadlessPage = <Result>(settings: Settings['browser'], use: (page: Session) => Promise<Result>) =>
  withHeadlessBrowser(settings, async (browser) => use(await openHeadlessPage(browser)));
