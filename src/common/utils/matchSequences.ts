/** Beyond that many differences the rest counts as rewritten: the search costs their square. */
const MAX_DIFFERENCES = 1000;

/** An index of the first sequence and the one of the second that has the same item. */
export type Match = [left: number, right: number];

/** Myers' greedy search for the longest common subsequence. Nothing when the two have too little in common. */
function findLongestMatch(left: readonly unknown[], right: readonly unknown[]): Match[] {
  const limit = Math.min(left.length + right.length, MAX_DIFFERENCES);
  const furthest = new Int32Array(2 * limit + 3);
  const trail: Int32Array[] = [];
  const comesFromAbove = (reached: Int32Array, steps: number, diagonal: number, at: number) =>
    diagonal === -steps || (diagonal !== steps && reached[at - 1] < reached[at + 1]);

  for (let steps = 0; steps <= limit; steps++) {
    trail.push(furthest.slice(limit + 1 - steps - 1, limit + 1 + steps + 2));
    for (let diagonal = -steps; diagonal <= steps; diagonal += 2) {
      const at = limit + 1 + diagonal;
      let x = comesFromAbove(furthest, steps, diagonal, at) ? furthest[at + 1] : furthest[at - 1] + 1;
      while (x < left.length && x - diagonal < right.length && left[x] === right[x - diagonal]) x++;
      furthest[at] = x;
      if (x >= left.length && x - diagonal >= right.length) return walkBack(steps);
    }
  }
  return [];

  function walkBack(stepCount: number) {
    const matches: Match[] = [];
    let [x, y] = [left.length, right.length];
    for (let steps = stepCount; steps >= 0; steps--) {
      const reached = trail[steps];
      const at = steps + 1 + x - y;
      const isAbove = comesFromAbove(reached, steps, x - y, at);
      const startX = steps === 0 ? 0 : isAbove ? reached[at + 1] : reached[at - 1] + 1;
      while (x > startX) matches.push([--x, --y]);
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

  const middle = findLongestMatch(left.slice(start, left.length - end), right.slice(start, right.length - end));
  return [
    ...Array.from({ length: start }, (_, index): Match => [index, index]),
    ...middle.map(([x, y]): Match => [x + start, y + start]),
    ...Array.from({ length: end }, (_, index): Match => [left.length - end + index, right.length - end + index]),
  ];
}
