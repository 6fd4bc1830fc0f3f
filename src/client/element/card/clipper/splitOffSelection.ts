import type { Node, ResolvedPos } from '@tiptap/pm/model';
import { type EditorState, Selection } from '@tiptap/pm/state';
import { getTextSelection } from '#client/components/documentEditor/commands/blockOperations.ts';
import { toJsonContent } from '#client/components/documentEditor/extensions/ExternalStoreSynchroniser.ts';
import { type JsonNode, LIST_CONTAINER_TYPES } from '#common/documentEditor/jsonContent.ts';

const isAtBlockStart = ($position: ResolvedPos) => $position.parentOffset === 0;
const isAtBlockEnd = ($position: ResolvedPos) => $position.parentOffset === $position.parent.content.size;

/** Whether the selection is seen. One of nothing but the break between two blocks is not. */
export const isVisibleSelection = ({ doc, selection }: EditorState) =>
  doc.textBetween(selection.from, selection.to).trim() !== '';

/** Widens the range over the list items, lists and quotes whose contents it holds. */
function takeInContainers(doc: Node, from: number, to: number) {
  let [$from, $to] = [doc.resolve(from), doc.resolve(to)];
  while ($from.depth > 0 && isAtBlockStart($from) && $from.after() <= to) $from = doc.resolve($from.before());
  while ($to.depth > 0 && isAtBlockEnd($to) && $to.before() >= from) $to = doc.resolve($to.after());
  return { from: $from.pos, to: $to.pos };
}

/** The selection without the blocks that it only touches, but with the whole block where it covers all its text. */
function getClippingRange({ doc, selection }: EditorState) {
  let { $from, $to } = getTextSelection({ selection });
  if (isAtBlockEnd($from)) $from = Selection.findFrom(doc.resolve($from.after()), 1, true)?.$from ?? $from;
  if (isAtBlockStart($to)) $to = Selection.findFrom(doc.resolve($to.before()), -1, true)?.$to ?? $to;
  return isAtBlockStart($from) && isAtBlockEnd($to)
    ? takeInContainers(doc, $from.before(), $to.after())
    : { from: $from.pos, to: $to.pos };
}

/** A cut that begins inside a nested list leaves the items around it without their text. They give way to it. */
function liftNestedStart(node: JsonNode): JsonNode[] {
  const [item, ...otherItems] = node.content ?? [];
  const nested = item?.content ?? [];
  if (!LIST_CONTAINER_TYPES.has(node.type) || !LIST_CONTAINER_TYPES.has(nested[0]?.type)) return [node];
  return [...nested.flatMap(liftNestedStart), ...(otherItems.length > 0 ? [{ ...node, content: otherItems }] : [])];
}

function trimEmptySurroundingNodes(nodes: JsonNode[]) {
  const hasContent = ({ content }: JsonNode) => !!content?.length;
  return nodes.slice(nodes.findIndex(hasContent), nodes.findLastIndex(hasContent) + 1);
}

/** The selected text as a text of its own, with the lists and quotes that it stands in, and what is left without it. */
export function splitOffSelection(state: EditorState) {
  const { from, to } = getClippingRange(state);
  const cut = toJsonContent(state.doc.cut(from, to));
  return {
    clippedText: { ...cut, content: trimEmptySurroundingNodes(cut.content.flatMap(liftNestedStart)) },
    remaining: toJsonContent(state.tr.deleteRange(from, to).doc),
  };
}
