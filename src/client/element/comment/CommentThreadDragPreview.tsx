import { isElementAttached } from '#common/elements/utils/elementLocationUtils.ts';
import { getCollapsed } from '#common/elements/utils/elementPropertyUtils.ts';
import { scale } from '#common/maths/geometry/point.ts';
import { getCanvasZoom } from '../../canvas/store/canvasZoomSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { isAttachModeSelector } from '../../utils/dnd/draggingSelector.ts';
import { AttachedCommentsDropTarget } from '../attachedComment/AttachedCommentsDropTarget.tsx';
import { dragAndDropState } from '../dnd/dragAndDropStateSingleton.ts';
import { NO_DRAG_OFFSET } from '../dnd/dragPositionUtils.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { CommentThread } from './CommentThread.tsx';
import { CommentPin } from './collapsed/CommentPin.tsx';

/** Shows what a drop would leave: over an element that takes it, an open thread turns into a pin at the pointer. */
export function CommentThreadDragPreview(props: ElementViewProps) {
  const { element, gridSize } = props;
  const isAttachMode = useAppSelector(isAttachModeSelector);
  const zoomScale = useAppSelector((state) => getCanvasZoom(state).scale);

  const isHeldAsPin = getCollapsed(element) || isElementAttached(element);
  const tip = isHeldAsPin ? NO_DRAG_OFFSET : scale(1 / zoomScale, dragAndDropState.scaledGrabOffset ?? NO_DRAG_OFFSET);

  return (
    <>
      {isAttachMode || getCollapsed(element) ? (
        <div style={{ translate: `${tip.x}px ${tip.y}px` }}>
          <CommentPin {...props} />
        </div>
      ) : (
        <CommentThread {...props} />
      )}
      <AttachedCommentsDropTarget gridSize={gridSize} attachAtOnce={!!isHeldAsPin} />
    </>
  );
}
