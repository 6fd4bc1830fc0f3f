import { Extension } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { type EditorState, Plugin, PluginKey } from '@tiptap/pm/state';
import { createNodeKey, UNIQUE_ID_TYPES } from '#common/documentEditor/nodeKeys.ts';
import { hasDocChanges, isUndoRedo } from '../commands/transactionTests.ts';

function isWithinOneLine(doc: Node, start: number, end: number) {
  const $start = doc.resolve(Math.min(start, end));
  return $start.parent.isTextblock && $start.sameParent(doc.resolve(Math.max(start, end)));
}

/** Most keys leave the blocks as they are. A long text would else be searched for each of them. */
function hasSameBlocks(before: Node, after: Node) {
  const start = before.content.findDiffStart(after.content);
  const end = before.content.findDiffEnd(after.content);
  return start !== null && !!end && isWithinOneLine(before, start, end.a) && isWithinOneLine(after, start, end.b);
}

function addMissingKeys({ doc, tr, storedMarks }: EditorState) {
  const seen = new Set<string>();
  doc.descendants((node, position) => {
    const { key } = node.attrs;
    if (!key || seen.has(key)) tr.setNodeAttribute(position, 'key', createNodeKey());
    seen.add(key);
    return !node.isTextblock;
  });
  return tr.docChanged ? tr.setStoredMarks(storedMarks) : null;
}

/** Every block gets a `key` of its own. */
export const UniqueId = Extension.create({
  name: 'uniqueID',
  addGlobalAttributes: () => [
    { types: UNIQUE_ID_TYPES, attributes: { key: { default: null, keepOnSplit: false, parseHTML: () => null } } },
  ],
  addProseMirrorPlugins: () => [
    new Plugin({
      key: new PluginKey('uniqueID'),
      appendTransaction: (transactions, oldState, state) =>
        hasDocChanges(transactions) && !isUndoRedo(transactions) && !hasSameBlocks(oldState.doc, state.doc)
          ? addMissingKeys(state)
          : null,
    }),
  ],
});
