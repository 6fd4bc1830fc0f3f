// Everything here is in grid units on the board's plane, so it holds at any zoom and for elements that are not drawn.
import { clamp, compact, minBy } from 'es-toolkit';
import type { PlaneArea } from '../../canvas/layout/elementBoxes.ts';

export type Neighbour = PlaneArea & {
  id: string;
  isMovable: boolean;
  /** A line stands in nobody's way. */
  isLine?: boolean;
  /** Drawings and most lines are not shifted, but travel with what they lie on. */
  isLoose?: boolean;
  /** Where it stood before it was first shifted. */
  originalTop?: number;
};

/** Without a distance, it only asks for the place to be remembered. */
export type Shift = { id: string; distance: number; saveOriginalLocation: boolean };

export type BoxChange = {
  id: string;
  before: PlaneArea;
  after: PlaneArea;
  /** The only ones that it has run over, where that is known. */
  coveredIds?: ReadonlySet<string>;
  /** What shares its place with it by somebody's hand, where `before` does not tell. */
  stayingIds?: ReadonlySet<string>;
  /** Where a neighbour stood before others that have grown in the same frame shifted it. */
  getFormerTop?: (id: string) => number | undefined;
};

type Canvas = {
  neighbours: readonly Neighbour[];
  gridSize: number;
  /** The canvas's upper edge. */
  minTop: number;
  /** Whether the two lie on each other though no hand has put them there. Then they are no pile. */
  isAccident?: (id: string, otherId: string) => boolean;
};

/** A growing element keeps up to this much room below itself. */
const MAX_GAP = 3;
/** What lies this near below an element follows it up again. */
const REACH = 4;
/** An edge that is this many pixels short of the middle between two grid lines already counts to the lower one. */
const EDGE_ALLOWANCE_PX = 4;

/** Places are whole numbers, and heights are not: what was shifted may stand this far under an edge. */
const TOLERANCE = 0.15;
/** A hand sets things down to the unit. What it has put less than that over an edge was meant to stand next to it. */
const HAND_UNIT = 1;

/** Touching is no overlap. `extra` lowers the bottom of the area. */
const overlaps = (box: PlaneArea, area: PlaneArea, extra = 0) =>
  box.left < area.right && box.right > area.left && box.top < area.bottom + extra && box.bottom > area.top;

/** How much of a stretch lies in another one. That of a level or upright line can be a point. */
const getShare = ([start, end]: number[], [from, to]: number[]) =>
  start === end
    ? Number(start >= from && start <= to)
    : clamp((Math.min(end, to) - Math.max(start, from)) / (end - start), 0, 1);

/** As people see it: what only reaches over with a corner stands beside it, and a line may lead from there elsewhere. */
function standsOn(box: Neighbour, base: Neighbour) {
  if (base.isLine) return false;
  const width = getShare([box.left, box.right], [base.left, base.right]);
  const height = getShare([box.top, box.bottom], [base.top, base.bottom]);
  return width * height >= (box.isLine ? 1 : 0.5);
}

/** A drawing carries nothing along. */
const liesOn = (box: Neighbour, base: Neighbour) => !base.isLoose && standsOn(box, base);

export const areOnEachOther = (a: PlaneArea, b: PlaneArea) =>
  a.left < b.right && a.right > b.left && Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top) > TOLERANCE;

const arePiledUp = (a: PlaneArea, b: PlaneArea) =>
  Math.min(a.right, b.right) - Math.max(a.left, b.left) >= HAND_UNIT &&
  Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top) >= HAND_UNIT;

const isBelow = (box: PlaneArea, area: PlaneArea) => box.top > area.bottom - HAND_UNIT;

const movedBy = <Box extends PlaneArea>(box: Box, distance = 0): Box => ({
  ...box,
  top: box.top + distance,
  bottom: box.bottom + distance,
});

/** How far the box has to go for this change alone. */
function getShift(box: Neighbour, change: BoxChange, canvas: Canvas): Shift | undefined {
  const { id } = box;
  const { before, after, coveredIds } = change;
  const growth = after.bottom - before.bottom;
  if (!box.isMovable || box.isLoose || (coveredIds && !coveredIds.has(id))) return undefined;
  // An icon that turns into a card grows sideways, too.
  const isBeside = box.left >= before.right || box.right <= before.left;
  // What is pulled up stops below the others, and pushes none of them.
  const isPulled = after.top < before.top;
  const isNewlyCovered = !isPulled && overlaps(box, after) && !overlaps(box, before);
  const isNear = growth !== 0 && overlaps(box, growth > 0 ? after : before, REACH);
  if (!isNear && !isNewlyCovered) return undefined;

  const toGridLine = (bottom: number) => Math.round(bottom + EDGE_ALLOWANCE_PX / canvas.gridSize);
  const former = { ...box, top: change.getFormerTop?.(id) ?? box.top };
  const room = former.top - toGridLine(before.bottom);
  const distance =
    toGridLine(after.bottom) + (room < 0 && (growth < 0 || isBeside) ? 1 : clamp(room, 0, MAX_GAP)) - box.top;

  // What somebody has laid on it stays there, and so does what reaches a hair over its upper edge.
  if (overlaps(box, before) && !isBelow(box, before)) return undefined;
  if (growth < 0 && !isNewlyCovered) {
    if (overlaps(box, after)) return undefined;
    const limit = (box.originalTop ?? canvas.minTop) - box.top;
    return { id, distance: Math.min(0, Math.max(distance, limit)), saveOriginalLocation: false };
  }

  if (overlaps(box, after, MAX_GAP) && distance > 0) return { id, distance, saveOriginalLocation: room > MAX_GAP };
  // It has come within reach, and must not be pulled above this place when the element shrinks again.
  return overlaps(former, before, REACH) ? undefined : { id, distance: 0, saveOriginalLocation: true };
}

