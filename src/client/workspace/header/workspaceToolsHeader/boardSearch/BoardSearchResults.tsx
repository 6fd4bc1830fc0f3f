import { Fragment, type RefObject, useEffect } from 'react';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { cutText } from '#common/utils/stringUtil.ts';
import { BoardSearchResultEntry } from './BoardSearchResultEntry.tsx';
import { BoardSearchResultPlaceholders } from './BoardSearchResultPlaceholders.tsx';
import { type BoardSearchListItem, getResultRowId, RESULTS_LIST_ID } from './boardSearchListItems.ts';
import type { BoardSearchFailure } from './useBoardSearchState.ts';

const shorten = (query: string) => (query.length > 15 ? `${cutText(query, 12)}...` : query);

const BoardSearchError = ({ message = 'Something went wrong', detail }: BoardSearchFailure) => (
  <div className="BoardSearchError" role="alert">
    <div className="error-message">{message}</div>
    <div className="error-detail">{detail}</div>
  </div>
);

const BoardSearchNoResults = ({ query }: { query: string }) => (
  <div className="BoardSearchPopupNoResults">
    <svg className="no-results-image" viewBox="0 0 96 64" aria-hidden="true">
      <rect x="6" y="10" width="52" height="40" rx="4" />
      <path d="M15 22h26M15 31h18" />
      <circle cx="62" cy="36" r="14" />
      <path d="m72 46 13 12" />
    </svg>
    <div className="no-results-text">No results found for "{shorten(query)}"</div>
  </div>
);

type BoardSearchResultsProps = {
  listRef: RefObject<HTMLDivElement | null>;
  query: string;
  /** What is left of the query without its filters. */
  phrase: string;
  items: readonly BoardSearchListItem[];
  /** The id of the row under the pointer or the keyboard. */
  focusedId?: string;
  currentBoardId: string | null;
  isFetching: boolean;
  failure?: BoardSearchFailure;
  onFocus: (id: string) => void;
  onResultClick?: () => void;
  onFetchMore: () => void;
};

export function BoardSearchResults(props: BoardSearchResultsProps) {
  const { listRef, query, phrase, items, focusedId, currentBoardId, isFetching, failure } = props;
  const { onFocus, onResultClick, onFetchMore } = props;

  useEffect(() => {
    if (focusedId) listRef.current?.querySelector('.focused:not(:hover)')?.scrollIntoView({ block: 'nearest' });
  }, [listRef, focusedId]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps the keyboard in the field
    <div ref={listRef} id={RESULTS_LIST_ID} className="BoardSearchResults" onMouseDown={preventDefault}>
      {items.map((item) => {
        if (item.type === 'date')
          return (
            <div key={`date ${item._id}`} className="BoardSearchResultDateMarker">
              {item.description}
            </div>
          );
        if (item.type === 'entry')
          return (
            <BoardSearchResultEntry
              key={item._id}
              result={item.result}
              phrase={phrase}
              isFocused={item._id === focusedId}
              isSelected={item._id === currentBoardId}
              onFocus={() => onFocus(item._id)}
              onOpen={onResultClick}
            />
          );
        return (
          <Fragment key={item._id}>
            {failure && <BoardSearchError {...failure} />}
            <button
              type="button"
              id={getResultRowId(item._id)}
              className={classNames('BoardSearchResultFetchMore', { focused: item._id === focusedId })}
              aria-busy={isFetching}
              onPointerMove={() => onFocus(item._id)}
              onClick={isFetching ? undefined : onFetchMore}
            >
              {isFetching && <Spinner />}
              {failure ? 'Try again' : 'Load more'}
            </button>
          </Fragment>
        );
      })}
      {isFetching && !items.some(({ type }) => type === 'fetch_more') && <BoardSearchResultPlaceholders />}
      <div role="status">{query && !isFetching && items.length === 0 && <BoardSearchNoResults query={query} />}</div>
    </div>
  );
}
