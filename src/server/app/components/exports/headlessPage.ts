import { spawn } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { connectPipe, ignoreFailure, type Pipe, type Session } from '#chromium/pipe.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { Settings } from '../../../settings.ts';
import { cannotExport } from './exportRefusals.ts';

/** The client waits two minutes. */
const TIME_LIMIT = 100 * SECOND;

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

/** For the end of the service, which would leave the profiles behind. */
export const withdrawHeadlessBrowsers = () => Promise.all([...withdrawals].map((withdraw) => withdraw()));

/** Lends a browser with an empty profile, until the time is up. */
export async function withHeadlessBrowser<Result>(
  { program, hasSandbox }: Settings['browser'],
  use: (browser: Pipe) => Promise<Result>,
) {
  if (!program) throw cannotExport('This export needs Chromium, Chrome or Edge');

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
  }, TIME_LIMIT);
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
