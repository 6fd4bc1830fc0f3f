import type { ImQVElement, ImQVElementMap, LineEdge, MaybeElement } from '../elements/elementModel.ts';
import { getBranchElements } from '../elements/utils/elementBranchUtils.ts';
import { isElementOnCanvas } from '../elements/utils/elementLocationUtils.ts';
import { getContentField, getParentId } from '../elements/utils/elementPropertyUtils.ts';
import { isBoard } from '../elements/utils/elementTypeUtils.ts';
import type { Point } from '../maths/geometry/geometryTypes.ts';
import { LINE_STYLE, LINE_WEIGHT, type LineEdgeName } from './lineConstants.ts';

const NO_EDGE: LineEdge = {};

export const getLineEdge = (line: MaybeElement, edge: LineEdgeName) => getContentField<LineEdge>(line, edge) ?? NO_EDGE;

/** How far the curve's middle lies from the middle between its ends: `x` along them, `y` across, in grid units. */
export const getLineControl = (line: MaybeElement) => getContentField<Point>(line, 'control') ?? undefined;

export const getLineStyle = (line: MaybeElement) => getContentField<string>(line, 'lineStyle') ?? LINE_STYLE.SOLID;

/** A line of any other weight could cover the board. */
export function getLineWeight(line: MaybeElement) {
  const weight = getContentField(line, 'lineWeight');
  return typeof weight === 'number' && weight > 0 ? Math.min(weight, LINE_WEIGHT.L) : LINE_WEIGHT.M;
}

export const getLineLabel = (line: MaybeElement) => getContentField<string>(line, 'lineLabel') ?? '';
export const getLineLabelEnabled = (line: MaybeElement) => Boolean(getContentField(line, 'lineLabelEnabled'));
export const isLineLabelShown = (line: MaybeElement) => getLineLabelEnabled(line) && getLineLabel(line) !== '';

/**
 * The element at an edge, then what holds it, up to the one that lies on the line's own canvas.
 * Empty for a free edge, and for one whose element is somewhere else by now.
 */
export function getEdgeBranch(elements: ImQVElementMap, line: MaybeElement, edge: LineEdgeName): ImQVElement[] {
  const branch = getBranchElements(elements, getLineEdge(line, edge).elementId);
  const onCanvas = branch.slice(0, branch.findIndex((element) => getParentId(element) === getParentId(line)) + 1);
  return isElementOnCanvas(onCanvas.at(-1)) && !onCanvas.slice(1).some(isBoard) ? onCanvas : [];
}
