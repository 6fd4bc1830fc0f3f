import { uniqBy } from 'es-toolkit';
import { useEffect, useMemo, useState } from 'react';
import { analyticsEvent } from '#client/analytics/analyticsGateway.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import { describeFailure } from '#client/utils/errorUtil.ts';
import { http } from '#client/utils/services/http/http.ts';
import { useRetryOnceConnected } from '#client/utils/socket/useRetryOnceConnected.ts';
import { ELEMENT_SEARCH_ROUTE, type ElementSearchHit, type ElementSearchResponse } from '#common/api/searchApi.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { noteResultLinks } from '../boardSearch/boardSearchActions.ts';
import { useFetchHistoryOnMount } from '../boardSearch/useFetchHistoryOnMount.ts';
import { addServiceHits, performQuickSearch } from './performQuickSearch.ts';

const TIMEOUT = 30 * SECOND;
const TYPING_PAUSE = 250;
const GENERAL_ERROR = 'Sorry, something went wrong. Please try again.';

type Outcome = { query: string; hits?: ElementSearchHit[]; error?: string };

async function fetchOutcome(query: string): Promise<Outcome> {
  analyticsEvent('used-search');
  try {
    const params = { query: query.toLowerCase() };
    const { data } = await http<ElementSearchResponse>({ url: ELEMENT_SEARCH_ROUTE, params, timeout: TIMEOUT });
    return { query, hits: data.results };
  } catch (error) {
    return { query, error: describeFailure(error, GENERAL_ERROR) };
  }
}

/** Answers at once from the store, and asks the service when typing pauses. An overtaken answer is dropped. */
export function useElementSearch(query: string) {
  const store = useAppStore();
  const [lastOutcome, setOutcome] = useState<Outcome>();
  const hasHistory = useFetchHistoryOnMount();
  const outcome = lastOutcome?.query === query ? lastOutcome : undefined;
  const isLoading = !!query && !outcome;
  // Local results are not renewed when one leads to another board: the rows would move under the pointer.
  const localResults = useMemo(() => performQuickSearch(store.getState(), query), [store, query, hasHistory]);

  useEffect(() => {
    if (!isLoading) return undefined;
    let isCurrent = true;
    const timer = setTimeout(async () => {
      const next = await fetchOutcome(query);
      if (!isCurrent) return;
      store.dispatch(noteResultLinks(uniqBy(next.hits ?? [], ({ boardId }) => boardId)));
      setOutcome(next);
    }, TYPING_PAUSE);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [store, query, isLoading]);

  const retry = () => setOutcome(undefined);
  useRetryOnceConnected(!!outcome?.error, retry);

  return {
    results: addServiceHits(localResults, outcome?.hits ?? []),
    isLoading,
    error: outcome?.error,
    retry,
  };
}
