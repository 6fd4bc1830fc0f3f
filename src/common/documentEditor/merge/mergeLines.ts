import { isEqualJson } from '../../utils/equality.ts';
import { type Match, matchSequences } from '../../utils/matchSequences.ts';
import { getIdentity, withoutDefault } from './blockIdentity.ts';
import { followMoves } from './followMoves.ts';
import { joinStretches } from './joinStretches.ts';
import { isSameKind, type PathNode } from './textLines.ts';
import { type CharacterIds, countCharacters, type TracedLine } from './textOrigin.ts';
import { isEnd, type Token, tokenize } from './textTokens.ts';

const pickChanged = <Value>(base: Value, edited: Value, stored: Value) => (isEqualJson(base, edited) ? stored : edited);

function mergeAttrs(base: object = {}, edited: object = {}, stored: object = {}) {
  const own = Object.entries(edited).filter(
    ([name, value]) => withoutDefault(value) !== withoutDefault(base[name as keyof typeof base]),
  );
  const dropped = Object.keys(base).filter((name) => !(name in edited));
  const others = Object.entries(stored).filter(([name]) => !dropped.includes(name));
  return Object.fromEntries([...others, ...own]);
}

function mergePathNode(base: PathNode, edited: PathNode, stored: PathNode): PathNode {
  const attrs = mergeAttrs(base.attrs, edited.attrs, stored.attrs);
  // Blocks that had no key in the base have been given one by each window: the stored one stays.
  const key = base.attrs?.key ? attrs.key : (stored.attrs?.key ?? edited.attrs?.key);
  return {
    ...stored,
    type: pickChanged(base.type, edited.type, stored.type),
    begins: pickChanged(base.begins, edited.begins, stored.begins),
    ...((edited.attrs || stored.attrs) && { attrs: { ...attrs, ...(key && { key }) } }),
  };
}

/** The merged path is as deep as whoever has changed the depth made it. Blocks are matched from the innermost on. */
function mergePaths(base: PathNode[], edited: PathNode[], stored: PathNode[]): PathNode[] {
  const depth = pickChanged(base.length, edited.length, stored.length);
  return Array.from({ length: depth }, (_, index) => {
    const [before, own, other] = [base, edited, stored].map((path) => path.at(index - depth));
    if (!own || !other) return (own ?? other) as PathNode;
    if (before && isSameKind(own, other)) return mergePathNode(before, own, other);
    return edited.length === depth ? own : other;
  });
}

/** Which stretches are still there, and between those, in their order, the ends of the lines. */
function matchTokens(base: readonly Token[], side: readonly Token[]): Match[] {
  const [places, sidePlaces] = [base, side].map((tokens) =>
    [...tokens.keys()].filter((index) => !isEnd(tokens[index])),
  );
  const stretches = matchSequences(
    places.map((index) => base[index].id),
    sidePlaces.map((index) => side[index].id),
  ).map(([left, right]): Match => [places[left], sidePlaces[right]]);

  const matches: Match[] = [];
  let [from, sideFrom] = [0, 0];
  for (const [to, sideTo] of [...stretches, [base.length, side.length]]) {
    while (from < to && sideFrom < sideTo) {
      if (!isEnd(base[from])) from++;
      else if (!isEnd(side[sideFrom])) sideFrom++;
      else matches.push([from++, sideFrom++]);
    }
    if (to < base.length) matches.push([to, sideTo]);
    [from, sideFrom] = [to + 1, sideTo + 1];
  }
  return matches;
}

/** What became of each token of the base, and what was added in front of each and at the end. */
type Side = {
  ids: Set<number | undefined>;
  /** The stretches that stand at the end of a line. */
  lastIds: Set<number | undefined>;
  kept: (Token | undefined)[];
  added: Map<number, Token[]>;
};

