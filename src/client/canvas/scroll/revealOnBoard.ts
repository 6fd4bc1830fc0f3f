import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { difference, scale } from '#common/maths/geometry/point.ts';
import { translate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { saveCanvasReturnState } from '../canvasReturnStateService.ts';
import { areasMeet, getElementBox } from '../layout/elementBoxes.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { CANVAS_VIEWPORT_ID } from '../utils/canvasConstants.ts';
import { getVisibleCanvasWindowRectInGridUnitsThunk } from '../utils/canvasCoordinates.ts';

/** The way from the corner of the view to the element, in grid units. */
const MARGIN = { x: 20, y: 10 };

/** Has a board show an element of its canvas: the one in view at once, any other when it opens next. */
export const revealOnBoard =
  (boardId: string, elementId: string): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const element = getElements(state).get(elementId);
    if (!element || !isElementOnCanvas(element)) return;

    const box = getElementBox(element);
    const corner = difference(MARGIN, { x: box.left, y: box.top });
    if (boardId !== getCurrentBoardId(state)) return saveCanvasReturnState(boardId, { canvasOrigin: corner });

    const view = translate(getCurrentBoardCanvasOrigin(state), dispatch(getVisibleCanvasWindowRectInGridUnitsThunk()));
    if (areasMeet(box, view)) return;
    const { x: left, y: top } = scale(getGridSize(state) * getCanvasZoom(state).scale, difference(view, corner));
    document.getElementById(CANVAS_VIEWPORT_ID)?.scrollBy({ left, top, behavior: 'smooth' });
  };
