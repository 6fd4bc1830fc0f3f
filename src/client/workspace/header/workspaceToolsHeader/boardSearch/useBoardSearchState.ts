import { useRef, useState } from 'react';
import type { BoardSearchResponse, BoardSearchSort } from '#common/api/searchApi.ts';

export type BoardSearchRequest = { query: string; sort: BoardSearchSort; offset: number };

/** In the service's words, as far as it answered. */
export type BoardSearchFailure = { message?: string; detail?: string };

/** The pages loaded so far. After a failure, without the page that was asked for last. */
export type BoardSearchOutcome = {
  request: BoardSearchRequest;
  response?: BoardSearchResponse;
  failure?: BoardSearchFailure;
};

/** The search's state outlives the panel, which finds everything as it was left. */
export function useBoardSearchState() {
  const [searchText, setSearchText] = useState('');
  const [searchSort, setSearchSort] = useState<BoardSearchSort>('viewed');
  const [searchOutcome, setSearchOutcome] = useState<BoardSearchOutcome>();
  const scrollPositionRef = useRef(0);
  return { searchText, setSearchText, searchSort, setSearchSort, searchOutcome, setSearchOutcome, scrollPositionRef };
}

export type BoardSearchState = ReturnType<typeof useBoardSearchState>;
