import { Extension } from '@tiptap/core';
import { type EditorState, Plugin, PluginKey } from '@tiptap/pm/state';
import { createNodeKey, UNIQUE_ID_TYPES } from '#common/documentEditor/nodeKeys.ts';
import { hasDocChanges, isUndoRedo } from '../commands/transactionTests.ts';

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
      appendTransaction: (transactions, _oldState, state) =>
        hasDocChanges(transactions) && !isUndoRedo(transactions) ? addMissingKeys(state) : null,
    }),
  ],
});
