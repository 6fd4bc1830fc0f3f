import { noop } from 'es-toolkit';
import type { ReactNode } from 'react';
import { Fragment, useEffect, useRef, useState } from 'react';
import type { BoardSearchSort } from '#common/api/searchApi.ts';
import { useListKeyboardManager } from '../../../../components/lists/useListKeyboardMananger.ts';
import { Spinner } from '../../../../components/loaders/Spinner.tsx';
import { SearchFormInput } from '../../../../components/search/form/SearchFormInput.tsx';
import { getCurrentBoardId } from '../../../../currentBoard/currentBoardIdSelector.ts';
import { useAppSelector, useAppStore } from '../../../../store/storeHooks.ts';
import { fetchNavigationHistory } from '../../../../user/navigationHistory/navigationHistoryActions.ts';
import { classNames } from '../../../../utils/classNames.ts';
import { preventDefault } from '../../../../utils/dom/domUtil.ts';
import { BoardSearchResultEntry } from './BoardSearchResultEntry.tsx';
import { filterCurrentBoard, navigateToBoardResultUrl } from './boardSearchActions.ts';
import { type BoardSearchRow, getRecentBoardRows, getStructuredSearchResults } from './boardSearchRows.ts';
import { SEARCH_FIELD_ID } from './searchPopupActions.ts';
import { useBoardSearch } from './useBoardSearch.ts';
import { useCurrentBoardRow } from './useCurrentBoardRow.ts';
import './BoardSearchPanel.scss';

const TYPING_PAUSE = 250;
const NO_FOCUS = -1;

const describeTotal = (total: number) => `${total} ${total === 1 ? 'board' : 'boards'}`;
const shorten = (query: string) => (query.length > 15 ? `${query.slice(0, 12)}...` : query);
/** Does not follow later visits: the rows would move under the pointer. */
function useRecentRows() {
  const store = useAppStore();
  const [rows, setRows] = useState(() => getRecentBoardRows(store.getState()));
  useEffect(() => {
    store.dispatch(fetchNavigationHistory()).then(() => setRows(getRecentBoardRows(store.getState())), noop);
  }, [store]);
  return rows;
}

/** The text once typing has paused. The board in view is filtered by it. */
function useQuery(text: string) {
  const store = useAppStore();
  const typed = text.trim();
  const [query, setQuery] = useState(typed);
  useEffect(() => {
    if (typed === query) return undefined;
    const timer = setTimeout(() => {
      setQuery(typed);
      store.dispatch(filterCurrentBoard(typed));
    }, TYPING_PAUSE);
    return () => clearTimeout(timer);
  }, [store, typed, query]);
  return query;
}

type PanelProps = {
  text: string;
  sort: BoardSearchSort;
  /** In place of the panel's own field, whose keys move through the results. */
  field?: ReactNode;
  onOpen?: () => void;
  onTextChange: (text: string) => void;
  onSortChange: (sort: BoardSearchSort) => void;
};

export function BoardSearchPanel({ text, sort, field, onOpen, onTextChange, onSortChange }: PanelProps) {
  const store = useAppStore();
  const currentBoardId = useAppSelector(getCurrentBoardId);
  const fieldRef = useRef<HTMLInputElement>(null);
  const [focusIndex, setFocusIndex] = useState(NO_FOCUS);
  const query = useQuery(text);
  const recentRows = useRecentRows();
  const { response, isFetching, hasFailed, fetchMore } = useBoardSearch(query, sort);

  const ownRow = useCurrentBoardRow(query);
  const foundRows = getStructuredSearchResults(response, ownRow);
  const rows = query ? foundRows : recentRows;
  const canFetch = !isFetching && (hasFailed || (!!response && response.size < response.total));

  function open({ _id, innerHits }: BoardSearchRow, elementId = innerHits.find((hit) => hit._id !== _id)?._id) {
    onOpen?.();
    store.dispatch(navigateToBoardResultUrl(_id, query, elementId ? [elementId] : []));
  }

  function activate() {
    if (text.trim() !== query) return;
    const row = rows[Math.max(focusIndex, 0)];
    if (row) open(row);
    else if (canFetch) fetchMore();
  }

  function changeText(newText: string) {
    setFocusIndex(NO_FOCUS);
    onTextChange(newText);
  }

  useListKeyboardManager(
    () => setFocusIndex(Math.max(focusIndex - 1, NO_FOCUS)),
    () => setFocusIndex(Math.min(focusIndex + 1, canFetch ? rows.length : rows.length - 1)),
    activate,
    fieldRef,
  );

  return (
    <search className="BoardSearchPanel">
      {field ?? <SearchFormInput fieldRef={fieldRef} id={SEARCH_FIELD_ID} text={text} onChange={changeText} />}
      {query && (
        <div className="search-info">
          <span role="status">{response && describeTotal(Math.max(response.total, rows.length))}</span>
          <button type="button" onClick={() => onSortChange(sort === 'viewed' ? 'modified' : 'viewed')}>
            Sorted by last {sort}
          </button>
        </div>
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only keeps the keyboard in the field */}
      <div key={`${sort} ${query}`} className="BoardSearchResults" onMouseDown={preventDefault}>
        {rows.map((row, index) => (
          <Fragment key={row._id}>
            {row.heading && <div className="BoardSearchResultDateMarker">{row.heading}</div>}
            <BoardSearchResultEntry
              row={row}
              isFocused={index === focusIndex}
              isSelected={row._id === currentBoardId}
              onPoint={() => setFocusIndex(index)}
              onOpen={(elementId) => open(row, elementId)}
            />
          </Fragment>
        ))}
        {response && rows.length === 0 && <p className="search-notice">No results found for ‘{shorten(query)}’</p>}
        {hasFailed && (
          <p className="search-notice" role="alert">
            Something went wrong
          </p>
        )}
        {isFetching && (
          <div className="search-notice">
            <Spinner />
          </div>
        )}
        {canFetch && (
          <button
            type="button"
            className={classNames('BoardSearchResultFetchMore', { focused: focusIndex === rows.length })}
            onClick={fetchMore}
          >
            {hasFailed ? 'Try again' : 'Load more'}
          </button>
        )}
      </div>
    </search>
  );
}
