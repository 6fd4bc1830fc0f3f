import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getElementId, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { scale } from '#common/maths/geometry/point.ts';
import { translate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getCanvasElementRect } from '../../../canvas/layout/canvasElementRects.ts';
import { getCanvasZoom } from '../../../canvas/store/canvasSelector.ts';
import { getCurrentBoardId } from '../../../currentBoard/currentBoardIdSelector.ts';
import { getElementFilterData } from '../../../element/elementFilter/elementFilterSelector.ts';
import { getElements } from '../../../element/selectors/elementSelector.ts';
import type { RootState } from '../../../store/storeTypes.ts';
import type { PointerTarget } from './pointerGeometry.ts';

/** The matches on the canvas, in pixels of its scroll area. Far elements have no node, so each counts for what holds it. */
export function getSearchTargets(state: RootState): PointerTarget[] {
  const boardId = getCurrentBoardId(state);
  const zoom = getCanvasZoom(state);

  return Object.values(getElementFilterData(state)).flatMap(({ elementId, pass }) => {
    const holder = getBranchElements(getElements(state), elementId).find((element) => getParentId(element) === boardId);
    const rect = pass && getCanvasElementRect(state, getElementId(holder) ?? '');
    return rect ? { id: elementId, count: 1, rect: translate(zoom.translation, scale(zoom.scale, rect)) } : [];
  });
}
