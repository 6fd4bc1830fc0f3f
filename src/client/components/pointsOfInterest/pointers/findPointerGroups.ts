import { compact, partition } from 'es-toolkit';
import type { Margins } from '#common/maths/geometry/geometryTypes.ts';
import { RECT_CORNERS, RECT_EDGES, type RectEdge } from '#common/maths/geometry/rect/rectConstants.ts';
import type { Pointer } from './pointerTypes.ts';
import {
  getClampedEdgeCenter,
  getCompletelyOverflowingEdges,
  getIsTargetOutOfView,
  getNearbyCorner,
  getOverflowingCorner,
  type RectCorner,
} from './utils/pointerOverflowUtils.ts';

/** In pixels. Boxes nearer to each other than this would overlap. */
const GROUP_SEPARATION_THRESHOLD = 30;

const CORNERS = [RECT_CORNERS.TOP_RIGHT, RECT_CORNERS.BOTTOM_RIGHT, RECT_CORNERS.BOTTOM_LEFT, RECT_CORNERS.TOP_LEFT];
const EDGES = [RECT_EDGES.top, RECT_EDGES.right, RECT_EDGES.bottom, RECT_EDGES.left];

export type PointerGroup = { pointerIds: string[]; groupType: RectEdge | RectCorner };
type PlacedPointer = {
  id: string;
  corner: RectCorner | null;
  edge?: RectEdge;
  nearby?: RectCorner | null;
  position: number;
};

function placePointer({ id, targetRect }: Pointer, layerRect: Margins): PlacedPointer | undefined {
  const target = { targetRect, layerRect };
  if (!getIsTargetOutOfView(target)) return undefined;
  const corner = getOverflowingCorner(target);
  if (corner) return { id, corner, position: 0 };
  const [edge] = getCompletelyOverflowingEdges(target);
  return { id, corner, edge, nearby: getNearbyCorner(target), position: getClampedEdgeCenter({ ...target, edge }) };
}

/** Pointers near a corner join it if something lies beyond it, or if they come from both of its edges. */
function joinCorners(placed: PlacedPointer[]) {
  for (const corner of CORNERS) {
    const nearby = placed.filter((pointer) => pointer.nearby === corner);
    const isUsed = placed.some((pointer) => pointer.corner === corner);
    if (isUsed || nearby.some(({ edge }) => edge !== nearby[0].edge))
      for (const pointer of nearby) pointer.corner = corner;
  }
}

/** Along an edge each pointer joins the one before it, however long the chain grows. */
function chainAlongEdge(placed: PlacedPointer[], edge: RectEdge) {
  const groups: PointerGroup[] = [];
  let last = Number.NEGATIVE_INFINITY;
  const onEdge = placed.filter((pointer) => !pointer.corner && pointer.edge === edge);
  for (const { id, position } of onEdge.sort((a, b) => a.position - b.position)) {
    if (position - last < GROUP_SEPARATION_THRESHOLD) groups[0].pointerIds.push(id);
    else groups.unshift({ pointerIds: [id], groupType: edge });
    last = position;
  }
  return groups;
}

/** Groups pointers that would lie on each other. Those whose target is in view get none. */
export function findPointerGroups({ pointers, layerRect }: { pointers: readonly Pointer[]; layerRect: Margins }) {
  const placed = compact(pointers.map((pointer) => placePointer(pointer, layerRect)));
  joinCorners(placed);
  const cornerGroups = CORNERS.map((corner): PointerGroup => {
    const members = placed.filter((pointer) => pointer.corner === corner);
    // Pointers to what lies beyond the corner itself come first.
    const [beyond, nearby] = partition(members, ({ edge }) => !edge);
    return { pointerIds: [...beyond, ...nearby].map(({ id }) => id), groupType: corner };
  }).filter(({ pointerIds }) => pointerIds.length > 0);
  return [...EDGES.toReversed().flatMap((edge) => chainAlongEdge(placed, edge)), ...cornerGroups];
}
