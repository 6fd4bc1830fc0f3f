import { useEffect } from 'react';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { fetchBoard } from '../../element/board/boardService.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { getCurrentUserQuickNotesRootId } from '../../user/currentUserSelector.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';

/** Fetches the quick notes early, so that the toolbar's tab shows them at once. A guest has none. */
export function useFetchQuickNotesOnMount() {
  const store = useAppStore();
  const boardId = useAppSelector(getCurrentUserQuickNotesRootId);

  useEffect(() => {
    if (!boardId || boardId === getCurrentBoardId(store.getState())) return;
    store.dispatch(fetchBoard({ boardId, loadAncestors: false })).catch(ignoreFetchFailure);
  }, [store, boardId]);
}
