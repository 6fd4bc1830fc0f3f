import type { Node } from '@tiptap/pm/model';
import { TextSelection, type Transaction } from '@tiptap/pm/state';
import { matchSequences } from '#common/utils/matchSequences.ts';
import { followBlockEnds } from './followBlockEnds.ts';
import type { ReadCharacters } from './originTracker.ts';

const readText = (block: Node) =>
  block.children.flatMap((child) => (child.isText ? (child.text ?? '').split('') : [JSON.stringify(child)]));

/** One entry for each position within a text block. */
function getCharacters(block: Node, readCharacters: ReadCharacters) {
  const characters = readCharacters(block) ?? readText(block);
  const marks = block.children.flatMap((child) => Array(child.nodeSize).fill(JSON.stringify(child.marks)));
  return characters.map((character, index) => character + marks[index]);
}

const getIdentity = ({ type, attrs }: Node, index: number) => `${type.name} ${attrs.key ?? index}`;

type Replace = () => void;

function replaceCharacters(
  tr: Transaction,
  before: Node,
  after: Node,
  start: number,
  readCharacters: ReadCharacters,
): Replace[] {
  const [old, fresh] = [before, after].map((block) => getCharacters(block, readCharacters));
  let [from, freshFrom] = [0, 0];
  return [...matchSequences(old, fresh), [old.length, fresh.length]].flatMap(([to, freshTo]) => {
    const range = { from: start + from, to: start + to, content: after.content.cut(freshFrom, freshTo) };
    [from, freshFrom] = [to + 1, freshTo + 1];
    const isChanged = range.to > range.from || range.content.size > 0;
    return isChanged ? [() => void tr.replaceWith(range.from, range.to, range.content)] : [];
  });
}

function replaceBlocks(
  tr: Transaction,
  before: Node,
  after: Node,
  start: number,
  readCharacters: ReadCharacters,
): Replace[] {
  const replaces: Replace[] = [];
  let [index, freshIndex, position] = [0, 0, start];

  function replaceNext() {
    const [block, fresh, from] = [before.child(index++), after.child(freshIndex++), position];
    position += block.nodeSize;
    if (block.eq(fresh)) return;
    if (!block.sameMarkup(fresh)) replaces.push(() => void tr.setNodeMarkup(from, null, fresh.attrs));
    replaces.push(...replaceContent(tr, block, fresh, from + 1, readCharacters));
  }

  const matches = matchSequences(before.children.map(getIdentity), after.children.map(getIdentity));
  for (const [to, freshTo] of [...matches, [before.childCount, after.childCount]]) {
    while (index < to && freshIndex < freshTo && before.child(index).type === after.child(freshIndex).type)
      replaceNext();
    const [from, added] = [position, after.children.slice(freshIndex, freshTo)];
    for (; index < to; index++) position += before.child(index).nodeSize;
    freshIndex = freshTo;
    const end = position;
    if (end > from || added.length > 0) replaces.push(() => void tr.replaceWith(from, end, added));
    if (to < before.childCount) replaceNext();
  }
  return replaces;
}

const replaceContent: typeof replaceCharacters = (tr, before, after, start, readCharacters) =>
  (before.isTextblock ? replaceCharacters : replaceBlocks)(tr, before, after, start, readCharacters);

/**
 * Changes only what differs, so that the caret and the editor's own history keep their places.
 * Without a reader of characters equal ones are taken for the same.
 */
export function replaceDocument(
  tr: Transaction,
  after: Node,
  readCharacters: ReadCharacters = readText,
  isReturning = false,
) {
  const { selection, steps } = tr;
  const stepCount = steps.length;
  followBlockEnds(tr, after, (block) => readCharacters(block) ?? readText(block));
  // The last place goes first: the positions of those before it stay true.
  for (const replace of replaceContent(tr, tr.doc, after, 0, readCharacters).reverse()) replace();
  if (!(selection instanceof TextSelection)) return;
  // Text that comes in right at the caret stands behind it, but whoever gets their own words back writes on after them.
  const mapping = tr.mapping.slice(stepCount);
  const side = isReturning ? 1 : -1;
  const [anchor, head] = [selection.anchor, selection.head].map((end) => tr.doc.resolve(mapping.map(end, side)));
  tr.setSelection(TextSelection.between(anchor, head));
}
