import { spawn } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { connectPipe, ignoreFailure, type Session } from '#chromium/pipe.ts';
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

/** Lends a page in a browser of its own, with an empty profile. Every command is rejected once the time is up. */
export async function withHeadlessPage<Result>(
  { program, hasSandbox }: Settings['browser'],
  use: (page: Session) => Promise<Result>,
) {
  if (!program) throw cannotExport('This export needs Chromium, Chrome or Edge');

  const profileDir = await mkdtemp(join(tmpdir(), 'quorvine-export-'));
  const child = spawn(program, [...FLAGS, `--user-data-dir=${profileDir}`, ...(hasSandbox ? [] : ['--no-sandbox'])], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    timeout: TIME_LIMIT,
    killSignal: 'SIGKILL',
  });
  const ended = new Promise((resolve) => child.once('exit', resolve).once('error', resolve));
  const pipe = connectPipe(child.stdio[3] as Writable, child.stdio[4] as Readable);

  try {
    const { targetId } = await pipe
      .send<{ targetId: string }>('Target.createTarget', { url: 'about:blank' })
      .catch(() => {
        throw cannotExport('The browser for this export did not start');
      });
    const { sessionId } = await pipe.send<{ sessionId: string }>('Target.attachToTarget', { targetId, flatten: true });
    return await use(pipe.getSession(sessionId));
  } finally {
    pipe.send('Browser.close').catch(ignoreFailure);
    await ended;
    await rm(profileDir, { recursive: true, force: true, maxRetries: 5 });
  }
}
