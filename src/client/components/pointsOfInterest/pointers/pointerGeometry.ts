import { maxBy } from 'es-toolkit';
import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { getBoundingRect } from '#common/maths/geometry/rect/rectComparisonUtils.ts';

/** Boxes nearer to each other than this would overlap. */
const GROUP_SEPARATION = 40;

export type PointerTarget = { id: string; count: number; rect: Rect };
type PlacedPointer = PointerTarget & { position: Point; angle: number; nearestRect: Rect };

const getCentre = ({ left, top, width, height }: Rect) => ({ x: left + width / 2, y: top + height / 2 });
const getGap = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y);
const between = (value: number, lower: number, upper: number) => Math.max(lower, Math.min(upper, value));

/** Touching a side is not enough to be seen. */
const isInView = (rect: Rect, view: Rect) =>
  rect.left < view.right && rect.top < view.bottom && view.left < rect.right && view.top < rect.bottom;

function getEdgePosition(rect: Rect, view: Rect, inset: number, bottomInset: number) {
  const { x, y } = getCentre(rect);
  return {
    x: Math.round(between(x, view.left + inset, view.right - inset)),
    y: Math.round(between(y, view.top + inset, view.bottom - bottomInset)),
  };
}

/** One pointer, `inset` from the view's sides, for each group of targets that lie out of view in the same direction. */
export function placePointers(
  targets: readonly PointerTarget[],
  view: Rect,
  inset: number,
  bottomInset = inset,
): PlacedPointer[] {
  const groups: { position: Point; members: PointerTarget[] }[] = [];
  for (const target of targets) {
    if (isInView(target.rect, view)) continue;
    const position = getEdgePosition(target.rect, view, inset, bottomInset);
    const group = groups.find((candidate) => getGap(candidate.position, position) < GROUP_SEPARATION);
    if (group) group.members.push(target);
    else groups.push({ position, members: [target] });
  }

  return groups.map(({ position, members }) => {
    const rect = getBoundingRect(members.map((member) => member.rect));
    const centre = getCentre(rect);
    return {
      id: members[0]?.id ?? '',
      count: members.reduce((sum, { count }) => sum + count, 0),
      rect,
      nearestRect: maxBy(members, (member) => -getGap(getCentre(member.rect), position))?.rect ?? rect,
      position,
      angle: Math.atan2(centre.y - position.y, centre.x - position.x),
    };
  });
}
