import { useAppSelector } from '#client/store/storeHooks.ts';
import { LoadableQuickLineCreationTool } from '../loadableLineViews.ts';
import { getQuickLineElementId } from './quickLineSelector.ts';

/** One handle serves the whole canvas, so that no element pays for it and none cuts it off. */
export function CanvasQuickLine({ boardId }: { boardId: string }) {
  const elementId = useAppSelector(getQuickLineElementId);
  return elementId && <LoadableQuickLineCreationTool key={elementId} elementId={elementId} currentBoardId={boardId} />;
}
