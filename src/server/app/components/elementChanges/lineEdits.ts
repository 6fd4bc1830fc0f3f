import type { ElementUpdate } from '#common/elements/elementActionTypes.ts';
import type { ElementContent, ElementLocation, LineEdge, MaybeElement } from '#common/elements/elementModel.ts';
import { getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { isSameValue } from '#common/elements/utils/expectedElement.ts';
import { getOtherEdge, leadEdge } from '#common/lines/leadEdge.ts';
import { LINE_EDGES, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { getLineEdge } from '#common/lines/linePropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { asPoint, translate } from '#common/maths/geometry/point.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';

/** Counted from the corner of the board: a line's own position changes with either edge. */
function getEdgeOnBoard(line: MaybeElement, edge: LineEdgeName): LineEdge {
  const stored = getLineEdge(line, edge);
  return { ...stored, ...translate(getPosition(line), stored) };
}

type Edit<Place> = { changes: ElementContent; location: Place } & Pick<ElementUpdate, 'expected'>;

/** Who leads one edge of a line elsewhere sends both. The other stays where somebody else has put it meanwhile. */
export function withStoredEdge<Place extends ElementLocation>(
  { changes, location, expected }: Edit<Place>,
  stored: StoredElement,
) {
  // The edit says nothing about the layer in which the line lies.
  const placeAt = (point: Point) => ({ ...location, position: { ...stored.location?.position, ...point } });
  const other = LINE_EDGES.find((edge) => expected?.changes?.[edge]);
  const known = { content: expected?.changes, location: expected?.location };
  if (!other || isSameValue(getEdgeOnBoard(stored, other), getEdgeOnBoard(known, other)))
    return { changes, location: placeAt(asPoint(location.position ?? {})) };

  const edge = getOtherEdge(other);
  const led = getEdgeOnBoard({ content: changes, location }, edge);
  const { edges, position } = leadEdge({ edge, led, other: getEdgeOnBoard(stored, other) });
  return { changes: { ...changes, ...edges }, location: placeAt(position) };
}
