import { compact } from 'es-toolkit';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId, getModifiedBy } from '#common/elements/utils/elementPropertyUtils.ts';
import { getQueryRegex, QueryMatchMode } from '#common/utils/getQueryRegex.ts';
import {
  type CommentsByThread,
  countSearchMatches,
  elementContainsSearchQuery,
} from '../../components/search/contentSearch/elementContainsSearchQuery.ts';
import type { ElementFilter } from './elementFilterConstants.ts';

type FilterEntry = {
  elementId: string;
  /** Whether the element matches the phrase. */
  pass: boolean;
  /** How often it has the phrase. */
  matchCount: number;
  /** Whether the filter names the element. */
  focus: boolean;
  actorIds: string[];
};

/** The entries by element id, only of the elements that pass or are in focus. */
type ElementFilterData = Readonly<Record<string, FilterEntry>>;

export const NO_FILTER_DATA: ElementFilterData = {};

type FilterSource = {
  elementFilter: ElementFilter;
  currentBoard?: ImQVElement;
  currentBoardDeepChildren: Iterable<ImQVElement>;
  threads: CommentsByThread;
};

export function buildElementFilterData({
  elementFilter,
  currentBoard,
  currentBoardDeepChildren,
  threads,
}: FilterSource) {
  const { query, ids = [] } = elementFilter;
  if (!query && ids.length === 0) return NO_FILTER_DATA;

  const matches =
    query && elementContainsSearchQuery({ queryRegEx: getQueryRegex(query, QueryMatchMode.PHRASE), threads });
  const focusIds = new Set(ids);
  const data: Record<string, FilterEntry> = {};

  for (const element of compact([...currentBoardDeepChildren, currentBoard])) {
    const elementId = getElementId(element) ?? '';
    const pass = !!matches && matches(element);
    const focus = focusIds.has(elementId);
    const matchCount = pass ? countSearchMatches(element, query, threads) : 0;
    if (pass || focus) {
      data[elementId] = { elementId, pass, matchCount, focus, actorIds: compact([getModifiedBy(element)]) };
    }
  }
  return data;
}

export const getFilterFocusIds = (data: ElementFilterData) =>
  Object.values(data).flatMap(({ elementId, focus }) => (focus ? elementId : []));
