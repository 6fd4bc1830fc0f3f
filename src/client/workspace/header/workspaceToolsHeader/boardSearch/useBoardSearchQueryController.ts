import { uniqBy } from 'es-toolkit';
import { useEffect, useMemo, useState } from 'react';
import { useAppStore } from '#client/store/storeHooks.ts';
import { describeFailure, SERVICE_ERROR_PATH } from '#client/utils/errorUtil.ts';
import { useDebounce } from '#client/utils/react/useDebounce.ts';
import { useUpdateEffect } from '#client/utils/react/useUpdateEffect.ts';
import { http } from '#client/utils/services/http/http.ts';
import { useRetryOnceConnected } from '#client/utils/socket/useRetryOnceConnected.ts';
import {
  BOARD_SEARCH_ROUTE,
  type BoardSearchResponse,
  type BoardSearchResult,
  type BoardSearchSort,
} from '#common/api/searchApi.ts';
import { parseElementQuery } from '#common/search/tokenizeQuery.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { clearFilterWithoutHits, filterCurrentBoard, noteResultLinks } from './boardSearchActions.ts';
import { FETCH_MORE_ITEM, getStructuredSearchResults } from './boardSearchListItems.ts';
import { recentBoardResultsSelector } from './boardSearchSelector.ts';
import { getCurrentBoardFilterResult } from './getCurrentBoardFilterResult.ts';
import type {
  BoardSearchFailure,
  BoardSearchOutcome,
  BoardSearchRequest,
  BoardSearchState,
} from './useBoardSearchState.ts';
import { useFetchHistoryOnMount } from './useFetchHistoryOnMount.ts';

const TYPING_PAUSE = 250;
const TIMEOUT = 30 * SECOND;

const fetchBoardSearch = async (params: BoardSearchRequest, signal: AbortSignal) =>
  (await http<BoardSearchResponse>({ url: BOARD_SEARCH_ROUTE, params, timeout: TIMEOUT, signal })).data;

function appendPage(before: BoardSearchResponse | undefined, page: BoardSearchResponse) {
  const results = uniqBy([...(before?.results ?? []), ...page.results], ({ _id }) => _id);
  return { ...page, results, size: page.offset + page.size };
}

/** The window's own result about the board in view comes first, in place of the service's. */
function withOwnResult(
  own: BoardSearchResult | undefined,
  sort: BoardSearchSort,
  response: BoardSearchResponse = { results: [], offset: 0, size: 0, total: 0, sort, timestamp: 0 },
): BoardSearchResponse {
  if (!own) return response;
  const time = response.timestamp || Date.now();
  const others = response.results.filter(({ _id }) => _id !== own._id);
  return { ...response, results: [{ ...own, viewedTime: time, modifiedTime: time }, ...others] };
}

const isAnswerTo = ({ request }: BoardSearchOutcome, query: string, sort: BoardSearchSort) =>
  request.query === query && request.sort === sort;

/** The list does not follow later visits: its rows would move under the pointer. */
function useRecentBoards() {
  const store = useAppStore();
  const isFetched = useFetchHistoryOnMount();
  return useMemo(() => recentBoardResultsSelector(store.getState()), [store, isFetched]);
}

/** The text once typing has paused. The board in view is filtered by it; afterwards, only if something was found there. */
function useDebouncedQuery(searchText: string) {
  const store = useAppStore();
  const query = useDebounce(searchText.trim(), TYPING_PAUSE);
  useUpdateEffect(() => void store.dispatch(filterCurrentBoard(parseElementQuery(query).phrase)), [store, query]);
  useEffect(() => () => void store.dispatch(clearFilterWithoutHits()), [store]);
  return query;
}

/** What the panel lists. A request that a newer one has overtaken is cancelled. */
export function useBoardSearchQueryController(searchState: BoardSearchState) {
  const { searchText, searchSort: sort, searchOutcome, setSearchOutcome } = searchState;
  const store = useAppStore();
  const query = useDebouncedQuery(searchText);
  const recentItems = useRecentBoards();
  const outcome = searchOutcome && isAnswerTo(searchOutcome, query, sort) ? searchOutcome : undefined;
  const [request, setRequest] = useState<BoardSearchRequest>(() => {
    const isRecent = outcome?.response && Date.now() - outcome.response.timestamp < MINUTE;
    return isRecent ? outcome.request : { query, sort, offset: 0 };
  });
  if (request.query !== query || request.sort !== sort) setRequest({ query, sort, offset: 0 });

  const isFetching = !!query && outcome?.request !== request;
  useEffect(() => {
    if (!isFetching) return undefined;
    const overtaken = new AbortController();
    const settle = (getOutcome: (before?: BoardSearchResponse) => Omit<BoardSearchOutcome, 'request'>) => {
      if (!overtaken.signal.aborted)
        setSearchOutcome((held) => ({ request, ...getOutcome(request.offset > 0 ? held?.response : undefined) }));
    };
    fetchBoardSearch(request, overtaken.signal).then(
      (page) => {
        store.dispatch(noteResultLinks(page.results.map((result) => ({ ...result, boardId: result._id }))));
        settle((before) => ({ response: appendPage(before, page) }));
      },
      (error) =>
        settle((before) => ({
          response: before,
          failure: propIn<BoardSearchFailure>(SERVICE_ERROR_PATH, error) ?? {
            message: describeFailure(error, 'Something went wrong'),
          },
        })),
    );
    return () => overtaken.abort();
  }, [store, request, isFetching, setSearchOutcome]);

  // The own result is not renewed when a result leads to another board: the rows would move under the pointer.
  const ownResult = useMemo(
    () => getCurrentBoardFilterResult(store.getState(), parseElementQuery(query)),
    [store, query],
  );
  const response = outcome?.response;
  const failure = isFetching ? undefined : outcome?.failure;
  const foundItems = getStructuredSearchResults(withOwnResult(ownResult, sort, response));
  // A first page that has failed can be asked for again too.
  if (failure && !foundItems.includes(FETCH_MORE_ITEM)) foundItems.push(FETCH_MORE_ITEM);

  const fetchMore = () => setRequest({ query, sort, offset: response?.size ?? 0 });
  useRetryOnceConnected(!!failure, fetchMore);

  return {
    query,
    structuredResults: query ? foundItems : recentItems,
    /** Undefined while the number is not known. */
    totalMatches: response && Math.max(response.total, ownResult ? 1 : 0),
    isFetching,
    failure,
    /** Also repeats a request that has failed. */
    fetchMore,
  };
}
