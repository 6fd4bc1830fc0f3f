import { debounce } from 'es-toolkit';
import { useEffect } from 'react';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { type CanvasReturnState, saveCanvasReturnState } from '../canvasReturnStateService.ts';
import { getCanvasZoom } from '../store/canvasSelector.ts';
import { getVisibleCanvasWindowRectInGridUnits } from '../utils/canvasCoordinates.ts';

const SAVE_DELAY_MS = 300;

/** The position is read while scrolling and only written later: once the board is left, it can no longer be read. */
export function useSaveReturnState(boardId: string, viewport: HTMLElement) {
  const store = useAppStore();

  useEffect(() => {
    const save = debounce((userId: unknown, returnState: CanvasReturnState) => {
      // Signing out has cleared what was stored.
      if (getCurrentUserId(store.getState()) === userId) saveCanvasReturnState(boardId, returnState);
    }, SAVE_DELAY_MS);

    const handleScroll = () => {
      const state = store.getState();
      if (getCurrentBoardId(state) !== boardId) return;
      const { x, y } = getVisibleCanvasWindowRectInGridUnits(viewport, getGridSize(state), getCanvasZoom(state));
      save(getCurrentUserId(state), { scrollLeft: x, scrollTop: y, canvasOrigin: getCurrentBoardCanvasOrigin(state) });
    };

    viewport.addEventListener('scroll', handleScroll, { passive: true });
    window.addEventListener('pagehide', save.flush);
    return () => {
      viewport.removeEventListener('scroll', handleScroll);
      window.removeEventListener('pagehide', save.flush);
      save.flush();
    };
  }, [store, boardId, viewport]);
}
