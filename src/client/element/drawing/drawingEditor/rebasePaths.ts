import { uniq, xor } from 'es-toolkit';
import type { DrawingPathRecord, DrawingPaths, FreehandPoint } from '#common/drawings/drawingModel.ts';

const byId = (paths: DrawingPaths) => new Map(paths.map((path) => [path.id, path]));

/**
 * Carries what was done here since `base` over to the strokes that somebody else has saved meanwhile. A stroke that
 * was not touched here is as they left it. One that both changed is as it is here, even if they erased it.
 */
export function rebasePaths(own: DrawingPaths, base: DrawingPaths, stored: DrawingPaths): DrawingPaths {
  const [ownById, baseById, storedById] = [own, base, stored].map(byId);
  const changed = own.filter((path) => path !== baseById.get(path.id));
  if (changed.length === 0 && own.length === base.length) return stored;

  const changedById = byId(changed);
  const kept = stored.filter(({ id }) => ownById.has(id) || !baseById.has(id));
  return [...kept.map((path) => changedById.get(path.id) ?? path), ...changed.filter(({ id }) => !storedById.has(id))];
}

/** The stored strokes with the touched ones as they are among `own`, or without those that are not there any more. */
export function replaceTouched(stored: DrawingPaths, own: DrawingPaths, touchedIds: readonly string[]): DrawingPaths {
  const [ownById, storedById, touched] = [byId(own), byId(stored), new Set(touchedIds)];
  const kept = stored.filter(({ id }) => !touched.has(id) || ownById.has(id));
  return [...kept.map((path) => ownById.get(path.id) ?? path), ...own.filter(({ id }) => !storedById.has(id))];
}

/** The strokes that were drawn, changed or erased since `base`. */
export const getTouchedIds = (own: DrawingPaths, base: DrawingPaths) => uniq(xor(own, base).map(({ id }) => id));

/** In units of the editor. An annotation counts its strokes from its corner, and so a neighbour moves them a little. */
const TOLERANCE = 1;

export function isSameStroke(a: DrawingPathRecord | undefined, b: DrawingPathRecord | undefined) {
  if (!a || !b) return a === b;
  const isNear = (first: number, second: number) => Math.abs(first - second) < TOLERANCE;
  const areNear = ([x, y]: FreehandPoint, index: number) =>
    isNear(x, b.points[index][0]) && isNear(y, b.points[index][1]);
  return (
    a.color === b.color && isNear(a.size, b.size) && a.points.length === b.points.length && a.points.every(areNear)
  );
}

/**
 * The stored strokes with the touched ones as they are in `target`, but for those that somebody has changed since they
 * were as in `left`. `ids` names what is replaced. Nothing when that is none of them.
 */
export function replaceUnchanged(
  stored: DrawingPaths,
  left: DrawingPaths,
  target: DrawingPaths,
  touchedIds: readonly string[],
) {
  const [storedById, leftById] = [stored, left].map(byId);
  const ids = touchedIds.filter((id) => isSameStroke(storedById.get(id), leftById.get(id)));
  const own = target.filter(({ id }) => ids.includes(id));
  return ids.length > 0 ? { ids, paths: replaceTouched(stored, own, ids) } : undefined;
}
