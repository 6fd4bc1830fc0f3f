import { Extension } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import type { Transaction } from '@tiptap/pm/state';
import { ReplaceStep } from '@tiptap/pm/transform';
import { noteWriting } from '../../collision/shiftCause.ts';
import { isUndoRedo } from '../commands/transactionTests.ts';

/** An emoji counts as one, though it is stored as several characters. */
const isLetter = (text: string) => new Intl.Segmenter().segment(text).containing(0)?.segment === text;

/**
 * A letter or a line break that is deleted belongs to the typing, and so does a word that the keyboard itself corrects.
 */
const isTyping = (tr: Transaction) =>
  !tr.getMeta('uiEvent') &&
  tr.steps.every((step, index) => {
    if (!(step instanceof ReplaceStep)) return false;
    const { from, to, slice } = step;
    const removed = tr.docs[index].textBetween(from, to);
    const text = slice.content.textBetween(0, slice.content.size);
    return removed === '' || isLetter(removed) || (text !== '' && text !== removed);
  });

type Storage = { isTyped?: boolean; isShortcut?: boolean; composition?: number };

/**
 * Undo takes back deleted words, a new style or a paste alone, and not what was typed just before or after. Each is
 * saved apart, too, because the application takes back at once what was saved at once. Only a typed shortcut, such as
 * "- " for a list, is saved with its words: a finished note has many of them.
 */
export const UndoSteps = Extension.create<object, Storage>({
  name: 'undoSteps',
  addStorage: () => ({}),
  dispatchTransaction({ transaction, next }) {
    const { editor, storage } = this;
    const composition = transaction.getMeta('composition');
    const isOwn = transaction.docChanged && transaction.getMeta('addToHistory') !== false && !isUndoRedo([transaction]);
    // An input method replaces its own letters until the word is done.
    if (isOwn && !(composition && composition === storage.composition)) {
      const isShortcut = !!transaction.getMeta('inputRule');
      const isTyped = isShortcut || isTyping(transaction);
      const isApart = isTyped !== storage.isTyped || !editor.state.selection.empty || !!transaction.getMeta('uiEvent');
      if (isApart || storage.isShortcut) closeHistory(transaction);
      // The cell of a table is saved in another way.
      if (isApart && editor.storage.externalStoreSynchroniser?.flushUpdate(editor.state.tr)) noteWriting();
      Object.assign(storage, { isTyped, isShortcut, composition });
    }
    next(transaction);
  },
});
