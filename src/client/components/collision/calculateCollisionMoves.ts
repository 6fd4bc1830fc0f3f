// Everything here is in grid units on the board's plane, so it holds at any zoom and for elements that are not drawn.
import { clamp, minBy } from 'es-toolkit';
import type { PlaneArea } from '../../canvas/layout/elementBoxes.ts';

export type Neighbour = PlaneArea & {
  id: string;
  isMovable: boolean;
  /** A line is moved, but stands in nobody's way. */
  isLine?: boolean;
  /** Where it stood before it was first pushed. */
  originalTop?: number;
};

/** With an unchanged `top`, it only asks for the place to be remembered. */
export type Shift = { id: string; top: number; saveOriginalLocation: boolean };

export type BoxChange = { id: string; before: PlaneArea; after: PlaneArea };

type Canvas = {
  neighbours: readonly Neighbour[];
  gridSize: number;
  /** The canvas's upper edge. */
  minTop: number;
};

/** A growing element keeps up to this much room below itself. */
const MAX_GAP = 3;
/** What lies this near below an element follows it up again. */
const REACH = 4;
/** An edge that is this many pixels short of the middle between two grid lines already counts to the lower one. */
const EDGE_ALLOWANCE_PX = 4;

/** Touching is no overlap. `extra` lowers the bottom of the area. */
export const overlaps = (box: PlaneArea, area: PlaneArea, extra = 0) =>
  box.left < area.right && box.right > area.left && box.top < area.bottom + extra && box.bottom > area.top;

const movedTo = <Box extends PlaneArea>(box: Box, top: number): Box => ({
  ...box,
  top,
  bottom: box.bottom + top - box.top,
});

/** A neighbour that is pulled up stops one unit below whatever else is above it. */
function getUpwardLimit(box: Neighbour, growth: number, others: Neighbour[]) {
  const band = { ...box, top: box.top + growth - 2, bottom: box.top };
  const obstacles = others.filter((other) => !other.isLine && overlaps(other, band) && !overlaps(other, box));
  return Math.max(...obstacles.map(({ bottom }) => Math.round(bottom) + 1));
}

function getShift(box: Neighbour, change: BoxChange, canvas: Canvas, getOthers: () => Neighbour[]): Shift | undefined {
  const { id } = box;
  const { before, after } = change;
  const growth = after.bottom - before.bottom;
  // It has grown sideways too, as an icon does that turns into a card.
  const isNewlyCovered = overlaps(box, after) && !overlaps(box, before);
  const isNear = growth !== 0 && overlaps(box, growth > 0 ? after : before, REACH);
  if (!isNear && !isNewlyCovered) return undefined;

  const toGridLine = (bottom: number) => Math.round(bottom + EDGE_ALLOWANCE_PX / canvas.gridSize);
  const distance = box.top - toGridLine(before.bottom);
  const top = toGridLine(after.bottom) + (distance < 0 ? 1 : clamp(distance, MAX_GAP));

  if (growth < 0 && !isNewlyCovered) {
    if (overlaps(box, after)) return undefined;
    const limit = Math.max(box.originalTop ?? canvas.minTop, getUpwardLimit(box, growth, getOthers()));
    const pulledTop = Math.max(top, limit);
    return pulledTop < box.top ? { id, top: pulledTop, saveOriginalLocation: false } : undefined;
  }

  if (overlaps(box, before)) return undefined;
  if (overlaps(box, after, MAX_GAP) && top > box.top) return { id, top, saveOriginalLocation: distance > MAX_GAP };
  // It has come within reach, and must not be pulled above this place when the element shrinks again.
  return overlaps(box, before, REACH) ? undefined : { id, top: box.top, saveOriginalLocation: true };
}

/** How the neighbours make way for a box whose bottom edge has moved, and theirs in turn. Each is named once. */
export function calculateCollisionMoves(first: BoxChange, canvas: Canvas): Shift[] {
  const shifts = new Map<string, Shift>();
  const waiting = new Map<string, BoxChange & { candidates: Neighbour[] }>();

  function makeWayFor(change: BoxChange, candidates: Neighbour[]) {
    if (change.after.bottom === change.before.bottom && change.after.right <= change.before.right) return;

    const below = candidates.filter((box) => box.top >= change.before.bottom);
    const getOthers = () =>
      canvas.neighbours
        .filter(({ id }) => id !== first.id && id !== change.id)
        .map((box) => (shifts.has(box.id) ? movedTo(box, shifts.get(box.id)?.top ?? box.top) : box));

    for (const box of candidates) {
      const shift = box.id === change.id ? undefined : getShift(box, change, canvas, getOthers);
      // Of several elements above it, the one that ends lowest decides.
      if (!shift || shift.top <= (shifts.get(box.id)?.top ?? -Infinity)) continue;
      shifts.set(box.id, shift);
      // On a long way down it takes along what it passes, or two notes would end on one place.
      const after = { ...movedTo(box, shift.top), top: Math.min(box.top, shift.top) };
      waiting.set(box.id, { id: box.id, before: box, after, candidates: below });
    }
  }

  const takeHighest = () => {
    const change = minBy([...waiting.values()], ({ before }) => before.top);
    if (change) waiting.delete(change.id);
    return change;
  };

  const movable = canvas.neighbours.filter(({ id, isMovable }) => isMovable && id !== first.id);
  makeWayFor(first, movable);

  // From the top down, so that an element's own place is final before it moves others.
  for (let change = takeHighest(); change; change = takeHighest()) {
    const { id, before, candidates } = change;
    // Elements that somebody has piled up are an arrangement of their own: the shift ends there.
    const isInPile = candidates.some((box) => box.id !== id && !box.isLine && overlaps(box, before));
    if (!isInPile) makeWayFor(change, candidates);
  }
  return [...shifts.values()];
}
