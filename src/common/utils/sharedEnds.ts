/** How many items two lists share, each the same object, at their start and at their end. */
export function countSharedEnds(first: readonly unknown[], second: readonly unknown[]) {
  const shortest = Math.min(first.length, second.length);
  let head = 0;
  while (head < shortest && first[head] === second[head]) head++;
  let tail = 0;
  while (head + tail < shortest && first[first.length - 1 - tail] === second[second.length - 1 - tail]) tail++;
  return { head, tail };
}
