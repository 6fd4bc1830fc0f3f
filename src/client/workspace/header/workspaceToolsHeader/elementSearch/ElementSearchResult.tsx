import { shallowEqual } from 'react-redux';
import { HighlightedText } from '#client/components/HighlightedText.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { useScrollOnListItemFocus } from '#client/components/lists/useScrollOnListItemFocus.ts';
import { BoardListItem } from '#client/components/popupPanel/listItems/BoardListItem.tsx';
import { ListItemBoardIcon } from '#client/components/popupPanel/listItems/ListItemBoardIcon.tsx';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getBoardSummariesMapSelector } from '#client/element/board/summary/boardSummariesSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { branchSingular } from '#common/utils/stringUtil.ts';
import { getElementResultLink } from './elementResultLink.ts';
import { SEARCH_RESULT_TYPE } from './elementSearchConstants.ts';
import type { ElementSearchBoardResult } from './performQuickSearch.ts';

const pluralMatch = branchSingular('match', 'matches');

type ElementSearchResultProps = {
  result: ElementSearchBoardResult;
  phrase: string;
  index: number;
  focusedIndex: number;
  onOpen: () => void;
};

function useBoard({ id, boardTitle }: ElementSearchBoardResult) {
  const element = useAppSelector((state) => getElements(state).get(id));
  const summary = useAppSelector((state) => getBoardSummariesMapSelector(state)[id]);
  const content = { title: summary?.title ?? boardTitle, color: summary?.color };
  return element ?? { id, elementType: ElementType.BOARD_TYPE, content };
}

export function SearchResult({ result, phrase, index, focusedIndex, onOpen }: ElementSearchResultProps) {
  const [isFocused, ref] = useScrollOnListItemFocus<HTMLAnchorElement>({ focusedIndex, index });
  const board = useBoard(result);
  const link = useAppSelector((state) => getElementResultLink(state, result, phrase), shallowEqual);
  const gridSize = useAppSelector(getGridSize);
  const isCurrent = useAppSelector((state) => !!result.resultType && result.id === getCurrentBoardId(state));
  const isQuickNotes = result.resultType === SEARCH_RESULT_TYPE.QUICK_NOTES;
  const count = result.matchElementIds.length;

  return (
    <BoardListItem
      linkUrl={link.to}
      replaceUrl={link.replaceUrl}
      ref={ref}
      board={board}
      figure={
        isQuickNotes ? (
          <Icon name="nav-quick-notes" />
        ) : (
          <ListItemBoardIcon element={board} gridSize={gridSize} size={4} />
        )
      }
      active={isFocused}
      className={classNames(
        'ElementSearchResult SearchResultListItem',
        isQuickNotes ? 'QuickNotesSearchResult' : 'ElementSearchResultBoard',
        { focused: isFocused, current: isCurrent && !isQuickNotes },
      )}
      onClick={onOpen}
    >
      <div className="message">
        {!isQuickNotes && <HighlightedText className="title" text={getTitle(board) ?? ''} highlightText={phrase} />}
        {count > 0 && (
          <span className="results">
            {count} {pluralMatch(count)}
            {isCurrent && ' in your current board'}
            {isQuickNotes && ' in your Quick Notes'}
          </span>
        )}
      </div>
    </BoardListItem>
  );
}
