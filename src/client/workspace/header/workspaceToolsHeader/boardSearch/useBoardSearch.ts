import { uniqBy } from 'es-toolkit';
import { useEffect, useState } from 'react';
import { BOARD_SEARCH_ROUTE, type BoardSearchResponse, type BoardSearchSort } from '#common/api/searchApi.ts';
import { useAppDispatch } from '../../../../store/storeHooks.ts';
import { http } from '../../../../utils/services/http/http.ts';
import { noteResultLinks } from './boardSearchActions.ts';

const TIMEOUT = 30_000;

type Request = { query: string; sort: BoardSearchSort; offset: number };
type Outcome = { request: Request; response?: BoardSearchResponse; hasFailed?: boolean };

const fetchBoardSearch = async (params: Request) =>
  (await http<BoardSearchResponse>({ url: BOARD_SEARCH_ROUTE, params, timeout: TIMEOUT })).data;

function appendPage(before: BoardSearchResponse | undefined, page: BoardSearchResponse) {
  const results = uniqBy([...(before?.results ?? []), ...page.results], ({ _id }) => _id);
  return { ...page, results, size: page.offset + page.size };
}

/** The pages loaded so far. The answer to a request that a newer one has overtaken is dropped. */
export function useBoardSearch(query: string, sort: BoardSearchSort) {
  const dispatch = useAppDispatch();
  const [request, setRequest] = useState<Request>({ query, sort, offset: 0 });
  const [outcome, setOutcome] = useState<Outcome>();
  if (request.query !== query || request.sort !== sort) {
    setRequest({ query, sort, offset: 0 });
    setOutcome(undefined);
  }

  useEffect(() => {
    if (!request.query) return undefined;
    let isCurrent = true;
    fetchBoardSearch(request).then(
      (page) => isCurrent && setOutcome((before) => ({ request, response: appendPage(before?.response, page) })),
      () => isCurrent && setOutcome((before) => ({ request, response: before?.response, hasFailed: true })),
    );
    return () => {
      isCurrent = false;
    };
  }, [request]);

  useEffect(() => dispatch(noteResultLinks(outcome?.response?.results ?? [])), [dispatch, outcome]);

  const isFetching = !!query && outcome?.request !== request;
  return {
    response: outcome?.response,
    isFetching,
    hasFailed: !isFetching && !!outcome?.hasFailed,
    /** Also repeats a request that has failed. */
    fetchMore: () => setRequest({ query, sort, offset: outcome?.response?.size ?? 0 }),
  };
}