/** Before it was shifted. */
const hasStoodOn = (box: Neighbour, base: Neighbour) =>
  box.originalTop !== undefined && standsOn(movedBy(box, box.originalTop - box.top), base);

/** What is pulled up stops one unit below whatever else is above it. */
function getUpwardLimit(box: Neighbour, growth: number, others: Neighbour[]) {
  const band = { ...box, top: box.top + growth - 2, bottom: box.top };
  const obstacles = others.filter((other) => !other.isLine && overlaps(other, band) && !arePiledUp(other, box));
  return Math.max(...obstacles.map(({ bottom }) => Math.round(bottom) + 1 - box.top));
}

/** The shifts of the neighbours of a box whose bottom edge has moved, and of theirs in turn. Each is named once. */
export function calculateCollisionMoves(first: BoxChange, canvas: Canvas): Shift[] {
  const shifts = new Map<string, Shift>();
  const waiting = new Map<string, BoxChange & { candidates: Neighbour[] }>();
  /** What has made others move. In a heap it may be moved by them in turn, which must not go round for ever. */
  const settledIds = new Set<string>();
  const { isAccident = () => false } = canvas;
  const neighbours = canvas.neighbours.filter(({ id }) => id !== first.id && !first.stayingIds?.has(id));
  const movable = neighbours.filter(({ isMovable }) => isMovable);

  /** The box with all that lies on it, and with what it lies on itself, if that stands wholly under the element. */
  function getPile(box: Neighbour, { id, before }: BoxChange) {
    const isUnder = (base: Neighbour) => isBelow(base, before) && base.left < before.right && base.right > before.left;
    const pile = new Set([box]);
    // What is added on the way is looked at too.
    for (const member of pile) {
      for (const other of movable) {
        const isInPile = liesOn(other, member) || (isUnder(other) && liesOn(member, other));
        if (other.id !== id && isInPile && !isAccident(other.id, member.id)) pile.add(other);
      }
    }
    return [...pile];
  }

  function getPileDistance(pile: Neighbour[], needs: (Shift | undefined)[], change: BoxChange) {
    const growth = change.after.bottom - change.before.bottom;
    const distances = compact([...needs, ...pile.map(({ id }) => shifts.get(id))]).map(({ distance }) => distance);
    if (growth > 0) return Math.max(...distances);

    // What was shifted out of a picture or a drawn room comes back into it.
    const others = neighbours
      .filter((box) => box.id !== change.id && !pile.includes(box) && !pile.some((member) => hasStoodOn(member, box)))
      .map((box) => movedBy(box, shifts.get(box.id)?.distance));
    return Math.max(...distances, ...pile.map((box) => getUpwardLimit(box, growth, others)));
  }

  function shiftFor(change: BoxChange, candidates: Neighbour[]) {
    const growth = change.after.bottom - change.before.bottom;
    const isWider = change.after.right > change.before.right;
    if (growth === 0 && !isWider) return;

    // What is shifted by a card that was an icon may have stood higher than that ended, and so may what is under it.
    const below = isWider ? candidates : candidates.filter((box) => isBelow(box, change.before));
    const done = new Set([change.id]);

    for (const box of candidates) {
      if (done.has(box.id) || !getShift(box, change, canvas)) continue;
      const pile = getPile(box, change);
      const needs = pile.map((member) => getShift(member, change, canvas));
      const distance = getPileDistance(pile, needs, change);
      const standsOnOther = (member: Neighbour) =>
        neighbours.some((other) => !pile.includes(other) && standsOn(member, other));

      for (const [index, member] of pile.entries()) {
        const { id } = member;
        done.add(id);
        // Of several elements above it, the one that ends lowest decides.
        if (distance <= (shifts.get(id)?.distance ?? -Infinity)) continue;
        const isPulled = growth < 0 && !needs.some((need) => need && need.distance > 0);
        if (isPulled ? distance >= 0 : distance === 0 && !needs[index]) continue;
        // Out of a picture or a drawn room, the way back is only open to what is known to have stood there.
        const isFirstShift = growth > 0 && member.originalTop === undefined;
        const saveOriginalLocation = !!needs[index]?.saveOriginalLocation || (isFirstShift && standsOnOther(member));
        shifts.set(id, { id, distance, saveOriginalLocation });
        // On a long way down it takes along what it passes, or two notes would end on one place.
        const after = { ...movedBy(member, distance), top: member.top + Math.min(0, distance) };
        if (!member.isLoose && !settledIds.has(id)) waiting.set(id, { id, before: member, after, candidates: below });
      }
    }
  }

  const takeHighest = () => {
    const change = minBy([...waiting.values()], ({ before }) => before.top);
    if (change) waiting.delete(change.id);
    return change;
  };

  const shiftable = movable.filter(({ isLoose }) => !isLoose);
  shiftFor(first, shiftable);

  // From the top down, so that an element's own place is final before it moves others.
  for (let change = takeHighest(); change; change = takeHighest()) {
    const { id, before, candidates } = change;
    settledIds.add(id);
    // Elements that somebody has piled up are an arrangement of their own: the shift ends there.
    const isInPile = candidates.some(
      (box) => box.id !== id && !box.isLine && arePiledUp(box, before) && !isAccident(box.id, id),
    );
    if (!isInPile) shiftFor(change, candidates);
  }
  return [...shifts.values()];
}
