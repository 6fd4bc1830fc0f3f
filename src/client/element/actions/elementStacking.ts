import type { ElementMove } from '#common/elements/elementActionTypes.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { DEFAULT_INCREMENT } from '#common/elements/listOrderScores/scoreCalculator.ts';
import { getElementId, getLocation, getScore, isLocked } from '#common/elements/utils/elementPropertyUtils.ts';
import { canvasElementSorter } from '#common/elements/utils/elementSortUtils.ts';
import { type GetElementRect, getAllOverlappingElements } from './elementMoveActionUtil.ts';

/** Gives an element another place in its stack. It stays where somebody else has put it meanwhile. */
export function buildRestacking(element: ElementLike, score: number): ElementMove[] {
  const [id, location] = [getElementId(element), getLocation(element)];
  if (!id || !location) return [];
  return [{ id, location: { ...location, position: { ...location.position, score } }, expected: { location } }];
}

/**
 * The moves that take elements one step forward or backward among those that overlap them; none when they are at
 * that end of their stack. Locked elements always lie at the very back, so they take no part.
 */
export function buildStackingMoves(
  forward: boolean,
  restacked: ElementLike[],
  canvasElements: ElementLike[],
  getRect: GetElementRect,
): ElementMove[] {
  const direction = forward ? 1 : -1;
  const inStepOrder = (a: ElementLike, b: ElementLike) => direction * canvasElementSorter(a, b);
  const group = restacked.filter((element) => !isLocked(element)).sort(inStepOrder);
  const leader = group.at(-1);
  if (!leader) return [];

  const ahead = canvasElements.filter((element) => !isLocked(element) && inStepOrder(element, leader) > 0);
  const [passedScore, ...furtherScores] = getAllOverlappingElements(group, ahead, getRect)
    .sort(inStepOrder)
    .map((element) => getScore(element) ?? 0);
  if (passedScore === undefined) return [];

  const limit = furtherScores.find((score) => score !== passedScore);
  const step = limit === undefined ? direction * DEFAULT_INCREMENT : (limit - passedScore) / (group.length + 1);

  return group.flatMap((element, order) => buildRestacking(element, passedScore + step * (order + 1)));
}
