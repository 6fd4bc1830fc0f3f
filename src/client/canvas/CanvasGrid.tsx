import { getCurrentVisibleBoard } from '../currentBoard/currentBoardIdSelector.ts';
import { getCurrentBoardCanvasOriginPx } from '../element/selectors/currentBoardSelector.ts';
import { isPlatformIframe } from '../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../platform/platformSelector.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getCurrentUser } from '../user/currentUserSelector.ts';
import { blockTemplateInteractionSelector } from '../workspace/workspaceSelector.ts';
import { getShowBoardGrid } from './background/boardBackgroundUtils.ts';

const isGridDrawn = (state: RootState) =>
  getShowBoardGrid(getCurrentVisibleBoard(state), getCurrentUser(state)) &&
  !isPlatformIframe(getPlatformDetailsSelector(state)) &&
  !blockTemplateInteractionSelector(state);

/** The dots belong to the plane: they stay where they are when the origin moves. */
export function CanvasGrid() {
  const { x, y } = useAppSelector(getCurrentBoardCanvasOriginPx);
  const isDrawn = useAppSelector(isGridDrawn);
  return isDrawn && <div className="CanvasGrid" style={{ backgroundPosition: `${-x}px ${-y}px` }} />;
}
