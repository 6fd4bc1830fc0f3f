import { type ReactNode, useEffect, useRef, useState } from 'react';
import { returnFocusToSelection } from '#client/canvas/keyboard/stepThroughElements.ts';
import { useListKeyboardManager } from '#client/components/lists/useListKeyboardMananger.ts';
import { getPopupIdTriggerClass, PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { SearchFormInput } from '#client/components/search/form/SearchFormInput.tsx';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { isPlatformTablet } from '#client/platform/platformDetailsUtils.ts';
import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { parseElementQuery } from '#common/search/tokenizeQuery.ts';
import { branchSingular, pluralise } from '#common/utils/stringUtil.ts';
import { BoardSearchResults } from './BoardSearchResults.tsx';
import { navigateToBoardResultUrl } from './boardSearchActions.ts';
import { getResultRowId, isBoardSearchResultDate, RESULTS_LIST_ID } from './boardSearchListItems.ts';
import { getShownIds } from './boardSearchResultEntryUtils.ts';
import { SEARCH_FIELD_ID } from './searchPopupActions.ts';
import { useBoardSearchMaintainScrollPosition } from './useBoardSearchMaintainScrollPosition.ts';
import { useBoardSearchQueryController } from './useBoardSearchQueryController.ts';
import type { BoardSearchState } from './useBoardSearchState.ts';
import './BoardSearchPanel.scss';

const NO_FOCUS = -1;

type BoardSearchPanelProps = {
  searchState: BoardSearchState;
  /** In place of the panel's own field, whose keys move through the results. */
  field?: ReactNode;
  onResultClick?: () => void;
};

export function BoardSearchPanel({ searchState, field, onResultClick }: BoardSearchPanelProps) {
  const { searchText, setSearchText, searchSort, setSearchSort, scrollPositionRef } = searchState;
  const dispatch = useAppDispatch();
  const currentBoardId = useAppSelector(getCurrentBoardId);
  const fieldRef = useRef<HTMLInputElement>(null);
  const [focusIndex, setFocusIndex] = useState(NO_FOCUS);
  const search = useBoardSearchQueryController(searchState);
  const { query, structuredResults, totalMatches = 0 } = search;
  const { phrase } = parseElementQuery(query);
  const unit = field ? branchSingular('match', 'matches', totalMatches) : pluralise('board', totalMatches);
  const listRef = useBoardSearchMaintainScrollPosition(`${searchSort} ${query}`, scrollPositionRef);
  const navigable = structuredResults.filter((item) => !isBoardSearchResultDate(item));
  const focusedId = navigable[focusIndex]?._id;
  const hasChosen = useRef(false);
  const isAwaited = useRef(false);

  // Escape gives the focus back to the search's button, from where it goes on to what was chosen.
  useEffect(
    () => () => {
      const isAtButton = document.activeElement?.classList.contains(getPopupIdTriggerClass(PopupId.SEARCH));
      if (hasChosen.current && isAtButton) dispatch(returnFocusToSelection());
    },
    [dispatch],
  );

  function noteChoice() {
    hasChosen.current = true;
    onResultClick?.();
  }

  function activate() {
    // On a tablet the key closes the on-screen keyboard, which covers the results.
    if (focusIndex === NO_FOCUS && isPlatformTablet(platformSingleton)) return fieldRef.current?.blur();
    const isAsked = searchText.trim() === query;
    const item = isAsked && navigable[Math.max(focusIndex, 0)];
    isAwaited.current = !item && (!isAsked || search.isFetching);
    if (!item) return;
    if (item.type === 'fetch_more') return search.fetchMore();
    noteChoice();
    dispatch(navigateToBoardResultUrl(item._id, phrase, getShownIds(item.result)));
  }

  // Whoever knows a name types it and presses Return in one go, before anything is found.
  useEffect(() => {
    if (isAwaited.current) activate();
  });

  function changeText(text: string) {
    hasChosen.current = false;
    isAwaited.current = false;
    setFocusIndex(NO_FOCUS);
    setSearchText(text);
  }

  function changeSort() {
    setFocusIndex(NO_FOCUS);
    setSearchSort(searchSort === 'viewed' ? 'modified' : 'viewed');
  }

  useListKeyboardManager(
    () => setFocusIndex(Math.max(focusIndex - 1, NO_FOCUS)),
    () => setFocusIndex(Math.min(focusIndex + 1, navigable.length - 1)),
    activate,
    fieldRef,
  );

  return (
    <search className="BoardSearchPanel">
      {field ?? (
        <SearchFormInput
          fieldRef={fieldRef}
          id={SEARCH_FIELD_ID}
          text={searchText}
          onChange={changeText}
          listId={RESULTS_LIST_ID}
          focusedRowId={focusedId && getResultRowId(focusedId)}
        />
      )}
      {query && (
        <div className="search-info search-form-info">
          <span role="status">{totalMatches > 0 && `${totalMatches} ${unit}`}</span>
          {(totalMatches > 0 || search.isFetching) && (
            <button type="button" onClick={changeSort}>
              Sorted by last {searchSort}
            </button>
          )}
        </div>
      )}
      <BoardSearchResults
        listRef={listRef}
        query={query}
        phrase={phrase}
        items={structuredResults}
        focusedId={focusedId}
        currentBoardId={currentBoardId}
        isFetching={search.isFetching}
        failure={search.failure}
        onFocus={(id) => setFocusIndex(navigable.findIndex(({ _id }) => _id === id))}
        onResultClick={noteChoice}
        onFetchMore={search.fetchMore}
      />
    </search>
  );
}
