import type { Node, NodeRange, NodeType, ResolvedPos } from '@tiptap/pm/model';
import { liftListItem, sinkListItem } from '@tiptap/pm/schema-list';
import { EditorState, type Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { LIST_CONTAINER_TYPES } from '#common/documentEditor/jsonContent.ts';
import { createNodeKey } from '#common/documentEditor/nodeKeys.ts';
import { findClosestList } from '../listQueries.ts';
import { clearNodesInRange, getSelectedBlockRange, getTextSelection, getTextStarts } from './blockOperations.ts';

/** Adds the steps of one of the framework's commands, run with another selection. */
function runListCommand(tr: Transaction, command: typeof liftListItem, itemType: NodeType, selection: Selection) {
  return command(itemType)(EditorState.create({ doc: tr.doc, selection }), ({ steps }) => {
    for (const step of steps) tr.step(step);
  });
}

/** Lifts the item around the position by one level. */
function liftItem(tr: Transaction, $position: ResolvedPos): boolean {
  const itemType = findClosestList($position)?.node.firstChild?.type;
  return !!itemType && runListCommand(tr, liftListItem, itemType, new TextSelection($position));
}

type ItemRun = { list: Node; itemType: NodeType; from: number; to: number };

/** Nests the selected items under those before them. The first of a list has none, and stays with all that it holds. */
export function sinkSelectedItems(tr: Transaction) {
  const { from, to } = getTextSelection(tr);
  const runs: ItemRun[] = [];
  tr.doc.nodesBetween(from, to, (item, position, list, index) => {
    if (!list || !LIST_CONTAINER_TYPES.has(list.type.name)) return !item.isTextblock;
    const start = position + 2;
    const isSelected = from < start + (item.firstChild?.nodeSize ?? 0);
    const run = runs.at(-1);
    if (isSelected && run?.list === list) run.to = start;
    else if (isSelected && index > 0) runs.push({ list, itemType: item.type, from: start, to: start });
    return !isSelected;
  });
  // The last run goes first: the positions of those before it stay true.
  for (const run of runs.toReversed())
    runListCommand(tr, sinkListItem, run.itemType, TextSelection.create(tr.doc, run.from, run.to));
}

/** Takes the selected items out of all the lists that hold them. */
export function unwrapSelectedLists(tr: Transaction): boolean {
  // The last block goes first: the positions of those before it stay true.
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

/** Makes the list in one step, keys included: a step for each item takes seconds in a long text. */
function wrapBlocks(tr: Transaction, { parent, startIndex, endIndex, start, end }: NodeRange, listType: NodeType) {
  const { selection } = tr;
  const itemType = listType.contentMatch.defaultType;
  const blocks = parent.children.slice(startIndex, endIndex);
  const items = blocks.map((block) => itemType?.createChecked({ key: createNodeKey() }, block) ?? block);
  tr.replaceWith(start, end, listType.createChecked({ key: createNodeKey() }, items));
  if (!(selection instanceof TextSelection)) return;

  // Each end of the selection moves by the list's own edge, and by the edges of the items up to its own.
  const [anchor, head] = [selection.$anchor, selection.$head].map((position) => {
    const itemCount = position.index(-1) - startIndex + 1;
    return position.pos + 2 * itemCount;
  });
  tr.setSelection(TextSelection.create(tr.doc, anchor, head));
}

/** A list that holds the whole selection only changes its type, and so keeps its nesting. */
export function wrapSelectionInList(tr: Transaction, listType: NodeType): boolean {
  const { $from, to } = getTextSelection(tr);
  const list = findClosestList($from);

  if (list && to < list.pos + list.node.nodeSize && listType.validContent(list.node.content)) {
    tr.setNodeMarkup(list.pos, listType, { key: list.node.attrs.key });
  } else {
    const range = clearBlockNodes(tr) && getSelectedBlockRange(tr);
    if (!range) return false;
    wrapBlocks(tr, range, listType);
  }
  joinWithNeighbours(tr);
  return true;
}
