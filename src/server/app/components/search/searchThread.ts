import { createDatabaseThread } from '../../databaseThread.ts';
import { createTurns } from '../../turns.ts';
import type { TrashSearchRequest } from '../trash/trashSearch.ts';
import type { BoardSearchRequest, SearchRequest } from './search.ts';

export type SearchOrder =
  | { kind: 'elements'; request: SearchRequest }
  | { kind: 'boards'; request: BoardSearchRequest }
  | { kind: 'trash'; request: TrashSearchRequest };

/** All searches wait for one thread, but each person's only for one of another's. */
export function createSearchThread(databasePath: string) {
  const thread = createDatabaseThread<SearchOrder, string>(
    new URL('./search.worker.ts', import.meta.url),
    databasePath,
  );
  const turns = createTurns();
  return {
    ...thread,
    /** Answers JSON text. */
    ask: (userId: string, order: SearchOrder) =>
      new Promise<string>((resolve, reject) => {
        turns.take(userId, () => thread.ask(order).then(resolve, reject));
      }),
  };
}
