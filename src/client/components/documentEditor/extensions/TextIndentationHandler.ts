import { Extension } from '@tiptap/core';
import { DEFAULT_TIPTAP_EXTENSION_PRIORITY } from '#common/documentEditor/jsonContent.ts';
import { getIndentationInsertions, getIndentationRemovals } from '../commands/indentation.ts';
import { sinkSelectedItems } from '../commands/listOperations.ts';
import { findClosestList } from '../listQueries.ts';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    textIndentationHandler: { increaseIndentation: () => ReturnType; decreaseIndentation: () => ReturnType };
  }
}

/** Comes after the lists' own keys. Tab never takes the focus out of the editor. */
export const TextIndentationHandler = Extension.create({
  name: 'textIndentationHandler',
  priority: DEFAULT_TIPTAP_EXTENSION_PRIORITY - 10,

  // Both commands work from the last point to the first, so that the earlier positions stay true.
  addCommands: () => ({
    increaseIndentation:
      () =>
      ({ tr, dispatch }) => {
        if (!dispatch) return true;
        for (const { pos, count } of getIndentationInsertions(tr).toReversed()) {
          if (!findClosestList(tr.doc.resolve(pos))) tr.insert(pos, tr.doc.type.schema.text(' '.repeat(count)));
        }
        sinkSelectedItems(tr);
        return true;
      },
    decreaseIndentation:
      () =>
      ({ tr, dispatch }) => {
        if (dispatch) for (const { pos, count } of getIndentationRemovals(tr).toReversed()) tr.delete(pos, pos + count);
        return true;
      },
  }),

  addKeyboardShortcuts: () => ({
    Tab: ({ editor }) => editor.commands.increaseIndentation(),
    'Shift-Tab': ({ editor }) => editor.commands.decreaseIndentation(),
  }),
});
