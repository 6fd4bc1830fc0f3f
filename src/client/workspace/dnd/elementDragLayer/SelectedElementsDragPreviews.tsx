import { memo, useState } from 'react';
import { canvasZoomScaleSelector } from '#client/canvas/store/canvasZoomSelector.ts';
import type { ElementDragItem } from '#client/element/dnd/dndTypes.ts';
import { NO_DRAG_OFFSET } from '#client/element/dnd/dragPositionUtils.ts';
import { getDomElements } from '#client/element/dnd/elementDragUtils.ts';
import { getElementSize } from '#client/element/elementSize.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCommentThread, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { translate } from '#common/maths/geometry/point.ts';
import type { PermissionValue } from '#common/permissions/permissionUtil.ts';
import { ElementDragPreview } from './ElementDragPreview.tsx';

export type PreviewsProps = {
  item: ElementDragItem;
  isCopy: boolean;
  /** Inside the grabbed element, at zoom 1. */
  grabPoint: Point;
  currentBoardId: string;
  permissions: PermissionValue;
};

/** From this many dragged elements on, those that are not drawn on the board are shown as blank sheets. */
const USE_PLACEHOLDERS_ON_CANVAS_COUNT = 50;

/** The pointer stays inside the window, so what lies more than a window away from it never comes into view. */
const isWithinReach = (start: number, length: number, reach: number) => start < reach && start + length > -reach;

export const SelectedElementsDragPreviews = memo(({ item, isCopy, grabPoint, ...boardProps }: PreviewsProps) => {
  const gridSize = useAppSelector(getGridSize);
  const smallestZoom = Math.min(useAppSelector(canvasZoomScaleSelector), 1);
  const [nodes] = useState(getDomElements);
  const allowPlaceholder = item.draggedElements.length >= USE_PLACEHOLDERS_ON_CANVAS_COUNT;

  const { draggedElements, lineEnds = [] } = item;
  const previews = [...draggedElements, ...lineEnds].map((element) => {
    if (isCopy && isCommentThread(element)) return null;

    const id = getElementId(element) ?? '';
    const offset = item.unscaledElementOffsetsMap?.[id];
    const { x, y } = offset ? translate(grabPoint, offset) : NO_DRAG_OFFSET;
    const size = getElementSize(element, gridSize);
    // A line may run far from its position.
    const hasBox = offset && !isLine(element);
    if (hasBox && !isWithinReach(offset.x, size.width, window.innerWidth / smallestZoom)) return null;
    if (hasBox && !isWithinReach(offset.y, size.height, window.innerHeight / smallestZoom)) return null;

    return (
      <div
        key={id}
        className={classNames('ElementDragPreviewPositioner', { 'line-end': lineEnds.includes(element) })}
        style={{ transform: `translate(${x}px, ${y}px)` }}
      >
        <ElementDragPreview
          {...boardProps}
          element={element}
          gridSize={gridSize}
          sourceNode={nodes.get(id)}
          placeholderSize={allowPlaceholder ? size : undefined}
        />
      </div>
    );
  });

  return <div className="SelectedElementsDragPreviews">{previews}</div>;
});
