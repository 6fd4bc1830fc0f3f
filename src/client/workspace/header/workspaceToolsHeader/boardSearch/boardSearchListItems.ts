import type { BoardSearchResponse, BoardSearchResult } from '#common/api/searchApi.ts';
import { humanTime } from '#common/utils/humanTime.ts';
import { SECOND } from '#common/utils/timeUtil.ts';

type BoardSearchResultDate = { _id: string; type: 'date'; description: string };
type BoardSearchResultEntryItem = { _id: string; type: 'entry'; result: BoardSearchResult };
type BoardSearchFetchMore = { _id: 'fetch_more'; type: 'fetch_more' };
export type BoardSearchListItem = BoardSearchResultDate | BoardSearchResultEntryItem | BoardSearchFetchMore;

export const RESULTS_LIST_ID = 'board-search-results';
export const getResultRowId = (id: string) => `${RESULTS_LIST_ID}-${id}`;

export const isBoardSearchResultDate = (item: BoardSearchListItem) => item.type === 'date';

export const FETCH_MORE_ITEM: BoardSearchFetchMore = { _id: 'fetch_more', type: 'fetch_more' };

export const toDateItem = (_id: string, description: string): BoardSearchResultDate => ({
  _id,
  type: 'date',
  description,
});

export const toEntryItem = (result: BoardSearchResult): BoardSearchResultEntryItem => ({
  _id: result._id,
  type: 'entry',
  result,
});

/** A heading stands wherever the age changes. The top group needs none. */
export function getStructuredSearchResults({ results, sort, timestamp, size, total }: BoardSearchResponse) {
  if (results.length === 0) return [];
  const items: BoardSearchListItem[] = [];
  let heading: string | undefined;
  for (const result of results) {
    const time = sort === 'viewed' ? result.viewedTime : result.modifiedTime;
    const description = time ? humanTime((timestamp - time) / SECOND, true) : 'Never viewed';
    if (description !== heading) items.push(toDateItem(new Date(time).toISOString(), description));
    heading = description;
    items.push(toEntryItem(result));
  }
  if (size < total) items.push(FETCH_MORE_ITEM);
  return items.slice(1);
}
