import { Fragment, type RefObject } from 'react';
import { SearchResultsListEmpty } from '../../../../components/search/results/SearchResultsListEmpty.tsx';
import { classNames } from '../../../../utils/classNames.ts';
import { preventDefault } from '../../../../utils/dom/domUtil.ts';
import { BoardSearchResultEntry } from './BoardSearchResultEntry.tsx';
import { BoardSearchResultPlaceholders } from './BoardSearchResultPlaceholders.tsx';
import type { BoardSearchListItem, BoardSearchResultEntryItem } from './boardSearchListItems.ts';

const shorten = (query: string) => (query.length > 15 ? `${query.slice(0, 12)}...` : query);

const BoardSearchError = () => (
  <p className="search-notice" role="alert">
    Something went wrong
  </p>
);

type BoardSearchResultsProps = {
  listRef: RefObject<HTMLDivElement | null>;
  query: string;
  items: readonly BoardSearchListItem[];
  /** Of the row under the pointer or the keyboard. */
  focusedId?: string;
  currentBoardId: string | null;
  isFetching: boolean;
  hasFailed: boolean;
  onFocus: (id: string) => void;
  onOpen: (item: BoardSearchResultEntryItem, elementId?: string) => void;
  onFetchMore: () => void;
};

export function BoardSearchResults(props: BoardSearchResultsProps) {
  const { listRef, query, items, focusedId, currentBoardId, isFetching, hasFailed, onFocus, onOpen, onFetchMore } =
    props;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps the keyboard in the field
    <div ref={listRef} className="BoardSearchResults" onMouseDown={preventDefault}>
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
              isFocused={item._id === focusedId}
              isSelected={item._id === currentBoardId}
              onFocus={() => onFocus(item._id)}
              onOpen={(elementId) => onOpen(item, elementId)}
            />
          );
        return (
          !isFetching && (
            <Fragment key={item._id}>
              {hasFailed && <BoardSearchError />}
              <button
                type="button"
                className={classNames('BoardSearchResultFetchMore', { focused: item._id === focusedId })}
                onClick={onFetchMore}
              >
                {hasFailed ? 'Try again' : 'Load more'}
              </button>
            </Fragment>
          )
        );
      })}
      {isFetching && <BoardSearchResultPlaceholders />}
      {query && !isFetching && items.length === 0 && <SearchResultsListEmpty query={shorten(query)} />}
    </div>
  );
}
