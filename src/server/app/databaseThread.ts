import { parentPort, type Worker } from 'node:worker_threads';
import { startThread } from './startThread.ts';

type Asked<Order> = { id: number; order: Order };
type Answered = { id: number; answer?: unknown; error?: unknown };

/** A thread that reads the database by itself, for work that nobody else is to wait for. */
export function createDatabaseThread<Order, Answer>(file: URL, databasePath: string) {
  const waiting = new Map<number, { resolve(answer: Answer): void; reject(error: unknown): void }>();
  let worker: Worker | undefined;
  let lastId = 0;

  function settle({ id, answer, error }: Answered) {
    const asker = waiting.get(id);
    waiting.delete(id);
    if (error === undefined) asker?.resolve(answer as Answer);
    else asker?.reject(error);
  }

  function start() {
    const thread = startThread(file, databasePath);
    thread.unref();
    thread.on('message', settle);
    thread.on('error', (error) => {
      worker = undefined;
      for (const id of [...waiting.keys()]) settle({ id, error });
    });
    return thread;
  }

  return {
    ask: (order: Order) =>
      new Promise<Answer>((resolve, reject) => {
        worker ??= start();
        const id = ++lastId;
        waiting.set(id, { resolve, reject });
        worker.postMessage({ id, order } satisfies Asked<Order>);
      }),

    async close() {
      await worker?.terminate();
      for (const id of [...waiting.keys()]) settle({ id, error: new Error('The service is ending.') });
    },
  };
}

/** The other end, within the thread. */
export const serveOrders = <Order>(answer: (order: Order) => unknown) =>
  parentPort?.on('message', ({ id, order }: Asked<Order>) => {
    try {
      parentPort?.postMessage({ id, answer: answer(order) } satisfies Answered);
    } catch (error) {
      parentPort?.postMessage({ id, error } satisfies Answered);
    }
  });
