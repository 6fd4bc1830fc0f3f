import type { Node } from '@tiptap/pm/model';
import type { Selection, Transaction } from '@tiptap/pm/state';
import { maxBy } from 'es-toolkit';
import { JsonNodeType } from '#common/documentEditor/jsonContent.ts';

const DEFAULT_INDENTATION_WIDTH = 4;

/** A position in the document and a number of spaces there. */
type IndentationPoint = { pos: number; count: number };

/** One character for each position, so that offsets in the text are offsets in the block. */
const getBlockText = (block: Node) =>
  block.textBetween(0, block.content.size, '', (leaf) => (leaf.type.name === JsonNodeType.hardBreak ? '\n' : '\ufffc'));

const countLeadingSpaces = (line: string) => line.search(/[^ ]|$/);

/**
 * The most frequent step between the indentations of neighbouring lines. A step of one is alignment, not nesting. One
 * over several usual stops is what repeated Tabs leave: taken as the width, it would double with each of them.
 */
export function getIndentationWidth(block: Node): number {
  const lines = getBlockText(block).split('\n');
  const indentations = lines.filter((line) => line.trim()).map(countLeadingSpaces);
  const steps = indentations
    .map((count, index) => Math.abs(count - (indentations[index - 1] ?? 0)))
    .filter((step) => step > 1)
    .map((step) => (step % DEFAULT_INDENTATION_WIDTH ? step : DEFAULT_INDENTATION_WIDTH));
  return maxBy(steps, (step) => steps.filter((other) => other === step).length) ?? DEFAULT_INDENTATION_WIDTH;
}

export const countSpacesBeforeCaret = ({ $head }: Selection) => $head.nodeBefore?.text?.match(/ *$/)?.[0].length ?? 0;

export const countSpacesAfterCaret = ({ $head }: Selection) => $head.nodeAfter?.text?.match(/^ */)?.[0].length ?? 0;

function getLineBeforeCaret({ $from }: Selection) {
  const before = getBlockText($from.parent).slice(0, $from.parentOffset);
  return before.slice(before.lastIndexOf('\n') + 1);
}

/** The spaces between the start of the line and the caret; 0 when anything else stands there. */
export function countIndentationBeforeCaret(selection: Selection): number {
  const line = getLineBeforeCaret(selection);
  return countLeadingSpaces(line) === line.length ? line.length : 0;
}

/** The start and the leading spaces of every line that the selection touches. */
export function getLineIndentations({ doc, selection: { from, to } }: Transaction): IndentationPoint[] {
  const points: IndentationPoint[] = [];
  doc.nodesBetween(from, to, (node, blockPosition) => {
    if (!node.isTextblock) return true;
    let pos = blockPosition + 1;
    for (const line of getBlockText(node).split('\n')) {
      if (pos <= to && pos + line.length >= from) points.push({ pos, count: countLeadingSpaces(line) });
      pos += line.length + 1;
    }
    return false;
  });
  return points;
}

export const countSpacesToPreviousStop = (column: number, width: number) => column % width || width;

/** The spaces that lead to the next stop: at a caret, or at the start of each selected line. */
export function getIndentationInsertions(tr: Transaction): IndentationPoint[] {
  const { selection } = tr;
  const width = getIndentationWidth(selection.$from.parent);
  const columns = selection.empty
    ? [{ pos: selection.from, count: getLineBeforeCaret(selection).length }]
    : getLineIndentations(tr);
  return columns.map(({ pos, count }) => ({ pos, count: width - (count % width) }));
}

export function getIndentationRemovals(tr: Transaction): IndentationPoint[] {
  const width = getIndentationWidth(tr.selection.$from.parent);
  return getLineIndentations(tr)
    .filter(({ count }) => count > 0)
    .map(({ pos, count }) => ({ pos, count: countSpacesToPreviousStop(count, width) }));
}
