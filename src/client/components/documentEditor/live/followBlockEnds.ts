import type { Node } from '@tiptap/pm/model';
import { canJoin, canSplit, type Transform } from '@tiptap/pm/transform';
import { matchSequences } from '#common/utils/matchSequences.ts';

type Sign = { sign: string; position: number; block: Node };

type ReadAllSigns = (block: Node) => readonly string[];

/** The text of the top-level blocks that lie between two positions. */
function getSigns(doc: Node, from: number, to: number, readSigns: ReadAllSigns): Sign[] {
  const signs: Sign[] = [];
  doc.nodesBetween(from, to, (block, position) => {
    if (block.isTextblock)
      for (const [offset, sign] of readSigns(block).entries())
        signs.push({ sign, position: position + 1 + offset, block });
    return !block.isTextblock;
  });
  return signs;
}

function getChangedText(before: Node, after: Node, readSigns: ReadAllSigns) {
  const start = before.content.findDiffStart(after.content);
  const end = before.content.findDiffEnd(after.content);
  if (start === null || !end) return undefined;
  const getTopEdge = (doc: Node, position: number, edge: 'before' | 'after') => {
    const $position = doc.resolve(position);
    return $position.depth ? $position[edge](1) : position;
  };
  const from = getTopEdge(before, start, 'before');
  return [
    getSigns(before, from, Math.max(getTopEdge(before, end.a, 'after'), from), readSigns),
    getSigns(after, from, Math.max(getTopEdge(after, end.b, 'after'), from), readSigns),
  ];
}

const getJoint = (doc: Node, left: number, right: number) => {
  const $right = doc.resolve(right);
  const shared = $right.sharedDepth(left);
  return { position: $right.before(shared + 1), depth: $right.depth - shared };
};

/** Splits and joins blocks as in another text, so that the caret and the history stay with their words. */
export function followBlockEnds(tr: Transform, after: Node, readSigns: ReadAllSigns) {
  const { doc: before } = tr;
  const [old, fresh] = getChangedText(before, after, readSigns) ?? [[], []];
  const matches = matchSequences(
    old.map(({ sign }) => sign),
    fresh.map(({ sign }) => sign),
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
