import { getQueryRegex, QueryMatchMode } from './getQueryRegex.ts';
import { getTextParts } from './getTextParts.ts';

/** Finds the query as a phrase, whatever its case and accents. */
export function splitByMatches(text: string, query: string | null | undefined) {
  const matches = query?.trim() ? [...text.matchAll(getQueryRegex(query, QueryMatchMode.PHRASE, 'gi'))] : [];
  return getTextParts({ text, ranges: matches.map((match) => ({ offset: match.index, length: match[0].length })) });
}
