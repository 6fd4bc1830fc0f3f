import type { NodeType, ResolvedPos } from '@tiptap/pm/model';
import { liftListItem, wrapRangeInList } from '@tiptap/pm/schema-list';
import { EditorState, TextSelection, type Transaction } from '@tiptap/pm/state';
import { findClosestList } from '../listQueries.ts';
import { clearNodesInRange, getSelectedBlockRange, getTextSelection, getTextStarts } from './blockOperations.ts';

/** Lifts the item around the position by one level. */
function liftItem(tr: Transaction, $position: ResolvedPos): boolean {
  const itemType = findClosestList($position)?.node.firstChild?.type;
  if (!itemType) return false;
  const state = EditorState.create({ doc: tr.doc, selection: new TextSelection($position) });
  return liftListItem(itemType)(state, ({ steps }) => {
    for (const step of steps) tr.step(step);
  });
}

/** Takes the selected items out of all the lists that hold them. */
export function unwrapSelectedLists(tr: Transaction): boolean {
  // The last one first: the positions of those before it stay true.
  for (const start of getTextStarts(tr.doc, tr.selection.from, tr.selection.to).toReversed()) {
    const firstStep = tr.steps.length;
    let isLifted = true;
    while (isLifted) isLifted = liftItem(tr, tr.doc.resolve(tr.mapping.slice(firstStep).map(start)));
  }
  return true;
}

export const clearBlockNodes = (tr: Transaction) =>
  unwrapSelectedLists(tr) && clearNodesInRange(tr, getSelectedBlockRange(tr));

function joinWithNeighbours(tr: Transaction) {
  const list = findClosestList(getTextSelection(tr).$from);
  if (!list) return;
  for (const edge of [list.pos + list.node.nodeSize, list.pos]) {
    const { nodeBefore, nodeAfter } = tr.doc.resolve(edge);
    if (nodeBefore?.type === nodeAfter?.type) tr.join(edge);
  }
}

/** A list that holds the whole selection only changes its type, and so keeps its nesting. */
export function wrapSelectionInList(tr: Transaction, listType: NodeType): boolean {
  const { $from, to } = getTextSelection(tr);
  const list = findClosestList($from);

  if (list && to < list.pos + list.node.nodeSize && listType.validContent(list.node.content)) {
    tr.setNodeMarkup(list.pos, listType, { key: list.node.attrs.key });
  } else {
    const range = clearBlockNodes(tr) && getSelectedBlockRange(tr);
    if (!range || !wrapRangeInList(tr, range, listType)) return false;
  }
  joinWithNeighbours(tr);
  return true;
}
