import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { PRESIGN_ROUTE, type PresignResponse } from '#common/api/attachmentsApi.ts';
import { callApi, signUp, type TestAccount } from './apiClient.ts';
import { createPng } from './sampleFiles.ts';

const MAIN = join(import.meta.dirname, '../main.ts');
/** Loaded into the process before the service, since only the process itself knows the most that it has ever used. */
const REPORTER = `data:text/javascript,process.on('message',()=>process.send(process.resourceUsage().maxRSS*1024))`;

/** The service as a process of its own, which an attack may end, and somebody beside it who only wants to go on. */
export async function startAttackedService() {
  const dataDir = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  const env = {
    ...process.env,
    QUORVINE_PORT: '0',
    QUORVINE_FILES_PORT: '0',
    QUORVINE_DATA_DIR: dataDir,
    QUORVINE_BROWSER_SANDBOX: 'off',
  };
  const child = fork(MAIN, { env, execArgv: ['--import', REPORTER], stdio: ['ignore', 'pipe', 'inherit', 'ipc'] });
  let origin = '';
  for await (const text of child.stdout ?? []) {
    origin = String(text).match(/http\S+/)?.[0] ?? '';
    if (origin) break;
  }

  // What strangers do counts for their network, which is this one, too.
  const { token } = await signUp(origin);
  let longestWait = 0;
  let isOver = false;
  async function lookOn() {
    while (!isOver) {
      const start = performance.now();
      await callApi(origin, 'ping', { token });
      longestWait = Math.max(longestWait, performance.now() - start);
      await wait(20);
    }
  }
  const lookingOn = lookOn();

  return {
    origin,
    signUp: () => signUp(origin),

    /** What somebody else has noticed by now: in ms, and in bytes. */
    async getDamage() {
      isOver = true;
      await lookingOn;
      child.send('');
      const [memory] = (await once(child, 'message')) as [number];
      return { longestWait, memory };
    },

    async close() {
      isOver = true;
      const ended = child.exitCode ?? once(child, 'exit');
      child.kill('SIGKILL');
      await ended;
      await rm(dataDir, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

/** Stores a picture of nearly the largest size, and answers its address. */
export async function storeLargePicture(origin: string, { token, homeId }: TestAccount, padding = 49e6) {
  const data = Buffer.concat([await createPng(500, 500), Buffer.alloc(padding)]);
  const body = {
    filename: 'a.png',
    contentType: 'image/png',
    elementId: homeId,
    fileType: 'IMAGE',
    fileSize: data.length,
  };
  const { presignedUrl } = (await callApi<PresignResponse>(origin, PRESIGN_ROUTE, { token, body })).body;
  await fetch(presignedUrl, { method: 'PUT', body: data, headers: { 'Content-Type': '' } });
  return presignedUrl.replace(/\?.*/, '');
}
