import { getCanvasElementBoxes } from '#client/canvas/layout/elementBoxes.ts';
import { findNoteAt } from '#client/canvas/sketch/findNoteAt.ts';
import type { AppMiddlewareApi } from '#client/store/storeTypes.ts';
import { endAttachMode, startAttachMode } from '#client/utils/dnd/attachMode/attachModeActions.ts';
import { AttachModeType } from '#client/utils/dnd/attachMode/attachModeConstants.ts';
import { createRestTimer } from '#client/utils/dnd/attachMode/createRestTimer.ts';
import { attachModeHoveredElementIdSelector } from '#client/utils/dnd/draggingSelector.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import { isLocked } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTask } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { canBeJoined } from '../utils/canBeJoined.ts';

const ELEMENT_NODE = '.CanvasElement .Element[data-element-id]';

/**
 * Whether the element takes an edge. A to-do is joined through its list, and over a locked element an end lies free.
 */
const takesLineEdge = (element: MaybeElement) => canBeJoined(element) && !isTask(element) && !isLocked(element);

/** Knows the element under a dragged edge, and puts it into attach mode when the pointer rests there. */
export function createEdgeTargetWatcher(
  { dispatch, getState }: AppMiddlewareApi,
  viewport: HTMLElement,
  onRest: () => void,
) {
  let hoveredId: string | undefined;

  const isAttachMode = () => !!hoveredId && attachModeHoveredElementIdSelector(getState()) === hoveredId;
  const enterAttachMode = (id: string) => dispatch(startAttachMode(id, AttachModeType.LINE_EDGE));

  const restTimer = createRestTimer(() => {
    if (!hoveredId || isAttachMode() || isIconViewLike(getElements(getState()).get(hoveredId))) return;
    enterAttachMode(hoveredId);
    onRest();
  });

  function findIdAt(pointer: Point) {
    const state = getState();
    const nodes = document.elementsFromPoint(pointer.x, pointer.y);
    const ids = nodes.map((node) => node.closest<HTMLElement>(ELEMENT_NODE)?.dataset.elementId);
    // The tiny notes of a crowded board are only sketched, and have no nodes.
    if (nodes.includes(viewport)) ids.push(findNoteAt(state, viewport, getCanvasElementBoxes(state), pointer));
    return ids.find((id) => id && takesLineEdge(getElements(state).get(id)));
  }

  function leave() {
    restTimer.cancel();
    if (hoveredId && isAttachMode()) dispatch(endAttachMode(hoveredId));
    hoveredId = undefined;
  }

  return {
    leave,
    /** Starts with an edge that is pinned inside the element already. */
    startInside(id: string) {
      hoveredId = id;
      enterAttachMode(id);
    },
    follow(pointer: Point) {
      const id = findIdAt(pointer);
      if (id !== hoveredId) leave();
      hoveredId = id;
      restTimer.report(pointer);
      return { hoveredElementId: id, isConnectInsideMode: isAttachMode() };
    },
  };
}
