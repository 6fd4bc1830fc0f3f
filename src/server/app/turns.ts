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
 * Does what many people ask for, so many things at once, in rotation: nobody waits for all that somebody else has asked
 * for. Of each person it does one thing at a time, unless `maxOfOne` says otherwise.
 */
export function createSharedTurns(maxAtOnce: number, maxOfOne = 1) {
  /** In the order in which the people come next. */
  const waiting = new Map<string, (() => Promise<void>)[]>();
  const busy = new Map<string, number>();
  let room = maxAtOnce;

  function end(person: string) {
    room += 1;
    busy.set(person, (busy.get(person) ?? 0) - 1);
    if (!busy.get(person)) busy.delete(person);
    const others = waiting.get(person);
    waiting.delete(person);
    if (others) waiting.set(person, others);
    beginNext();
  }

  function beginNext() {
    for (const [person, queue] of waiting) {
      if (room === 0) return;
      const count = busy.get(person) ?? 0;
      if (count >= maxOfOne) continue;
      const next = queue.shift();
      if (queue.length === 0) waiting.delete(person);
      room -= 1;
      busy.set(person, count + 1);
      void next?.().then(() => end(person));
    }
  }

  /** What comes first does so only among what the same person asks for. */
  return <Result>(person: string, work: () => Promise<Result>, isFirst = false) =>
    new Promise<Result>((resolve, reject) => {
      const queue = waiting.get(person) ?? [];
      const begin = () => work().then(resolve, reject);
      if (isFirst) queue.unshift(begin);
      else queue.push(begin);
      waiting.set(person, queue);
      beginNext();
    });
}
