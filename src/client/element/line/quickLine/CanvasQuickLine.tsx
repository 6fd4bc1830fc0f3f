import { useAppSelector } from '../../../store/storeHooks.ts';
import { LazyQuickLineCreationTool } from '../lazyLineViews.ts';
import { getQuickLineElementId } from './quickLineSelector.ts';

/** One handle serves the whole canvas, so that no element pays for it and none cuts it off. */
export function CanvasQuickLine({ boardId }: { boardId: string }) {
  const elementId = useAppSelector(getQuickLineElementId);
  return elementId && <LazyQuickLineCreationTool key={elementId} elementId={elementId} currentBoardId={boardId} />;
}
