import { clamp } from 'es-toolkit';

/**
 * The search costs the square of the differences. After that many it goes on from the furthest point that it reached:
 * the sooner, the longer the sequences are.
 */
const MAX_DIFFERENCES = 500;
const MIN_DIFFERENCES = 20;
const MAX_STEPS = 10_000_000;

/** An index of the first sequence and the one of the second that has the same item. */
export type Match = [left: number, right: number];

/** The places at which the sequence has one of the given items. */
function findPlaces(
  items: readonly unknown[],
  start: number,
  end: number,
  searched: { has(item: unknown): boolean },
): number[] {
  const places: number[] = [];
  for (let place = start; place < end; place++) if (searched.has(items[place])) places.push(place);
  return places;
}

/** Myers' greedy search for the longest common subsequence, from the given point on. */
function findLongestMatch(left: readonly unknown[], right: readonly unknown[], [startX, startY]: Match) {
  const [width, height] = [left.length - startX, right.length - startY];
  const maxDifferences = clamp(MAX_STEPS / (left.length + right.length), MIN_DIFFERENCES, MAX_DIFFERENCES);
  const limit = Math.min(width + height, Math.floor(maxDifferences));
  /** How far along the left sequence each diagonal has been followed. */
  const furthest = new Int32Array(2 * limit + 3);
  const trail: Int32Array[] = [];
  const comesFromAbove = (reached: Int32Array, steps: number, diagonal: number, at: number) =>
    diagonal === -steps || (diagonal !== steps && reached[at - 1] < reached[at + 1]);

  let best: Match = [0, 0];
  for (let steps = 0; steps <= limit; steps++) {
    trail.push(furthest.slice(limit - steps, limit + steps + 3));
    for (let diagonal = -steps; diagonal <= steps; diagonal += 2) {
      const at = limit + 1 + diagonal;
      let x = comesFromAbove(furthest, steps, diagonal, at) ? furthest[at + 1] : furthest[at - 1] + 1;
      while (x < width && x - diagonal < height && left[startX + x] === right[startY + x - diagonal]) x++;
      furthest[at] = x;
      const y = x - diagonal;
      if (x <= width && y <= height && x + y > best[0] + best[1]) best = [x, y];
    }
    if (best[0] === width && best[1] === height) break;
  }
  return { matches: walkBack(...best), reached: [startX + best[0], startY + best[1]] as Match };

  function walkBack(x: number, y: number) {
    const matches: Match[] = [];
    for (let steps = trail.length - 1; steps >= 0; steps--) {
      const reached = trail[steps];
      const at = steps + 1 + x - y;
      const isAbove = comesFromAbove(reached, steps, x - y, at);
      const endX = steps === 0 ? 0 : isAbove ? reached[at + 1] : reached[at - 1] + 1;
      while (x > endX) matches.push([startX + --x, startY + --y]);
      if (isAbove) y--;
      else x--;
    }
    return matches.reverse();
  }
}

/** Which items two sequences have in common, in order. Items are compared by identity. */
export function matchSequences(left: readonly unknown[], right: readonly unknown[]): Match[] {
  const shorter = Math.min(left.length, right.length);
  let start = 0;
  while (start < shorter && left[start] === right[start]) start++;
  let end = 0;
  while (end < shorter - start && left[left.length - 1 - end] === right[right.length - 1 - end]) end++;
  const matches = Array.from({ length: start }, (_, index): Match => [index, index]);

  // Items that only one of the two has need no search, and numbers are compared much faster than texts.
  const numbers = new Map(left.slice(start, left.length - end).map((item, index) => [item, index]));
  const rightPlaces = findPlaces(right, start, right.length - end, numbers);
  const leftPlaces = findPlaces(left, start, left.length - end, new Set(rightPlaces.map((place) => right[place])));
  const [leftNumbers, rightNumbers] = [
    leftPlaces.map((place) => numbers.get(left[place])),
    rightPlaces.map((place) => numbers.get(right[place])),
  ];
  let reached: Match = [0, 0];
  while (reached[0] < leftNumbers.length && reached[1] < rightNumbers.length) {
    const found = findLongestMatch(leftNumbers, rightNumbers, reached);
    for (const [x, y] of found.matches) matches.push([leftPlaces[x], rightPlaces[y]]);
    reached = found.reached;
  }

  for (let index = end; index > 0; index--) matches.push([left.length - index, right.length - index]);
  return matches;
}
