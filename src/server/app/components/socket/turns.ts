/** Handles each user's messages one after the other, in order of arrival. */
export function createTurns() {
  const queues = new Map<string, { last: Promise<void>; length: number }>();

  return {
    /** Answers how many of the user's messages are waiting by now. */
    take(userId: string, handle: () => void | Promise<void>) {
      const queue = queues.get(userId) ?? { last: Promise.resolve(), length: 0 };
      queues.set(userId, queue);
      queue.length += 1;
      queue.last = queue.last
        .then(handle)
        .catch((error) => console.error('A socket message failed:', error))
        .then(() => {
          queue.length -= 1;
          if (queue.length === 0) queues.delete(userId);
        });
      return queue.length;
    },

    async whenDone() {
      while (queues.size > 0) await Promise.all([...queues.values()].map(({ last }) => last));
    },
  };
}
