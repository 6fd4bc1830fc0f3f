import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { remove } from 'es-toolkit';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { badRequest } from '#server/app/http/refusals.ts';
import { createSharedTurns } from '#server/app/turns.ts';
import type { PictureJobs, PictureSource } from './pictureJobs.ts';

export type PictureOrder = { name: keyof PictureJobs; args: [PictureSource, ...unknown[]] };
/** After the last answer, the process only goes on with what it could not interrupt. */
export type PictureAnswer = { result?: unknown; error?: string; isLast?: boolean };

/** Each process keeps several processor cores busy. */
const MAX_PROCESSES = 2;
const IDLE_TIME = MINUTE;

const takeTurn = createSharedTurns(MAX_PROCESSES);
/** An upload waits for the first look at its file, which must not wait for pictures that are being copied. */
const takeTurnToLook = createSharedTurns(MAX_PROCESSES);
const idle: { child: ChildProcess; timer: NodeJS.Timeout }[] = [];

function startProcess() {
  const child = fork(new URL('./pictureProcess.ts', import.meta.url), { execArgv: [], serialization: 'advanced' });
  // The child ends with this process, which need not stay for it.
  child.unref();
  child.channel?.unref();
  return child;
}

function takeProcess() {
  const held = idle.pop();
  clearTimeout(held?.timer);
  return held?.child.connected ? held.child : startProcess();
}

function keepProcess(child: ChildProcess) {
  const timer = setTimeout(() => {
    remove(idle, (held) => held.child === child);
    child.kill();
  }, IDLE_TIME).unref();
  idle.push({ child, timer });
}

async function ask(child: ChildProcess, order: PictureOrder): Promise<PictureAnswer> {
  const settled = new AbortController();
  const answer = once(child, 'message', settled).then(([message]) => message);
  const end = once(child, 'exit', settled).then(() => ({ error: 'The process has ended.' }));
  child.send(order);
  return Promise.race([answer, end]).finally(() => settled.abort());
}

/**
 * Opens a picture in another process, which ends when the picture takes too long. Here it would hold the threads that
 * sign-ins and files wait for. Refuses what is no picture. `person` is who asks for it.
 */
export const runPictureJob = <Name extends keyof PictureJobs>(
  person: string,
  name: Name,
  ...args: Parameters<PictureJobs[Name]>
) => {
  const isDrawn = name !== 'isHeavyPicture' || args[1] === true;
  return (isDrawn ? takeTurn : takeTurnToLook)(person, async () => {
    const child = takeProcess();
    try {
      const { result, error, isLast } = await ask(child, { name, args });
      if (isLast) child.disconnect();
      if (error) throw badRequest('This is no picture that can be read.');
      return result as Awaited<ReturnType<PictureJobs[Name]>>;
    } finally {
      if (child.connected) keepProcess(child);
    }
  });
};
