import { matchFolded, type TextMatch } from './foldText.ts';
import { getQueryRegex, QueryMatchMode } from './getQueryRegex.ts';
import { getTextParts } from './getTextParts.ts';

const findMatches = (text: string, query: string | null | undefined, mode: QueryMatchMode) =>
  query?.trim() ? matchFolded(text, getQueryRegex(query, mode, 'gi')) : [];

const splitAt = (text: string, matches: TextMatch[]) =>
  getTextParts({ text, ranges: matches.map((match) => ({ offset: match.index, length: match[0].length })) });

/** The pattern comes from `getQueryRegex` and is global. */
export const splitByPattern = (text: string, pattern: RegExp) => splitAt(text, matchFolded(text, pattern));

/** Finds the query as a phrase, whatever its case and accents. */
export const splitByMatches = (text: string, query?: string | null) =>
  splitAt(text, findMatches(text, query, QueryMatchMode.PHRASE));

/** Finds each word of the query, but only where a word begins: so are people looked up by their names. */
export const splitByWordStarts = (text: string, query?: string | null) =>
  splitAt(
    text,
    findMatches(text, query, QueryMatchMode.WORD).filter(({ index }) => index === 0 || text[index - 1] === ' '),
  );
