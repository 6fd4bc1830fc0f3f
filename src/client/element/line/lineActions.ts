import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ImQVElement, LineEdge } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getElementId, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { isColumn } from '#common/elements/utils/elementTypeUtils.ts';
import { getOtherEdge, leadEdge } from '#common/lines/leadEdge.ts';
import { LINE_EDGES, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { getLineEdge, getLineLabel, getLineLabelEnabled } from '#common/lines/linePropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { createAndEditElement } from '../actions/elementEditActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { deselectAllElements } from '../selection/selectionActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getLineAims } from './utils/lineAims.ts';
import { toStoredPoint } from './utils/lineEdgeUtils.ts';

type EdgeChange = { element: ImQVElement; edge: LineEdgeName; newPosition: LineEdge };

/** Both edges after the change, counted from a position at their top left. */
function placeEdges(state: RootState, { element, edge, newPosition }: EdgeChange) {
  const gridSize = getGridSize(state);
  const otherEdge = getOtherEdge(edge);
  // The stored point of an attached edge is as old as the line's last change.
  const otherPoint = toStoredPoint(
    getLineAims(element, { elements: getElements(state), gridSize })[otherEdge].origin,
    gridSize,
  );
  const other = { ...getLineEdge(element, otherEdge), ...otherPoint };
  const from = getLocation(element);
  const { edges, position } = leadEdge({ edge, led: newPosition, other, position: from?.position });
  return { edges, location: from && { ...from, position: { ...from.position, ...position } } };
}

export const updateLineEdge =
  (change: EdgeChange): AppThunk =>
  (dispatch, getState) => {
    const { element, edge } = change;
    const id = getElementId(element) ?? '';
    const { edges, location } = placeEdges(getState(), change);
    // Somebody else may have led the other edge elsewhere, or moved the line.
    const otherEdge = getOtherEdge(edge);
    const expected = { changes: { [otherEdge]: getLineEdge(element, otherEdge) }, location: getLocation(element) };
    dispatch(updateElement({ id, changes: edges, location, expected }));

    const elements = getElements(getState());
    if (LINE_EDGES.every((each) => isColumn(elements.get(edges[each]?.elementId ?? ''))))
      dispatch(deselectAllElements());
  };

/** Makes a line of a draft that is in no store yet, with its end at the new position, and selects it. */
export const createQuickLine =
  (draft: ImQVElement, newPosition: LineEdge): AppThunk =>
  (dispatch, getState) => {
    const { edges, location } = placeEdges(getState(), { element: draft, edge: 'end', newPosition });
    if (!location) return;

    dispatch(
      createAndEditElement({
        elementType: ElementType.LINE_TYPE,
        location,
        content: edges,
        creationSource: ElementCreationSource.QUICK_LINE,
        edit: false,
      }),
    );
  };

/** Bends the line. Null straightens it. */
export const updateLineControlPoint = (id: string, control: Point | null) =>
  updateElement({ id, changes: { control } });

/** Saves the label. An emptied one is switched off, and keeps its last text for when it is switched on again. */
export const saveLineLabel =
  (id: string, text: string): AppThunk =>
  (dispatch, getState) => {
    const line = getElements(getState()).get(id);
    const lineLabelEnabled = text.trim() !== '';
    const former = getLineLabel(line);
    if (!line || (lineLabelEnabled === getLineLabelEnabled(line) && (text === former || !lineLabelEnabled))) return;
    if (lineLabelEnabled) dispatch(updateElement({ id, changes: { lineLabelEnabled, lineLabel: text } }));
    else dispatch(updateElement({ id, changes: { lineLabelEnabled }, expected: { changes: { lineLabel: former } } }));
  };