function readSide(base: readonly Token[], side: readonly Token[]): Side {
  const kept: Side['kept'] = Array(base.length).fill(undefined);
  const added: Side['added'] = new Map();
  let [slot, next] = [0, 0];
  for (const [baseIndex, index] of [...matchTokens(base, side), [base.length, side.length]]) {
    if (index > next) added.set(slot, side.slice(next, index));
    if (baseIndex < base.length) kept[baseIndex] = side[index];
    [slot, next] = [baseIndex + 1, index + 1];
  }
  const ids = side.map(({ id }) => id);
  return { ids: new Set(ids), lastIds: new Set(ids.filter((_id, index) => side[index + 1]?.path)), kept, added };
}

/** A token, and its places in the two texts that are merged. */
export type Placed = Omit<Token, 'at'> & { places: (number | undefined)[]; isLoose?: boolean };

const [STARTS_WORD, ENDS_WORD] = [/^[\p{L}\p{M}\p{N}]/u, /[\p{L}\p{M}\p{N}]$/u];

const getText = (tokens: readonly (Pick<Token, 'node' | 'path'> | undefined)[]) =>
  tokens.map((token) => (token?.path ? '\n' : (token?.node?.text ?? ''))).join('');

/** Of two additions at one place, the later one goes first when only it goes on with the word that stands there. */
function completesWord(own: string, others: string, before: string, after: string) {
  const isEnding = ENDS_WORD.test(before) && STARTS_WORD.test(own) && !STARTS_WORD.test(others);
  const isBeginning = STARTS_WORD.test(after) && ENDS_WORD.test(others) && !ENDS_WORD.test(own);
  return isEnding || isBeginning;
}

/** Whether the characters were written right behind those that stand there, in one go with them. */
const goesOn = ({ id }: Placed, last: Placed | undefined) =>
  id !== undefined && !!last?.node && last.id !== undefined && id === last.id + countCharacters(last.node);

type Place = { last: Placed | undefined; next: Token | undefined; isReplay: boolean | undefined };

/**
 * Whole lines that were added come first: what follows them belongs to the line that was there. What an undo or redo
 * brings back stood there before anything that others have written since, unless they were going on with a sentence.
 */
function joinAdded(own: readonly Placed[], others: readonly Placed[], { last, next, isReplay }: Place): Placed[] {
  const [first, second] = isReplay ? [own, others] : [others, own];
  const [firstStart, secondStart] = [first, second].map((tokens) => tokens.findLastIndex(isEnd) + 1);
  const rest = [first.slice(firstStart), second.slice(secondStart)];
  const [before, after] = [last, next].map((token) => getText([token]));
  if (
    rest.every(({ length }) => length > 0) &&
    ((isReplay && goesOn(rest[1][0], last)) || completesWord(getText(rest[1]), getText(rest[0]), before, after))
  )
    rest.reverse();
  return [...first.slice(0, firstStart), ...second.slice(0, secondStart), ...rest.flat()];
}

const isSameToken = (a: Token, b: Token) =>
  isEqualJson(a.node, b.node) && (a.path === b.path || getIdentity(a.path) === getIdentity(b.path));

/** Whether anything was written into these tokens or changed about them. What was only removed does not count. */
const isWrittenIn = (base: readonly Token[], { kept, added }: Side, from: number, to: number) =>
  base.slice(from, to).some((token, offset) => {
    const [index, now] = [from + offset, kept[from + offset]];
    const isAdded = offset > 0 ? added.has(index) : !(added.get(index)?.at(-1)?.path ?? true);
    return isAdded || (now && !isSameToken(token, now));
  });

const getWords = (tokens: readonly Token[]) => getText(tokens).split(/\s+/).filter(Boolean);

/**
 * Whoever removes a line has not seen what the other has meanwhile written into it: then it stays. Answers the ends of
 * the lines that go, which still have to end what the other has joined with them.
 */
function spareWrittenLines(base: readonly Token[], side: Side, other: Side, isSeen: boolean): Set<number> {
  const removedEnds = new Set<number>();
  const addedWords = new Set(getWords([...side.added.values()].flat()));
  /** Whether the words have gone to another line. */
  const isElsewhere = (words: readonly string[]) =>
    words.length > 0 && words.filter((word) => addedWords.has(word)).length * 2 >= words.length;
  let from = 0;
  for (const [index, token] of base.entries()) {
    if (!isEnd(token)) continue;
    const to = index + 1;
    const isApart = from === 0 || side.kept[from - 1] || removedEnds.has(from - 1);
    if (isApart && side.kept.slice(from, to).every((kept) => !kept)) {
      const isSpared = !isSeen && !isElsewhere(getWords(base.slice(from, to))) && isWrittenIn(base, other, from, to);
      if (!isSpared) removedEnds.add(index);
      else for (let at = from; at < to; at++) side.kept[at] = { ...base[at], at: undefined };
    }
    from = to;
  }
  return removedEnds;
}

