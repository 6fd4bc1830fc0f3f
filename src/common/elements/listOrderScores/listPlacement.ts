import type { ElementId, ElementLike } from '../elementModel.ts';
import { getElementId, getScore } from '../utils/elementPropertyUtils.ts';
import { sortByScoreProperty } from '../utils/elementSortUtils.ts';
import { calculateResetScores, DEFAULT_INCREMENT, getNewScores } from './scoreCalculator.ts';

export type ElementScore = { id: ElementId; score: number };

type ListPlacement = {
  /** A score for each placed element, rising. */
  scores: number[];
  /** Only when the gap was used up: scores that the other children need first (`ELEMENTS_RESET_SCORES`). */
  resetScores: ElementScore[];
};

/** Places `count` elements among a list's other children, given in any order: at the index, or else at the end. */
export function getListPlacement(
  otherChildren: Iterable<ElementLike>,
  index: number | undefined,
  count: number,
): ListPlacement {
  const children = [...otherChildren].sort(sortByScoreProperty);
  const place = index ?? children.length;

  const scores = getNewScores(
    children.map((child) => getScore(child) ?? 0),
    place,
    count,
  );
  if (scores) return { scores, resetScores: [] };

  const scoresAfterReset = getNewScores(calculateResetScores(children.length), place, count);
  if (!scoresAfterReset) throw new RangeError(`No room for ${count} elements at index ${place}`);

  const resetScores = children.flatMap((child, order) => {
    const id = getElementId(child);
    return id ? [{ id, score: order * DEFAULT_INCREMENT }] : [];
  });
  return { scores: scoresAfterReset, resetScores };
}
