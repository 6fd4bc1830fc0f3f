import { isEqualJson } from '../../utils/equality.ts';
import { type Match, matchSequences } from '../../utils/matchSequences.ts';
import { createTextNode } from '../conversion/convertSimpleString.ts';
import type { JsonNode } from '../jsonContent.ts';
import { getIdentity, withoutDefault } from './blockIdentity.ts';
import { followMoves } from './followMoves.ts';
import { isSameKind, type Line, type PathNode } from './textLines.ts';
import {
  cutIntoPieces,
  isEnd,
  joinNodes,
  MANY_PIECES,
  type Piece,
  type SignedPiece,
  type Token,
  tokenize,
} from './textTokens.ts';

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
  // Each window has given the blocks of a text without keys its own.
  const key = base.attrs?.key ? attrs.key : (stored.attrs?.key ?? edited.attrs?.key);
  return {
    ...stored,
    type: pickChanged(base.type, edited.type, stored.type),
    begins: pickChanged(base.begins, edited.begins, stored.begins),
    ...((edited.attrs || stored.attrs) && { attrs: { ...attrs, ...(key && { key }) } }),
  };
}

/** The depth is that of whoever has changed it. From the innermost on, the blocks have their counterparts. */
function mergePaths(base: PathNode[], edited: PathNode[], stored: PathNode[]): PathNode[] {
  const depth = pickChanged(base.length, edited.length, stored.length);
  return Array.from({ length: depth }, (_, index) => {
    const [before, own, other] = [base, edited, stored].map((path) => path.at(index - depth));
    if (!own || !other) return (own ?? other) as PathNode;
    if (before && isSameKind(own, other)) return mergePathNode(before, own, other);
    return edited.length === depth ? own : other;
  });
}

