import { createDatabaseThread } from '../../databaseThread.ts';
import type { TrashSearchRequest } from '../trash/trashSearch.ts';
import type { BoardSearchRequest, SearchRequest } from './search.ts';

export type SearchOrder =
  | { kind: 'elements'; request: SearchRequest }
  | { kind: 'boards'; request: BoardSearchRequest }
  | { kind: 'trash'; request: TrashSearchRequest };

/** Answers JSON text. */
export const createSearchThread = (databasePath: string) =>
  createDatabaseThread<SearchOrder, string>(new URL('./search.worker.ts', import.meta.url), databasePath);
