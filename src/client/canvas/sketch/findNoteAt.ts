import { canvasElementSorter } from '#common/elements/utils/elementSortUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { reverseScale, translate } from '#common/maths/geometry/point.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getClipboardCutIds } from '../../workspace/clipboard/clipboardSelectors.ts';
import { areasMeet, type ElementBox } from '../layout/elementBoxes.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { clientPointToCanvasPoint } from '../utils/canvasCoordinates.ts';

/** The uppermost of the boxes at a point of the window, whether or not its note is in the page. */
export function findNoteAt(state: RootState, viewport: HTMLElement, boxes: readonly ElementBox[], pointer: Point) {
  const onDocument = clientPointToCanvasPoint(viewport, pointer, getCanvasZoom(state));
  const { x, y } = translate(getCurrentBoardCanvasOrigin(state), reverseScale(getGridSize(state), onDocument));
  const point = { left: x, right: x, top: y, bottom: y };
  const cutIds = getClipboardCutIds(state);
  const hits = boxes.filter((box) => box.isNote && areasMeet(box, point) && !cutIds.has(box.id));
  return hits.sort((a, b) => canvasElementSorter(a.element, b.element)).at(-1)?.id;
}
