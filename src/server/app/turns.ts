import { setTimeout as wait } from 'node:timers/promises';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';

/** In ms. Nobody notices that they have waited for so long. */
const SHORT_WAIT = 50;
const LONGEST_REST = 5 * SECOND;

/**
 * While one person's work is done, everybody else waits. After long work they get as much time, before that person has
 * the next turn.
 */
export async function restSince(start: number) {
  const time = getCurrentTime() - start;
  if (time > SHORT_WAIT) await wait(Math.min(time, LONGEST_REST));
}

/** Does what each person asks for one after the other, in order of arrival. */
export function createTurns() {
  const queues = new Map<string, { last: Promise<void>; length: number }>();

  return {
    /** Answers how many of the person's requests are waiting by now. */
    take(person: string, handle: () => void | Promise<void>) {
      const queue = queues.get(person) ?? { last: Promise.resolve(), length: 0 };
      queues.set(person, queue);
      queue.length += 1;
      queue.last = queue.last
        .then(handle)
        .catch((error) => console.error('A request failed in its turn:', error))
        .then(() => {
          queue.length -= 1;
          if (queue.length === 0) queues.delete(person);
        });
      return queue.length;
    },

    async whenDone() {
      while (queues.size > 0) await Promise.all([...queues.values()].map(({ last }) => last));
    },
  };
}

/**
 * Does what many people ask for, so many things at once: each person's one after the other, and everybody's in rotation.
 * Nobody waits for all that somebody else has asked for.
 */
export function createSharedTurns(maxAtOnce: number) {
  /** In the order in which the people come next. */
  const waiting = new Map<string, (() => Promise<void>)[]>();
  const busy = new Set<string>();

  function end(person: string) {
    busy.delete(person);
    const others = waiting.get(person);
    waiting.delete(person);
    if (others) waiting.set(person, others);
    beginNext();
  }

  function beginNext() {
    for (const [person, queue] of waiting) {
      if (busy.size >= maxAtOnce) return;
      if (busy.has(person)) continue;
      const next = queue.shift();
      if (queue.length === 0) waiting.delete(person);
      busy.add(person);
      void next?.().then(() => end(person));
    }
  }

  return <Result>(person: string, work: () => Promise<Result>) =>
    new Promise<Result>((resolve, reject) => {
      const queue = waiting.get(person) ?? [];
      queue.push(() => work().then(resolve, reject));
      waiting.set(person, queue);
      beginNext();
    });
}
