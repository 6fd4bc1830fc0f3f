import type { ElementMove } from '#common/elements/elementActionTypes.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import type { Rect } from '#common/maths/geometry/geometryTypes.ts';
import { isOverlapping } from '#common/maths/geometry/rect/rectComparisonUtils.ts';

const isMoveToTrash = ({ location }: ElementMove) => isLocationInTrash(location);
const isMoveFromTrash = ({ from }: ElementMove) => isLocationInTrash(from);
export const isMoveToOrFromTrash = (move: ElementMove) => isMoveToTrash(move) || isMoveFromTrash(move);

export type GetElementRect = (element: ElementLike) => Rect | null | undefined;

/** The candidates that overlap any of the elements. Sharing an edge is no overlap. */
export function getAllOverlappingElements(elements: ElementLike[], candidates: ElementLike[], getRect: GetElementRect) {
  const rects = elements.map(getRect);
  return candidates.filter((candidate) => {
    const candidateRect = getRect(candidate);
    return rects.some((rect) => isOverlapping(rect, candidateRect));
  });
}
