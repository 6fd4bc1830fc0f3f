import type { RefObject } from 'react';
import { DropHoverType } from '#common/elements/elementConstants.ts';
import { getElementIds, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isNativeDrag, makeCanDropFn, validElementPermissionsPredicate } from '../../element/dnd/dropPredicates.ts';
import { dropResultFn, hasDropBeenHandled } from '../../element/dnd/dropResults.ts';
import { type DropTargetConfig, useElementDropTarget } from '../../element/dnd/useElementDropTarget.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import type { AppDispatch, GetState } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { canvasZoomScaleSelector } from '../store/canvasZoomSelector.ts';
import { getCanvasLocationFromClientPoint } from '../utils/canvasCoordinates.ts';
import { getCanvasDropLocation } from './canvasDropLocation.ts';
import { scrollNearEdges } from './edgeScroll.ts';
import { extendCanvas } from './extendCanvas.ts';

type NodeRef = RefObject<HTMLElement | null>;
type TargetProps = { boardId: string; canvasDocumentRef: NodeRef; dispatch: AppDispatch; getState: GetState };

const canDropOnCanvas = makeCanDropFn([validElementPermissionsPredicate]);
const dropOnCanvas = dropResultFn(getCanvasDropLocation);

const CANVAS_TARGET: DropTargetConfig<TargetProps> = {
  hoverType: DropHoverType.CANVAS,
  takesFiles: true,
  // The canvas looks the same under a drag, so it need not be drawn again for one.
  isHovered: () => false,

  canDrop({ getState }, monitor) {
    const permissions = getCurrentBoardPermissions(getState());
    return canDropOnCanvas({ permissions, elementPermissions: permissions }, monitor);
  },

  hover({ boardId, dispatch }, monitor, viewport) {
    scrollNearEdges(
      viewport,
      () => (monitor.isOver() ? monitor.getClientOffset() : null),
      (direction) => {
        // What the drag is over must not run away from it.
        if (monitor.canDrop() && monitor.isOver({ shallow: true }))
          dispatch(extendCanvas(boardId, viewport, direction));
      },
    );
  },

  drop({ boardId, canvasDocumentRef, dispatch, getState }, monitor, viewport) {
    if (!canvasDocumentRef.current || hasDropBeenHandled(monitor)) return undefined;
    const pointer = monitor.getClientOffset();
    if (pointer && isNativeDrag(monitor)) return { location: dispatch(getCanvasLocationFromClientPoint(pointer)) };

    const state = getState();
    const canvas = {
      boardId,
      gridSize: getGridSize(state),
      zoomScale: canvasZoomScaleSelector(state),
      origin: getCurrentBoardCanvasOrigin(state),
      documentCorner: canvasDocumentRef.current.getBoundingClientRect(),
    };
    const result = dropOnCanvas(canvas, monitor, viewport);
    const lineEnds = monitor.getItem().lineEnds?.filter((element) => getParentId(element) === boardId) ?? [];
    return (
      result && { ...result, acceptedElementIds: [...(result.acceptedElementIds ?? []), ...getElementIds(lineEnds)] }
    );
  },
};

/** Lets the viewport take dragged elements, and scroll and grow while they are held near its edges. */
export function useCanvasDropTarget(props: {
  boardId: string;
  canvasViewportRef: NodeRef;
  canvasDocumentRef: NodeRef;
}) {
  const { boardId, canvasViewportRef, canvasDocumentRef } = props;
  const { dispatch, getState } = useAppStore();
  useElementDropTarget(CANVAS_TARGET, { boardId, canvasDocumentRef, dispatch, getState }, canvasViewportRef);
}
