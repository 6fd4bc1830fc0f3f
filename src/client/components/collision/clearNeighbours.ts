import type { PlaneArea } from '../../canvas/layout/elementBoxes.ts';
import { overlaps } from './calculateCollisionMoves.ts';

type Box = PlaneArea & { id: string };

/** In grid units: places are whole numbers, and heights are not. */
const TOLERANCE = 0.1;

export const isCovering = (upper: PlaneArea, lower: PlaneArea) =>
  upper.top <= lower.top && overlaps(lower, upper, -TOLERANCE);

const standsClear = (box: PlaneArea, other: PlaneArea) =>
  box.left < other.right && box.right > other.left && !overlaps(box, other, -TOLERANCE);

/**
 * By each element that this user's changes have moved or made grow: what has stood clear above or below it. When one of the
 * two comes to cover the other, nobody has meant it, and this window moves them apart.
 */
const clearNeighbours = new Map<string, Set<string>>();

/** Of those that one action moves. To look around each of thousands would be felt. */
export const MAX_ANSWERED_MOVES = 50;

export const isAnswering = () => clearNeighbours.size > 0;
export const isAnsweredFor = (id: string) => clearNeighbours.has(id);

export const haveStoodClear = (id: string, otherId: string) =>
  !!clearNeighbours.get(id)?.has(otherId) || !!clearNeighbours.get(otherId)?.has(id);

export function noteClearNeighbours(box: Box, boxes: Iterable<Box>) {
  const clearIds = clearNeighbours.get(box.id) ?? new Set();
  for (const other of boxes) if (other.id !== box.id && standsClear(box, other)) clearIds.add(other.id);
  clearNeighbours.set(box.id, clearIds);
}

/** With the boxes as they are before the first change. */
export function answerFor(box: Box, boxes: Iterable<Box>) {
  if (!isAnsweredFor(box.id)) noteClearNeighbours(box, boxes);
}

/** What they lie on or under from now on, a hand has put there. */
export function forgetClearNeighbours(ids: readonly string[]) {
  for (const id of ids) clearNeighbours.get(id)?.clear();
  for (const clearIds of clearNeighbours.values()) for (const id of ids) clearIds.delete(id);
}
