// What a line becomes when one of its points is let go at a place. The preview and the drop both ask here.
import { minBy } from 'es-toolkit';
import type { ImQVElement, LineEdge } from '#common/elements/elementModel.ts';
import { withContentChanges } from '#common/elements/elementRecord.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getOtherEdge, roundToHundredths } from '#common/lines/leadEdge.ts';
import type { LineEdgeName } from '#common/lines/lineConstants.ts';
import { getEdgeBranch, getLineEdge } from '#common/lines/linePropertyUtils.ts';
import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { getDistance } from '#common/maths/geometry/point.ts';
import {
  getBottomCenter,
  getLeftCenter,
  getRectCenterPoint,
  getRightCenter,
  getTopCenter,
} from '#common/maths/geometry/rect/rectPointUtils.ts';
import { getEdgeOutline, getLineAims, type LineSetting, toPin } from '../utils/lineAims.ts';
import { toStoredPoint } from '../utils/lineEdgeUtils.ts';
import { toStoredControl } from '../utils/lineGeometry.ts';
import { getEndpointSnappedToAngle, snapIfCloseToRightAngle } from '../utils/lineSnapAngleUtil.ts';

// These distances are in grid units.
const SNAP_RADIUS = 1;
const STRAIGHT_TOLERANCE = 0.7;

export type EdgeDrag = {
  line: ImQVElement;
  edge: LineEdgeName;
  /** The dragged point in pixels at zoom 1, from the line's position. */
  point: Point;
  hoveredElementId?: string;
  isConnectInsideMode?: boolean;
  shouldSnapToAngle?: boolean;
};

export type DraggedEdge = {
  newPosition: LineEdge;
  /** Whether the line is to stay as it is: its other end is at the hovered element already. */
  ignore?: boolean;
  /** The places inside the hovered element that draw a pinned edge to them. */
  snapPoints?: Point[];
};

const getSnapPoints = (box: Rect) =>
  [getRectCenterPoint, getTopCenter, getRightCenter, getBottomCenter, getLeftCenter].map((getPlace) => getPlace(box));

/** A line cannot join an element to itself, or to what holds it. */
function joinsElementToItself(line: ImQVElement, { elements }: LineSetting) {
  const holds = (outer: LineEdgeName, inner: LineEdgeName) =>
    getEdgeBranch(elements, line, inner).some((each) => getElementId(each) === getLineEdge(line, outer).elementId);
  return holds('start', 'end') || holds('end', 'start');
}

function getFreeEdge({ line, edge, point, shouldSnapToAngle }: EdgeDrag, setting: LineSetting): LineEdge {
  const { gridSize } = setting;
  const ends = { staticPoint: getLineAims(line, setting)[getOtherEdge(edge)].origin, flexiblePoint: point, gridSize };
  const snapped = shouldSnapToAngle ? getEndpointSnappedToAngle(ends) : snapIfCloseToRightAngle(ends);
  return { ...toStoredPoint(snapped, gridSize), snapped: false };
}

export function getDraggedEdge(drag: EdgeDrag, setting: LineSetting): DraggedEdge {
  const { line, edge, point, hoveredElementId: elementId } = drag;
  const { gridSize } = setting;
  const attachedLine = withContentChanges(line, { [edge]: { elementId } });
  const outline = getEdgeOutline(attachedLine, edge, setting);

  if (!outline) return { newPosition: getFreeEdge(drag, setting) };
  if (joinsElementToItself(attachedLine, setting)) return { newPosition: getFreeEdge(drag, setting), ignore: true };
  if (!drag.isConnectInsideMode)
    return { newPosition: { ...toStoredPoint(outline.origin, gridSize), elementId, snapped: true } };

  const snapPoints = getSnapPoints(outline.box);
  const nearest = minBy(snapPoints, (each) => getDistance(each, point)) ?? point;
  const pinned = getDistance(nearest, point) <= SNAP_RADIUS * gridSize ? nearest : point;
  const pin = toPin(pinned, outline.box);
  return {
    newPosition: { ...toStoredPoint(pinned, gridSize), elementId, snapped: true, fixed: true, pin },
    snapPoints,
  };
}

/** The control value that bends the line through the point; null for a point on its straight course. */
export function getDraggedControl(line: ImQVElement, point: Point, setting: LineSetting): Point | null {
  const control = toStoredControl(point, getLineAims(line, setting), setting.gridSize);
  return Math.abs(control.y) < STRAIGHT_TOLERANCE ? null : roundToHundredths(control);
}
