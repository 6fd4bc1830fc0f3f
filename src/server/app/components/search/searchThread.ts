import type { Worker } from 'node:worker_threads';
import { startThread } from '../../startThread.ts';
import type { BoardSearchRequest, SearchRequest } from './search.ts';

type SearchKind = { kind: 'elements'; request: SearchRequest } | { kind: 'boards'; request: BoardSearchRequest };
export type SearchOrder = SearchKind & { id: number };
type SearchAnswer = { id: number; json?: string; error?: unknown };

/** Searches in a thread of its own, which reads the database by itself: nobody else waits for a search. */
export function createSearchThread(databasePath: string) {
  const waiting = new Map<number, { resolve(json: string): void; reject(error: unknown): void }>();
  let worker: Worker | undefined;
  let lastId = 0;

  function settle({ id, json, error }: SearchAnswer) {
    const asker = waiting.get(id);
    waiting.delete(id);
    if (json === undefined) asker?.reject(error);
    else asker?.resolve(json);
  }

  function start() {
    const thread = startThread(new URL('./search.worker.ts', import.meta.url), databasePath);
    thread.unref();
    thread.on('message', settle);
    thread.on('error', (error) => {
      worker = undefined;
      for (const id of [...waiting.keys()]) settle({ id, error });
    });
    return thread;
  }

  return {
    /** Answers JSON text. */
    search: (order: SearchKind) =>
      new Promise<string>((resolve, reject) => {
        worker ??= start();
        const id = ++lastId;
        waiting.set(id, { resolve, reject });
        worker.postMessage({ ...order, id } satisfies SearchOrder);
      }),

    async close() {
      await worker?.terminate();
      for (const id of [...waiting.keys()]) settle({ id, error: new Error('The service is ending.') });
    },
  };
}
