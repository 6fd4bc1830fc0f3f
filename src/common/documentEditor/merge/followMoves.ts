import { difference, partition } from 'es-toolkit';
import { matchSequences } from '../../utils/matchSequences.ts';
import { getIdentity } from './blockIdentity.ts';
import type { TracedLine as Line } from './textOrigin.ts';

type ReadIdentity = (line: Line) => string | undefined;

const getKey: ReadIdentity = ({ path }) => path.at(-1)?.attrs?.key ?? undefined;
/** Empty lines have no identity, since one is like any other. */
const getText: ReadIdentity = ({ content }) => (content.length > 0 ? getIdentity(content) : undefined);
const getOrigin: ReadIdentity = ({ ids }) => (ids.length > 0 ? [ids[0], ids.at(-1), ids.length].join() : undefined);

/** The places of the lines whose identity no other has. */
function findSingles(identities: readonly (string | undefined)[]): Map<string, number> {
  const places = new Map<string, number>();
  const repeated = new Set<string>();
  for (const [index, identity] of identities.entries()) {
    if (identity === undefined) continue;
    if (places.has(identity)) repeated.add(identity);
    places.set(identity, index);
  }
  for (const identity of repeated) places.delete(identity);
  return places;
}

/** Where the lines of the base stand in another text: by their key, or else by what they hold. */
function findLines(base: readonly Line[], side: readonly Line[], readContent: ReadIdentity): Map<number, number> {
  const found = new Map<number, number>();
  const taken = new Set<number>();
  for (const read of [getKey, readContent]) {
    const places = findSingles(side.map((line, index) => (taken.has(index) ? undefined : read(line))));
    const identities = base.map((line, index) => (found.has(index) ? undefined : read(line)));
    for (const [identity, index] of findSingles(identities)) {
      const place = places.get(identity);
      if (place === undefined) continue;
      found.set(index, place);
      taken.add(place);
    }
  }
  return found;
}

/** The lines that were found, in their old and in their new order, and those that have left their place among the others. */
function readOrder(found: ReadonlyMap<number, number>) {
  const before = [...found.keys()].sort((a, b) => a - b);
  const after = before.toSorted((a, b) => (found.get(a) ?? 0) - (found.get(b) ?? 0));
  const still = new Set(matchSequences(before, after).map(([place]) => before[place]));
  return { before, after, moved: before.filter((index) => !still.has(index)) };
}

/** The lines that stand elsewhere in a text that does not say where it comes from, and their places there. */
export function findMoves(base: readonly Line[], side: readonly Line[]): Map<number, number> {
  const found = findLines(base, side, getText);
  return new Map(readOrder(found).moved.map((index) => [index, found.get(index) ?? 0]));
}

/** The lines in a new order: those that moved stand behind the line that they now follow. */
function reorder(lines: readonly Line[], order: readonly number[], moved: ReadonlySet<number>): Line[] {
  const first: Line[] = [];
  const groups = lines.map((line, index) => (moved.has(index) ? [] : [line]));
  let group = first;
  for (const index of order) {
    if (moved.has(index)) group.push(lines[index]);
    else group = groups[index];
  }
  return [first, ...groups].flat();
}

const getWords = ({ content }: Line) => content.flatMap(({ text }) => text?.split(/\s+/).filter(Boolean) ?? []);

/** Whether the two have at least half of the shorter one's words in common. */
function isAlike(left: Line | undefined, right: Line | undefined): boolean {
  if (!left || !right) return false;
  const [words, others] = [left, right].map((line) => new Set(getWords(line)));
  const sharedCount = [...words].filter((word) => others.has(word)).length;
  return sharedCount > 0 && sharedCount * 2 >= Math.min(words.size, others.size);
}

/** The lines of the base that somebody has split, or joined with the next. */
function findTorn(base: readonly Line[], other: readonly Line[], places: ReadonlyMap<number, number>): number[] {
  const known = new Set(places.values());
  return [...places].flatMap(([index, place]) => {
    const isSplit = !known.has(place + 1) && isAlike(base[index], other[place + 1]);
    const isJoined = !places.has(index + 1) && isAlike(base[index + 1], other[place]);
    return isSplit || isJoined ? [index] : [];
  });
}

/** The lines that have passed a torn one on their way to their new places, and the torn ones themselves. */
function findHeldBack(count: number, torn: ReadonlySet<number>, getPlace: (index: number) => number) {
  const heldBack = new Set(torn);
  let [last, first] = [-1, Infinity];
  for (let index = 0; index < count; index++) {
    if (getPlace(index) <= last) heldBack.add(index);
    if (torn.has(index)) last = Math.max(last, getPlace(index));
  }
  for (let index = count - 1; index >= 0; index--) {
    if (getPlace(index) > first) heldBack.add(index);
    if (torn.has(index)) first = Math.min(first, getPlace(index));
  }
  return heldBack;
}

type Texts = { base: Line[]; mover: Line[]; other: Line[] };

/**
 * Brings three texts into one order, that of the mover, so that nobody's words stay behind. Where the other has split
 * or joined the lines meanwhile, the mover's go back.
 */
export function followMoves({ base, mover, other }: Texts): Texts {
  const inMover = findLines(base, mover, getOrigin);
  const { before, after, moved } = readOrder(inMover);
  if (moved.length === 0) return { base, mover, other };

  const getPlace = (index: number) => inMover.get(index) ?? 0;
  const inOther = findLines(base, other, getOrigin);
  const torn = new Set([...findTorn(base, other, inOther), ...findTorn(base, mover, inMover)]);
  const heldBack = findHeldBack(base.length, torn, getPlace);
  const [returning, leaving] = partition(moved, (index) => !inOther.has(index) || heldBack.has(index));
  if (returning.length > 0) {
    const order = difference(before, leaving).map(getPlace);
    const returned = reorder(mover, order, new Set(returning.map(getPlace)));
    return followMoves({ base, mover: returned, other });
  }
  const toOther = (indexes: number[]) => indexes.flatMap((index) => inOther.get(index) ?? []);
  return {
    base: reorder(base, after, new Set(moved)),
    mover,
    other: reorder(other, toOther(after), new Set(toOther(moved))),
  };
}
