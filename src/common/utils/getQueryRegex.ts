import { escapeRegExp } from 'es-toolkit';
import { fold } from './foldText.ts';

export const QueryMatchMode = { PHRASE: 0, WORD: 1 } as const;
export type QueryMatchMode = (typeof QueryMatchMode)[keyof typeof QueryMatchMode];

function splitWords(pattern: string, mode: QueryMatchMode): string {
  const words = pattern.trim().split(/ +/);
  return words.length > 1 ? `(?:${words.join(mode === QueryMatchMode.PHRASE ? ' ' : '|')})` : pattern.trim();
}

const prepareQuery = (query: string, mode: QueryMatchMode = QueryMatchMode.WORD) =>
  splitWords(escapeRegExp(fold(query)), mode);

/** A pattern for texts as `fold` leaves them. An empty query matches everywhere. */
export const getQueryRegex = (query: string, mode?: QueryMatchMode, flags = 'i') =>
  new RegExp(prepareQuery(query, mode), flags);
