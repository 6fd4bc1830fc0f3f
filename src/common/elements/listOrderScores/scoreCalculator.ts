import { clamp } from '../../maths/clamp.ts';

type Neighbour = number | null | undefined;

export const DEFAULT_INCREMENT = 65536;

/**
 * No real score comes so far, and a step from here still counts. What a damaged one says beyond it is not heeded, or
 * nothing could be laid in front of its element any more; of equal ones the last that was moved lies in front.
 */
export const MAX_SCORE = 2 ** 53;

const isAbsent = (score: Neighbour) => score === null || score === undefined;

export const calculateResetScores = (count: number) =>
  Array.from({ length: count }, (_, index) => index * DEFAULT_INCREMENT);

export function calculateIncrement(previous: Neighbour, next: Neighbour, count: number): number {
  if (isAbsent(next)) return DEFAULT_INCREMENT;
  if (isAbsent(previous)) return -DEFAULT_INCREMENT;
  return (next - previous) / (count + 1);
}

export function calculateStartingScore(previous: Neighbour, next: Neighbour, increment: number): number {
  const neighbour = previous ?? next;
  return isAbsent(neighbour) ? 0 : neighbour + increment;
}

/** The score between two neighbours. Only `getNewScores` notices a gap that is used up. */
export const calculateSingleScore = (previous: Neighbour, next: Neighbour) =>
  calculateStartingScore(previous, next, calculateIncrement(previous, next, 1));

function risesStrictly(scores: number[]): boolean {
  return scores.every((score, index) => score > (scores[index - 1] ?? Number.NEGATIVE_INFINITY));
}

/** Rising scores for `count` elements at an index of a list, or null when its neighbours leave no room for all. */
export function getNewScores(ascendingScores: readonly Neighbour[], index: number, count: number): number[] | null {
  const place = clamp(0, ascendingScores.length, index);
  const previous = ascendingScores[place - 1];
  const next = ascendingScores[place];
  const increment = calculateIncrement(previous, next, count);
  const start = calculateStartingScore(previous, next, increment);

  const scores = Array.from({ length: count }, (_, step) => start + step * increment);
  if (increment < 0) scores.reverse();

  return risesStrictly([previous, ...scores, next].filter((score) => !isAbsent(score))) ? scores : null;
}
