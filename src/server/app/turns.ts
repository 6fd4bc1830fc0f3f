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
