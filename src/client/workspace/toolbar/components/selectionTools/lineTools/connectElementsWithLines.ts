import { getElementBox } from '#client/canvas/layout/elementBoxes.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { createElements } from '#client/element/actions/elementCreateActions.ts';
import { reserveElementIds } from '#client/element/actions/elementIdActions.ts';
import { getCurrentBoardCanvasElements } from '#client/element/selectors/currentBoardSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { getConnectingElementIds } from '#common/lines/elementConnectionsUtils.ts';
import { LINE_MARKER_STYLE } from '#common/lines/lineConstants.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { primsAlgorithm } from './primsAlgorithm.ts';

function toNode(element: ImQVElement) {
  const { id, left, top, right, bottom } = getElementBox(element);
  return { id, ...asRect({ x: left, y: top, width: right - left, height: bottom - top }) };
}

const toEdge = ({ id, x, y }: ReturnType<typeof toNode>) => ({ x, y, snapped: true, elementId: id });

const getPairKey = (ids: string[]) => ids.toSorted().join();

/** Joins near neighbours until all hang together, in one undo step. A pair that has its line gets no second one. */
export const connectElementsWithLines =
  (ids: Iterable<string>): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const parentId = getCurrentBoardId(state);
    if (!parentId) return;

    const nodes = [...ids]
      .flatMap((id) => getElements(state).get(id) ?? [])
      .filter((element) => isElementOnCanvas(element) && !isLine(element))
      .map(toNode);
    const lines = getCurrentBoardCanvasElements(state).filter(isLine);
    const joined = new Set(lines.map((line) => getPairKey(getConnectingElementIds([line]))));
    const pairs = primsAlgorithm(nodes).filter(([start, end]) => !joined.has(getPairKey([start.id, end.id])));
    if (pairs.length === 0) return;

    const getNewId = dispatch(reserveElementIds(pairs.length));
    const { NONE } = LINE_MARKER_STYLE;
    const elements = pairs.map(([start, end], order) => ({
      id: getNewId(order),
      elementType: ElementType.LINE_TYPE,
      location: { parentId, section: BoardSection.CANVAS, position: { x: start.x, y: start.y } },
      content: { start: toEdge(start), end: toEdge(end), startStyle: NONE, endStyle: NONE },
    }));
    dispatch(createElements({ elements }));
  };
