import { useEffect, useRef } from 'react';
import { holdFocus } from '../../utils/dom/touchScreenFocusUtils.ts';
import { BoardSearchPanel } from '../../workspace/header/workspaceToolsHeader/boardSearch/BoardSearchPanel.tsx';
import { useBoardSearchState } from '../../workspace/header/workspaceToolsHeader/boardSearch/useBoardSearchState.ts';
import { HeadedSheet } from '../structural/sheet/HeadedSheet.tsx';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { SheetSearchBar } from '../structural/sheet/searchBar/SheetSearchBar.tsx';
import { SheetType } from '../structural/sheet/sheetTypes.ts';
import './MobileSearchSheet.scss';

/** Keeps what was asked, so that the next result is one tap away. */
export function MobileSearchSheet() {
  const sheet = useSheet(SheetType.SearchTool);
  const inputRef = useRef<HTMLInputElement>(null);
  const searchState = useBoardSearchState();

  // A phone raises its keyboard only in answer to a tap, which is long over when the field has come into view.
  useEffect(() => {
    if (sheet.isSheetOpen) holdFocus();
  }, [sheet.isSheetOpen]);

  return (
    <HeadedSheet
      {...sheet}
      className="MobileSearchSheet"
      defaultSnapPoint={1}
      onOpenTransitionEnd={() => inputRef.current?.focus()}
      heading="Search"
      contentClassName="MobileSearchSheetContent"
    >
      <BoardSearchPanel
        searchState={searchState}
        field={
          <SheetSearchBar
            searchFilter={searchState.searchText}
            setSearchFilter={searchState.setSearchText}
            enterKeyHint="done"
            inputRef={inputRef}
          />
        }
        onResultClick={sheet.dispatchCloseSheet}
      />
    </HeadedSheet>
  );
}
