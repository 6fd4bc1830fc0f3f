import type { Match } from '../../utils/matchSequences.ts';

type Rules<Item> = {
  /** Which items of the base the other sequence still has. */
  match(base: readonly Item[], side: readonly Item[]): Match[];
  isSame(a: Item, b: Item): boolean;
  /** Gets nothing for a side that has removed the item, and answers nothing when it goes. */
  mergeItem(base: Item, edited: Item | undefined, stored: Item | undefined): Item | undefined;
};

/** What became of each item of the base, and what was added in front of each and at the end. */
function readSide<Item>(base: readonly Item[], side: readonly Item[], matches: readonly Match[]) {
  const kept = new Map(matches);
  const added: Item[][] = base.map(() => []);
  added.push([]);
  let slot = 0;
  let next = 0;
  for (const [baseIndex, index] of [...matches, [base.length, side.length]]) {
    added[slot] = side.slice(next, index);
    slot = baseIndex + 1;
    next = index + 1;
  }
  return { added, getKept: (index: number) => side[kept.get(index) ?? -1] as Item | undefined };
}

/** Lays two rewritings of one sequence over each other. What both have added stands there once. */
export function mergeSequences<Item>(
  base: readonly Item[],
  edited: readonly Item[],
  stored: readonly Item[],
  { match, isSame, mergeItem }: Rules<Item>,
): Item[] {
  const [mine, theirs] = [edited, stored].map((side) => readSide(base, side, match(base, side)));

  const contains = (items: Item[], part: Item[]) =>
    items.some(
      (_, start) =>
        start + part.length <= items.length && part.every((item, index) => isSame(items[start + index], item)),
    );

  function joinAdded(slot: number) {
    const [own, others] = [mine.added[slot], theirs.added[slot]];
    if (own.length === 0 || contains(others, own)) return others;
    return contains(own, others) ? own : [...others, ...own];
  }

  return [
    ...base.flatMap((item, index) => {
      const merged = mergeItem(item, mine.getKept(index), theirs.getKept(index));
      return merged === undefined ? joinAdded(index) : [...joinAdded(index), merged];
    }),
    ...joinAdded(base.length),
  ];
}