function mergeTokens([base, edited, stored]: Token[][], { isSeen = false, isReplay }: MergeOptions): Placed[] {
  const [mine, theirs] = [edited, stored].map((side) => readSide(base, side));
  const removedEnds = [
    [mine, theirs],
    [theirs, mine],
  ].map(([side, other]) => ({ side, ends: spareWrittenLines(base, side, other, isSeen) }));
  const baseIds = new Set(base.map(({ id }) => id));

  /** What was moved or brought back stands once, and not where the other has removed it. */
  const listAdded = (side: Side, other: Side, index: number) =>
    (side.added.get(index) ?? []).flatMap(({ at, ...token }, place, added): Placed[] => {
      const isOthers = other.ids.has(token.id);
      const last = token.path ? added[place - 1]?.id : undefined;
      // A line that both have added ends once.
      const isEndedTwice = side === mine && last !== undefined && !baseIds.has(last) && other.lastIds.has(last);
      const stands =
        token.id === undefined ? !isEndedTwice : baseIds.has(token.id) ? isOthers : side === theirs || !isOthers;
      return stands ? [{ ...token, places: side === mine ? [at, undefined] : [undefined, at] }] : [];
    });

  const merged: Placed[] = [];
  const seen = new Set<number>();
  function place(token: Placed) {
    if (token.id !== undefined && seen.has(token.id)) return;
    if (token.id !== undefined) seen.add(token.id);
    merged.push(token);
  }
  for (let index = 0; index <= base.length; index++) {
    const [before, own, other] = [base[index], mine.kept[index], theirs.kept[index]];
    const added = [listAdded(mine, theirs, index), listAdded(theirs, mine, index)];
    const next = own && other && before;
    for (const token of joinAdded(added[0], added[1], { last: merged.at(-1), next, isReplay })) place(token);
    if (before && own && other) {
      place({
        id: before.id,
        node: pickChanged(before.node, own.node, other.node),
        path: before.path && mergePaths(before.path, own.path ?? [], other.path ?? []),
        places: [own.at, other.at],
      });
    } else if (before?.path && removedEnds.every(({ side, ends }) => side.kept[index] || ends.has(index))) {
      place({ path: (own ?? other ?? before).path, places: [own?.at, other?.at], isLoose: true });
    }
  }
  return merged;
}

/** How many lines the texts have in common, from the first on. Most edits touch only a few. */
export function countShared([lines, ...others]: TracedLine[][]): number {
  const end = lines.findIndex((line, index) => others.some((each) => !isEqualJson(line, each[index])));
  return end < 0 ? lines.length : end;
}

export type MergeOptions = {
  /** Whoever made `edited` knows what is stored. */
  isSeen?: boolean;
  /** `edited` was made by an undo or redo: what it adds has stood there before. */
  isReplay?: boolean;
};

/** Lays two rewritings of one text over each other. */
export function mergeLines(texts: TracedLine[][], ids: CharacterIds, options: MergeOptions): TracedLine[] {
  const start = countShared(texts);
  const end = countShared(texts.map((lines) => lines.slice(start).reverse()));
  const [base, edited, stored] = texts.map((lines) => lines.slice(start, lines.length - end));

  const mine = followMoves({ base, mover: edited, other: stored });
  const theirs = followMoves({ base: mine.base, mover: mine.other, other: mine.mover });
  const tokens = tokenize([theirs.base, theirs.other, theirs.mover]);
  const merged = joinStretches(mergeTokens(tokens, options), tokens.slice(1), ids);
  const [, , whole] = texts;
  return [...whole.slice(0, start), ...merged, ...whole.slice(whole.length - end)];
}
