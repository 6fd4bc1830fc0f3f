import type { Match } from '../../utils/matchSequences.ts';

type Rules<Item> = {
  /** Two items with one identity are the same to a reader. */
  getIdentity(item: Item): string;
  /** Which items of the base the other sequence still has. */
  match(base: readonly Item[], side: readonly Item[]): Match[];
  /** Gets nothing for a side that has removed the item, and answers nothing when it goes. */
  mergeItem(base: Item, edited: Item | undefined, stored: Item | undefined): Item | undefined;
};

/** What became of each item of the base, and what was added in front of each and at the end. */
function readSide<Item>(base: readonly Item[], side: readonly Item[], matches: readonly Match[]) {
  const kept: (Item | undefined)[] = Array(base.length + 1).fill(undefined);
  const added = new Map<number, Item[]>();
  let slot = 0;
  let next = 0;
  for (const [baseIndex, index] of [...matches, [base.length, side.length]]) {
    if (index > next) added.set(slot, side.slice(next, index));
    kept[baseIndex] = side[index];
    slot = baseIndex + 1;
    next = index + 1;
  }
  return { kept, added };
}

/** Whether the part stands in the sequence as a whole. Takes no longer for one that repeats itself. */
function contains(sequence: string[], part: string[]): boolean {
  const signs = [...part, undefined, ...sequence];
  /** How long a beginning of the part ends at each sign. */
  const lengths = [0];
  for (let index = 1; index < signs.length; index++) {
    let length = lengths[index - 1];
    while (length > 0 && signs[length] !== signs[index]) length = lengths[length - 1];
    lengths.push(signs[length] === signs[index] ? length + 1 : 0);
  }
  return lengths.includes(part.length);
}

/** Lays two rewritings of one sequence over each other. What both have added stands there once. */
export function mergeSequences<Item>(
  base: readonly Item[],
  edited: readonly Item[],
  stored: readonly Item[],
  { getIdentity, match, mergeItem }: Rules<Item>,
): Item[] {
  const [mine, theirs] = [edited, stored].map((side) => readSide(base, side, match(base, side)));

  function joinAdded(slot: number): Item[] {
    const [own = [], others = []] = [mine.added.get(slot), theirs.added.get(slot)];
    if (own.length === 0 || others.length === 0) return own.length === 0 ? others : own;
    const [ownSigns, otherSigns] = [own.map(getIdentity), others.map(getIdentity)];
    if (contains(otherSigns, ownSigns)) return others;
    return contains(ownSigns, otherSigns) ? own : [...others, ...own];
  }

  const merged: Item[] = [];
  for (let index = 0; index <= base.length; index++) {
    for (const item of joinAdded(index)) merged.push(item);
    const item = index < base.length ? mergeItem(base[index], mine.kept[index], theirs.kept[index]) : undefined;
    if (item !== undefined) merged.push(item);
  }
  return merged;
}
