import type { Node } from '@tiptap/pm/model';
import { canJoin, canSplit, type Transform } from '@tiptap/pm/transform';
import { matchSequences } from '#common/utils/matchSequences.ts';

type Character = { character: string; position: number; block: Node };

type ReadAllCharacters = (block: Node) => readonly string[];

/** The text of the top-level blocks that lie between two positions. */
function getCharacters(doc: Node, from: number, to: number, readCharacters: ReadAllCharacters): Character[] {
  const characters: Character[] = [];
  doc.nodesBetween(from, to, (block, position) => {
    if (block.isTextblock)
      for (const [offset, character] of readCharacters(block).entries())
        characters.push({ character, position: position + 1 + offset, block });
    return !block.isTextblock;
  });
  return characters;
}

function getChangedText(before: Node, after: Node, readCharacters: ReadAllCharacters) {
  const start = before.content.findDiffStart(after.content);
  const end = before.content.findDiffEnd(after.content);
  if (start === null || !end) return undefined;
  const getTopEdge = (doc: Node, position: number, edge: 'before' | 'after') => {
    const $position = doc.resolve(position);
    return $position.depth ? $position[edge](1) : position;
  };
  const from = getTopEdge(before, start, 'before');
  return [
    getCharacters(before, from, Math.max(getTopEdge(before, end.a, 'after'), from), readCharacters),
    getCharacters(after, from, Math.max(getTopEdge(after, end.b, 'after'), from), readCharacters),
  ];
}

const getJoint = (doc: Node, left: number, right: number) => {
  const $right = doc.resolve(right);
  const shared = $right.sharedDepth(left);
  return { position: $right.before(shared + 1), depth: $right.depth - shared };
};

/** Splits and joins blocks as in another text, so that the caret and the history stay with their words. */
export function followBlockEnds(tr: Transform, after: Node, readCharacters: ReadAllCharacters) {
  const { doc: before } = tr;
  const [old, fresh] = getChangedText(before, after, readCharacters) ?? [[], []];
  const matches = matchSequences(
    old.map(({ character }) => character),
    fresh.map(({ character }) => character),
  );
  // The last place goes first: the positions of those before it stay true.
  for (let index = matches.length - 1; index > 0; index--) {
    const [left, right] = [old[matches[index - 1][0]], old[matches[index][0]]];
    const [freshLeft, freshRight] = [fresh[matches[index - 1][1]], fresh[matches[index][1]]];
    const isParted = left.block !== right.block;
    if (isParted === (freshLeft.block !== freshRight.block)) continue;
    if (isParted) {
      const { position, depth } = getJoint(before, left.position, right.position);
      if (depth === 1 && canJoin(tr.doc, position)) tr.join(position);
    } else {
      const { depth } = getJoint(after, freshLeft.position, freshRight.position);
      if (canSplit(tr.doc, right.position, depth)) tr.split(right.position, depth);
    }
  }
}
