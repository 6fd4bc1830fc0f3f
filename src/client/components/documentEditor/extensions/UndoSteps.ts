import { Extension } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import type { Transaction } from '@tiptap/pm/state';
import { ReplaceStep } from '@tiptap/pm/transform';
import { isUndoRedo } from '../commands/transactionTests.ts';

/** A letter that is deleted belongs to the typing, and so does a word that the keyboard itself corrects. */
const isTyping = (tr: Transaction) =>
  !tr.getMeta('uiEvent') &&
  tr.steps.every((step, index) => {
    if (!(step instanceof ReplaceStep)) return false;
    const { from, to, slice } = step;
    const text = slice.content.textBetween(0, slice.content.size);
    return to - from <= 1 || (text !== '' && text !== tr.docs[index].textBetween(from, to));
  });

/**
 * Undo takes back deleted words, a new style or a paste alone, and not what was typed just before or after. Each is
 * saved apart, too, because the application takes back at once what was saved at once.
 */
export const UndoSteps = Extension.create<object, { isTyped?: boolean; composition?: number }>({
  name: 'undoSteps',
  addStorage: () => ({}),
  dispatchTransaction({ transaction, next }) {
    const { editor, storage } = this;
    const composition = transaction.getMeta('composition');
    const isOwn = transaction.docChanged && transaction.getMeta('addToHistory') !== false && !isUndoRedo([transaction]);
    // An input method replaces its own letters until the word is done.
    if (isOwn && !(composition && composition === storage.composition)) {
      const isTyped = isTyping(transaction);
      if (isTyped !== storage.isTyped || !editor.state.selection.empty || transaction.getMeta('uiEvent')) {
        closeHistory(transaction);
        // The cell of a table is saved in another way.
        editor.storage.externalStoreSynchroniser?.flushUpdate(editor.state.tr);
      }
      Object.assign(storage, { isTyped, composition });
    }
    next(transaction);
  },
});
