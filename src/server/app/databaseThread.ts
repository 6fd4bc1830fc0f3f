/*
 * Lets the main thread put orders to a worker and await the answers. Each order gets a number,
 * under which its promise waits until a message with the same number settles it. The worker starts
 * with the first order, and again with the next one after a failure.
 */
import { parentPort, type Worker } from 'node:worker_threads';
import { AppError, type AppErrorOptions, isAppError } from '#common/error/AppError.ts';
import { startThread } from './startThread.ts';

type Asked<Order> = { id: number; order: Order };
/** A refusal would lose its fields on its way out of the thread. */
type Answered = { id: number; answer?: unknown; error?: unknown; refusal?: AppErrorOptions };

/** A thread that reads the database by itself, for work that nobody else is to wait for. */
export function createDatabaseThread<Order, Answer>(file: URL, databasePath: string) {
  const waiting = new Map<number, { resolve(answer: Answer): void; reject(error: unknown): void }>();
  let worker: Worker | undefined;
  let lastId = 0;

  function settle({ id, answer, error, refusal }: Answered) {
    const asker = waiting.get(id);
    waiting.delete(id);
    if (refusal) asker?.reject(new AppError(refusal));
    else if (error === undefined) asker?.resolve(answer as Answer);
    else asker?.reject(error);
  }

  function start() {
    const thread = startThread(file, databasePath);
    // An idle worker must not keep the process from ending.
    thread.unref();
    thread.on('message', settle);
    // An uncaught error ends the thread, so nobody waiting would get an answer. Forgetting the
    // worker lets the next order start another.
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
      // Comes after the end of the thread, when no more answers can arrive.
      for (const id of [...waiting.keys()]) settle({ id, error: new Error('The service is ending.') });
    },
  };
}

function describeError(error: unknown) {
  if (!isAppError(error)) return { error };
  const { inner, name, message, code, status, details } = error;
  // The error's own fields come last, so they win over those of the same name in inner.
  return { refusal: { ...inner, name, message, code, status, details } };
}

/** The other end, within the thread. */
export const serveOrders = <Order>(answer: (order: Order) => unknown) =>
  parentPort?.on('message', ({ id, order }: Asked<Order>) => {
    // The answer is posted within the try as well, so one that cannot be copied between threads,
    // such as a promise, still reaches the asker as an error.
    try {
      parentPort?.postMessage({ id, answer: answer(order) } satisfies Answered);
    } catch (error) {
      parentPort?.postMessage({ id, ...describeError(error) } satisfies Answered);
    }
  });
