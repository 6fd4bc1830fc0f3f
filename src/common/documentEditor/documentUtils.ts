import type { Fragment, MarkType, Node, NodeType, ResolvedPos } from '@tiptap/pm/model';
import { EMPTY_NODE_SIZE, JsonNodeType } from './jsonContent.ts';

type DocumentState = { doc: Node; selection: { from: number; to: number } };
type TextRange = { from: number; to: number; text: string };

/** An empty text is nothing, or one bare paragraph. An empty heading or checklist is something. */
export function isTiptapEditorContentFragmentEmpty(content: Fragment | null | undefined): boolean {
  if (!content?.firstChild) return true;
  const { type, nodeSize } = content.firstChild;
  return content.childCount === 1 && type.name === JsonNodeType.paragraph && nodeSize <= EMPTY_NODE_SIZE;
}

export const isTiptapEditorEmpty = (editor: { state: { doc: Node } } | null | undefined) =>
  !!editor && isTiptapEditorContentFragmentEmpty(editor.state.doc.content);

export const isTiptapSelectionCollapsedAtEnd = ({ doc, selection }: DocumentState) =>
  selection.from === selection.to && selection.to === doc.content.size - 1;

/** How far the mark of this type reaches that lies on the text after the position. */
export function getMarkRange(position: ResolvedPos, type: MarkType) {
  const { parent } = position;
  const { node, index, offset } = parent.childAfter(position.parentOffset);
  const mark = node && type.isInSet(node.marks);
  if (!mark) return null;

  const getMarkedSize = (childIndex: number) => {
    const child = parent.maybeChild(childIndex);
    return child && mark.isInSet(child.marks) ? child.nodeSize : 0;
  };
  let from = position.start() + offset;
  let to = from;
  for (let before = index - 1; getMarkedSize(before); before--) from -= getMarkedSize(before);
  for (let after = index; getMarkedSize(after); after++) to += getMarkedSize(after);
  return { from, to, mark };
}

/** The pattern must be global. A match never spans two blocks, a line break or anything excluded. */
export function findMatchingTextRanges(
  doc: Node,
  pattern: RegExp | ((text: string) => { 0: string; index: number }[]),
  excludedMarks: readonly MarkType[] = [],
  excludedNodes: readonly NodeType[] = [],
): TextRange[] {
  const runs: { from: number; text: string }[] = [];
  doc.descendants((node, position) => {
    if (excludedNodes.includes(node.type)) return false;
    if (!node.text || node.marks.some((mark) => excludedMarks.includes(mark.type))) return true;

    const run = runs.at(-1);
    if (run && run.from + run.text.length === position) run.text += node.text;
    else runs.push({ from: position, text: node.text });
    return true;
  });

  return runs.flatMap(({ from, text }) =>
    (typeof pattern === 'function' ? pattern(text) : [...text.matchAll(pattern)])
      .filter(({ 0: match }) => match)
      .map(({ 0: match, index }) => ({ from: from + index, to: from + index + match.length, text: match })),
  );
}