/** Which words are still there, and between those, in their order, the ends of the lines. */
function matchTokens(base: readonly Token[], side: readonly Token[]): Match[] {
  const [places, sidePlaces] = [base, side].map((tokens) =>
    [...tokens.keys()].filter((index) => !isEnd(tokens[index])),
  );
  const words = matchSequences(
    places.map((index) => base[index].text),
    sidePlaces.map((index) => side[index].text),
  ).map(([left, right]): Match => [places[left], sidePlaces[right]]);

  const matches: Match[] = [];
  let [from, sideFrom] = [0, 0];
  for (const [to, sideTo] of [...words, [base.length, side.length]]) {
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
type Side = { kept: (Token | undefined)[]; added: Map<number, Token[]> };

function readSide(base: readonly Token[], side: readonly Token[]): Side {
  const kept: Side['kept'] = Array(base.length).fill(undefined);
  const added: Side['added'] = new Map();
  let [slot, next] = [0, 0];
  for (const [baseIndex, index] of [...matchTokens(base, side), [base.length, side.length]]) {
    if (index > next) added.set(slot, side.slice(next, index));
    if (baseIndex < base.length) kept[baseIndex] = side[index];
    [slot, next] = [baseIndex + 1, index + 1];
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

const getSign = ({ text, path }: Token) => text + (path ? getIdentity(path) : '');

/** What one has written does not stick to what the other has. */
function partWords(tokens: Token[]): Token[] {
  const last = tokens.at(-1);
  if (!last?.nodes.at(-1)?.text || last.gap.length > 0) return tokens;
  return [...tokens.slice(0, -1), { ...last, gap: [createTextNode(' ', last.nodes.at(-1)?.marks)] }];
}

/** Whole lines come first: what follows them belongs to the line that was there. What both have added stands once. */
function joinAdded(own: Token[] = [], others: Token[] = []): Token[] {
  if (own.length === 0 || others.length === 0) return own.length === 0 ? others : own;
  const [ownSigns, otherSigns] = [own.map(getSign), others.map(getSign)];
  if (contains(otherSigns, ownSigns)) return others;
  if (contains(ownSigns, otherSigns)) return own;
  const [ownStart, othersStart] = [own, others].map((tokens) => tokens.findLastIndex(({ path }) => path) + 1);
  return [
    ...others.slice(0, othersStart),
    ...own.slice(0, ownStart),
    ...(ownStart < own.length ? partWords(others.slice(othersStart)) : others.slice(othersStart)),
    ...own.slice(ownStart),
  ];
}

const isSameToken = (a: Token, b: Token) =>
  isEqualJson(a.nodes, b.nodes) && (a.path === b.path || getIdentity(a.path) === getIdentity(b.path));

/** Whether anything was written into these tokens or changed about them. What was only removed does not count. */
const isWrittenIn = (base: readonly Token[], { kept, added }: Side, from: number, to: number) =>
  base.slice(from, to).some((token, offset) => {
    const [index, now] = [from + offset, kept[from + offset]];
    const isAdded = offset > 0 ? added.has(index) : !(added.get(index)?.at(-1)?.path ?? true);
    return isAdded || (now && !isSameToken(token, now));
  });

/**
 * Whoever removes a line has not seen what the other has meanwhile written into it: then it stays. Answers the ends of
 * the lines that go, which still have to end what the other has joined with them.
 */
function spareWrittenLines(base: readonly Token[], side: Side, other: Side, isLineStart: boolean): Set<number> {
  const removedEnds = new Set<number>();
  const addedWords = new Set([...side.added.values()].flat().map(({ text }) => text));
  /** The words have gone to another line. */
  const isElsewhere = (words: readonly Token[]) =>
    words.length > 0 && words.filter(({ text }) => addedWords.has(text)).length * 2 >= words.length;
  let from = 0;
  for (const [index, { path }] of base.entries()) {
    if (!path) continue;
    const to = index + 1;
    const isApart = from === 0 ? isLineStart : side.kept[from - 1] || removedEnds.has(from - 1);
    if (isApart && side.kept.slice(from, to).every((token) => !token)) {
      if (!isElsewhere(base.slice(from, to).filter(({ text }) => text)) && isWrittenIn(base, other, from, to))
        for (let at = from; at < to; at++) side.kept[at] = base[at];
      else removedEnds.add(index);
    }
    from = to;
  }
  return removedEnds;
}

function mergeTokens([base, edited, stored]: Token[][], isLineStart: boolean): Piece[] {
  const [mine, theirs] = [edited, stored].map((side) => readSide(base, side));
  const removedEnds = [
    [mine, theirs],
    [theirs, mine],
  ].map(([side, other]) => ({ side, ends: spareWrittenLines(base, side, other, isLineStart) }));

  const merged: Token[] = [];
  for (let index = 0; index <= base.length; index++) {
    for (const token of joinAdded(mine.added.get(index), theirs.added.get(index))) merged.push(token);
    const [before, own, other] = [base[index], mine.kept[index], theirs.kept[index]];
    if (before && own && other) {
      merged.push({
        text: before.text,
        nodes: pickChanged(before.nodes, own.nodes, other.nodes),
        gap: pickChanged(before.gap, own.gap, other.gap),
        path: before.path && mergePaths(before.path, own.path ?? [], other.path ?? []),
      });
    } else if (before?.path && removedEnds.every(({ side, ends }) => side.kept[index] || ends.has(index))) {
      merged.push({ text: '', nodes: [], gap: [], path: (own ?? other ?? before).path, isLoose: true });
    }
  }
  return merged.map(({ nodes, gap, path, isLoose }) => ({ nodes: [...nodes, ...gap], path, isLoose }));
}

type Section = { texts: SignedPiece[][]; isLineStart: boolean };

/** A long text is cut where all three have something in common, and left as it is where only one has changed it. */
function cutIntoSections(texts: SignedPiece[][]): Section[] {
  if (texts[0].length < MANY_PIECES) return [{ texts, isLineStart: true }];
  const [signs, ...others] = texts.map((pieces) => pieces.map(({ sign }) => sign));
  const [mine, theirs] = others.map((side) => new Map(matchSequences(signs, side)));
  const sections: Section[] = [];
  let starts = [0, 0, 0];
  for (let index = 0; index <= signs.length; index++) {
    const isEnd = index === signs.length;
    const ends = isEnd ? texts.map(({ length }) => length) : [index, mine.get(index) ?? -1, theirs.get(index) ?? -1];
    if (ends.includes(-1)) continue;
    const isLineStart = starts[0] === 0 || !!texts[0][starts[0] - 1].path;
    sections.push({ texts: texts.map((pieces, side) => pieces.slice(starts[side], ends[side] + 1)), isLineStart });
    starts = ends.map((end) => end + 1);
  }
  return sections;
}

function mergeSection({ texts, isLineStart }: Section): Piece[] {
  const [base, edited, stored] = texts.map((pieces) => pieces.map(({ sign }) => sign));
  if (isEqualJson(base, stored)) return texts[1];
  if (isEqualJson(base, edited)) return texts[2];
  return mergeTokens(tokenize(texts), isLineStart);
}

function joinPieces(pieces: readonly Piece[]): Line[] {
  const lines: Line[] = [];
  let content: JsonNode[][] = [];
  for (const { nodes, path, isLoose } of pieces) {
    if (nodes.length > 0) content.push(nodes);
    if (!path || (isLoose && content.length === 0)) continue;
    lines.push({ path, content: joinNodes(content) });
    content = [];
  }
  return lines;
}

/** Most edits touch a few lines: how many the texts have in common, from the first on. */
function countShared([lines, ...others]: Line[][]): number {
  const end = lines.findIndex((line, index) => others.some((each) => !isEqualJson(line, each[index])));
  return end < 0 ? lines.length : end;
}

/** Lays two rewritings of one text over each other. */
export function mergeLines(base: Line[], edited: Line[], stored: Line[]): Line[] {
  const start = countShared([base, edited, stored]);
  const end = countShared([base, edited, stored].map((lines) => lines.slice(start).reverse()));
  const [before, own, other] = [base, edited, stored].map((lines) => lines.slice(start, lines.length - end));

  const mine = followMoves({ base: before, mover: own, other });
  const theirs = followMoves({ base: mine.base, mover: mine.other, other: mine.mover });
  const texts = [theirs.base, theirs.other, theirs.mover].map((lines) => lines.flatMap(cutIntoPieces));
  const merged = joinPieces(cutIntoSections(texts).flatMap(mergeSection));
  return [...stored.slice(0, start), ...merged, ...stored.slice(stored.length - end)];
}
