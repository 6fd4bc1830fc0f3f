import { omit } from 'es-toolkit';
import type { DragSourceMonitor } from 'react-dnd';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementContent, ElementLike, ElementLocation } from '#common/elements/elementModel.ts';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import { createElementObject } from '#common/elements/elementRegistry.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { isLocationInTrash, isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { difference, scale, translate } from '#common/maths/geometry/point.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { DRAG_PREVIEW_ID } from '../../utils/dnd/draggingConstants.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { getPasteLocations } from '../../workspace/clipboard/pastePlacement.ts';
import { createAndEditElement } from '../actions/elementEditActions.ts';
import { getCurrentBoardCanvasOrigin } from '../selectors/currentBoardSelector.ts';
import type { ElementDragItem, ElementDropResult } from './dndTypes.ts';
import { beginDrag } from './dragLifecycleActions.ts';
import { type GetElementOffset, getDefaultElementOffset, NO_DRAG_OFFSET } from './dragPositionUtils.ts';
import { getDropMoves, isInClosedInbox, isOutOfSight } from './elementDropActions.ts';

export type CreationProps = {
  elementType: ElementType;
  currentBoardId: string;
  creationSource: ElementCreationSource;
  getDefaultContent?: () => ElementContent | undefined;
  getElementOffset?: GetElementOffset;
  /** Whether the source looks like the element: the pointer then stays on the spot that it took hold of. */
  isHeldWhereGrabbed?: boolean;
  selectOnCreate?: boolean;
  editOnCreate?: boolean;
  /** The editor of the new element that gets the focus. */
  focusInputEditorType?: string;
  /** Called on a drop in place of the plain creation. */
  customOnDrop?: (drop: { currentBoardId: string; location: ElementLocation; isInSight: boolean }) => void;
};

function buildPreviewElement({ elementType, currentBoardId, getDefaultContent }: CreationProps) {
  const location = { parentId: currentBoardId, section: BoardSection.CANVAS };
  const fields = { id: DRAG_PREVIEW_ID, elementType, location, content: getDefaultContent?.() };
  return toElementRecord(createElementObject(fields) ?? fields);
}

export const beginCreationDrag =
  (props: CreationProps, monitor: DragSourceMonitor): AppThunk<ElementDragItem> =>
  (dispatch, getState) => {
    const { creationSource, getElementOffset = getDefaultElementOffset } = props;
    const element = buildPreviewElement(props);
    const pointerInTool = difference(
      monitor.getInitialSourceClientOffset() ?? NO_DRAG_OFFSET,
      monitor.getInitialClientOffset() ?? NO_DRAG_OFFSET,
    );

    const elementOffset = props.isHeldWhereGrabbed
      ? scale(-1, pointerInTool)
      : getElementOffset({ element, gridSize: getGridSize(getState()) });

    dispatch(beginDrag({ source: creationSource, scaledGrabOffset: scale(-1, elementOffset) }));
    return {
      element,
      draggedElements: [element],
      draggedElementIds: [DRAG_PREVIEW_ID],
      scaledCustomDragOffset: translate(elementOffset, pointerInTool),
      zoomScaleOnDragSource: 1,
      hoveredTypesRegistry: {},
      dragStartTimestamp: getCurrentTime(),
    };
  };

/** Creates the element that the preview showed, and answers the ids that landed. */
const createPreviewedElement =
  (props: CreationProps, preview: ElementLike, location: ElementLocation): AppThunk<string[]> =>
  (dispatch, getState) => {
    const { elementType, currentBoardId, creationSource, customOnDrop } = props;
    // A closed inbox counts as in sight, because editing in it opens it.
    const isInSight = !isOutOfSight(getState(), location) || isInClosedInbox(getState(), location);
    if (customOnDrop) {
      customOnDrop({ currentBoardId, location, isInSight });
      return [];
    }

    const id = dispatch(
      createAndEditElement({
        elementType,
        location,
        // The preview's own thread id is left out: the new thread gets one of its own.
        content: omit(getContent(preview) ?? {}, ['threadId']),
        creationSource,
        select: isInSight && Boolean(props.selectOnCreate),
        edit: isInSight && Boolean(props.editOnCreate),
        editorKey: props.focusInputEditorType,
        transactionId: getGestureTransactionId(getState()),
      }),
    );
    return [id];
  };

/** A finger holds a new element by its middle: without this, a drop near the left edge would push the board aside. */
function keepOnCanvas(state: RootState, location: ElementLocation): ElementLocation {
  const { parentId, position } = location;
  const isOnBoard = isLocationOnCanvas(location) && parentId === getCurrentBoardId(state);
  if (!selectIsMobileAppMode(state) || !isOnBoard) return location;
  const x = Math.max(Number(position?.x ?? 0), getCurrentBoardCanvasOrigin(state).x + 1);
  return { ...location, position: { ...position, x } };
}

export const dropNewElement =
  (props: CreationProps, item: ElementDragItem, dropResult: ElementDropResult): AppThunk<string[]> =>
  (dispatch, getState) => {
    const location = getDropMoves(getState(), item, { ...dropResult, unwrapTaskLists: false })[0]?.location;
    if (!location || isLocationInTrash(location)) return [];
    return dispatch(createPreviewedElement(props, item.element, keepOnCanvas(getState(), location)));
  };

/** Creates the element in the middle of the view, for those who do not drag. */
export const createElementInView =
  (props: CreationProps): AppThunk =>
  (dispatch) => {
    const preview = buildPreviewElement(props);
    const elements = [{ elementType: props.elementType, content: getContent(preview) }];
    const [location] = dispatch(getPasteLocations({ elements }));
    if (location) dispatch(createPreviewedElement(props, preview, location));
  };
