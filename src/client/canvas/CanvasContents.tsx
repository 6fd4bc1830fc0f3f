import { useEffect } from 'react';
import { endOperation } from '../analytics/timing/analyticsTimingService.ts';
import { CanvasQuickLine } from '../element/line/quickLine/CanvasQuickLine.tsx';
import { requestSecondAnimationFrame } from '../utils/animationFrames.ts';
import { CanvasElementOrchestrator } from './CanvasElementOrchestrator.tsx';
import type { CanvasNodes } from './canvasNodes.ts';
import { useCanvasScrollPosition } from './scroll/useCanvasScrollPosition.ts';
import { useKeyScroll } from './scroll/useKeyScroll.ts';
import { useMovingMark } from './scroll/useMovingMark.ts';
import { useSaveReturnState } from './scroll/useSaveReturnState.ts';
import { useCanvasSize } from './useCanvasSize.ts';

/** Opens a board in three steps before the first paint: the size, the scroll, and then the elements in view. */
export function CanvasContents({ boardId, nodes: { viewport } }: { boardId: string; nodes: CanvasNodes }) {
  useCanvasSize(boardId);
  const hasScrolled = useCanvasScrollPosition(boardId, viewport);
  useSaveReturnState(boardId, viewport);
  useMovingMark(viewport);
  useKeyScroll(viewport);
  useEffect(() => requestSecondAnimationFrame(() => endOperation('boardNavigation')), []);

  return (
    hasScrolled && (
      <>
        <CanvasElementOrchestrator boardId={boardId} viewport={viewport} />
        <CanvasQuickLine boardId={boardId} />
      </>
    )
  );
}
