import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { getQueryRegex, QueryMatchMode } from '#common/utils/getQueryRegex.ts';
import { type CommentsByThread, elementContainsSearchQuery } from './elementContainsSearchQuery.ts';

type ContentSearch = { query?: string | null; elements: Iterable<ImQVElement>; threads?: CommentsByThread };

/** The ids of the elements that hold the phrase. */
export function contentSearch({ query, elements, threads }: ContentSearch) {
  if (!query) return [];
  const matches = elementContainsSearchQuery({ queryRegEx: getQueryRegex(query, QueryMatchMode.PHRASE), threads });
  return getElementIds([...elements].filter(matches));
}
