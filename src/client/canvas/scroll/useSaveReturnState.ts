import { debounce } from 'es-toolkit';
import { useEffect } from 'react';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, reverseScale } from '#common/maths/geometry/point.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { saveCanvasReturnState } from '../canvasReturnStateService.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { getScroll } from '../utils/canvasCoordinates.ts';

const SAVE_DELAY_MS = 300;

/** The position is read while scrolling and only written later: once the board is left, it can no longer be read. */
export function useSaveReturnState(boardId: string, viewport: HTMLElement) {
  const store = useAppStore();

  useEffect(() => {
    const save = debounce((state: RootState, scroll: Point) => {
      // Nothing is saved after signing out, which has cleared what was stored.
      if (getCurrentUserId(store.getState()) !== getCurrentUserId(state)) return;
      const { scale, translation } = getCanvasZoom(state);
      const { x, y } = reverseScale(scale * getGridSize(state), difference(translation, scroll));
      saveCanvasReturnState(boardId, { scrollLeft: x, scrollTop: y, canvasOrigin: getCurrentBoardCanvasOrigin(state) });
    }, SAVE_DELAY_MS);

    const handleScroll = () => {
      const state = store.getState();
      if (getCurrentBoardId(state) === boardId) save(state, getScroll(viewport));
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
