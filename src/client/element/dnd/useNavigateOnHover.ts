import { useEffect } from 'react';
import { navigateToBoard } from '../../routing/navigationActions.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { getUndoOperation } from '../../utils/undoRedo/undoRedoSelector.ts';
import { startUndoOperation } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { MOVE_OPERATION } from './dndConstants.ts';
import { markPerformingLongHoverNavigation } from './dragAndDropStateSingleton.ts';
import { FIRST_HOVER_DELAY, FURTHER_HOVER_DELAY } from './hoverDelays.ts';

/** Opens a board once a drag has rested over it. The drag goes on there, and one undo takes back both. */
export function useNavigateOnHover(hoveredBoardId: string | undefined) {
  const store = useAppStore();

  useEffect(() => {
    if (!hoveredBoardId) return undefined;

    const open = () => {
      markPerformingLongHoverNavigation();
      store.dispatch(startUndoOperation(MOVE_OPERATION));
      store.dispatch(navigateToBoard({ boardId: hoveredBoardId, keepSelection: true }));
    };
    const isOnTheWay = getUndoOperation(store.getState())?.name === MOVE_OPERATION;
    const timer = setTimeout(open, isOnTheWay ? FURTHER_HOVER_DELAY : FIRST_HOVER_DELAY);
    return () => clearTimeout(timer);
  }, [store, hoveredBoardId]);
}
