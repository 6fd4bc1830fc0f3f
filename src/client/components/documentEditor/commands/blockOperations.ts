// Each function here adds its steps to the transaction that it is given.
import type { Node, NodeRange } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { liftTarget } from '@tiptap/pm/transform';
import { JsonNodeType } from '#common/documentEditor/jsonContent.ts';

/** "Select all" has its ends outside every block; this has them in the first and the last text. */
export const getTextSelection = ({ selection }: Pick<Transaction, 'selection'>) =>
  TextSelection.between(selection.$from, selection.$to);

export function getSelectedBlockRange(tr: Transaction) {
  const { $from, $to } = getTextSelection(tr);
  return $from.blockRange($to);
}

/** The first position inside each text block between two positions. */
export function getTextStarts(doc: Node, from: number, to: number): number[] {
  const starts: number[] = [];
  doc.nodesBetween(from, to, (node, position) => {
    if (node.isTextblock) starts.push(position + 1);
    return !node.isTextblock;
  });
  return starts;
}

/** Makes the text blocks of the range paragraphs and lifts them out of what wraps them. */
export function clearNodesInRange(tr: Transaction, range: NodeRange | null): boolean {
  if (!range) return false;
  const { paragraph } = tr.doc.type.schema.nodes;

  // The last block goes first: the positions of those before it stay true.
  for (const start of getTextStarts(tr.doc, range.$from.pos, range.$to.pos).toReversed()) {
    if (tr.doc.resolve(start).parent.type !== paragraph) tr.setBlockType(start, start, paragraph);

    const blockRange = tr.doc.resolve(start).blockRange();
    const target = blockRange && liftTarget(blockRange);
    if (blockRange && target !== null) tr.lift(blockRange, target);
  }
  return true;
}

/** The starts of the selected top-level blocks of this type that directly follow another one. */
function findAdjacentPositions({ doc, selection }: Transaction, typeName: string): number[] {
  const positions: number[] = [];
  let previousEnd: number | undefined;
  doc.nodesBetween(selection.from, selection.to, (node, position) => {
    if (node.type.name !== typeName) return false;
    if (position === previousEnd) positions.push(position);
    previousEnd = position + node.nodeSize;
    return false;
  });
  return positions;
}

export function mergeCodeBlocks(tr: Transaction): boolean {
  for (const position of findAdjacentPositions(tr, JsonNodeType.codeBlock).toReversed()) {
    tr.replaceWith(position - 1, position + 1, tr.doc.type.schema.text('\n'));
  }
  return true;
}
