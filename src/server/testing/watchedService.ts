import { type ChildProcess, execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { setTimeout as wait } from 'node:timers/promises';
import { Worker } from 'node:worker_threads';

/**
 * What somebody notices who only wants to be answered. In a thread of its own, since a test may be busy itself. Where Linux
 * tells for how long the service's main thread has worked, its waiting for a busy machine does not count.
 */
const BYSTANDER = `
  const { readFileSync } = require('node:fs');
  const { parentPort, workerData: { origin, pid } } = require('node:worker_threads');
  function getWorkingTime() {
    try {
      const fields = readFileSync('/proc/' + pid + '/task/' + pid + '/stat', 'utf8').split(') ')[1].split(' ');
      return 10 * (Number(fields[11]) + Number(fields[12]));
    } catch {
      return performance.now();
    }
  }
  async function ask() {
    const [start, startOfWork] = [performance.now(), getWorkingTime()];
    const isAnswered = await fetch(origin + '/api/ping').then(({ ok }) => ok, () => false);
    const time = Math.min(performance.now() - start, getWorkingTime() - startOfWork);
    parentPort.postMessage(isAnswered ? time : Infinity);
    setTimeout(ask, 50);
  }
  ask();`;

/** In MB. */
const readMemory = ({ pid }: ChildProcess) =>
  Number(execFileSync('ps', ['-o', 'rss=', '-p', String(pid)], { encoding: 'utf8' })) / 1024;

/** The real service in a process of its own, which an attack may end. */
export async function startWatchedService(dataDir: string) {
  const settings = { QUORVINE_DATA_DIR: dataDir, QUORVINE_PORT: '0', QUORVINE_FILES_PORT: '0' };
  const service = spawn(process.execPath, [join(import.meta.dirname, '../main.ts')], {
    env: { ...process.env, ...settings, QUORVINE_BROWSER_SANDBOX: 'off' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const ended = once(service, 'exit');
  const started = once(createInterface(service.stdout), 'line');
  const [line] = await Promise.race([started, ended.then(() => ['The service has ended.'])]);
  const origin = String(line).match(/http:\S+/)?.[0];
  if (!origin) throw new Error(String(line));

  return {
    origin,

    /** Answers the longest time in ms for which others have waited during the work, and the memory taken in MB. */
    async watch(work: () => Promise<unknown>) {
      const found = { wait: 0, memory: 0 };
      const bystander = new Worker(BYSTANDER, { eval: true, workerData: { origin, pid: service.pid } });
      bystander.on('message', (time) => {
        found.wait = Math.max(found.wait, time);
      });
      await once(bystander, 'message');
      found.wait = 0;
      const timer = setInterval(() => {
        if (service.exitCode === null) found.memory = Math.max(found.memory, readMemory(service));
      }, 100);
      try {
        await work();
        // Whoever has asked at the last moment is still to be answered.
        await Promise.race([once(bystander, 'message'), ended]);
        await wait(100);
      } finally {
        clearInterval(timer);
        await bystander.terminate();
      }
      return found;
    },

    async close() {
      service.kill();
      await ended;
    },
  };
}

export type WatchedService = Awaited<ReturnType<typeof startWatchedService>>;

/** In ms and MB: what others may notice. */
export const isUnnoticed = ({ wait: time, memory }: { wait: number; memory: number }) => time < 1000 && memory < 1000;
