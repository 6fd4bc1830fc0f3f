import type { Editor, KeyboardShortcutCommand } from '@tiptap/core';
import { type EditorState, Plugin, PluginKey, type Transaction } from '@tiptap/pm/state';
import { ReplaceStep } from '@tiptap/pm/transform';
import { PUNCTUATION_REGEX } from '../../editor/plugins/mentions/mentionUtils.ts';
import { countSpacesAfterCaret, countSpacesBeforeCaret } from '../commands/indentation.ts';
import { getChangedRange, hasDocChanges, isUndoRedo } from '../commands/transactionTests.ts';
import { getContainingMention, getCursorSkipSelection, getMentionAfter, getMentionMark } from './mentionQueries.ts';

const isEdit = (transactions: readonly Transaction[]) => hasDocChanges(transactions) && !isUndoRedo(transactions);

function handleKeyCursorSkip({ state, view }: Editor, offset: number, extend: boolean) {
  const selection = getCursorSkipSelection(state, state.selection.head + offset, extend);
  if (selection) view.dispatch(state.tr.setSelection(selection));
  return !!selection;
}

export function getCursorSkipShortcuts() {
  const shortcuts: Record<string, KeyboardShortcutCommand> = {};
  // A move by words first passes the spaces beside the caret.
  const directions = { ArrowLeft: [-1, countSpacesBeforeCaret], ArrowRight: [1, countSpacesAfterCaret] } as const;
  for (const [key, [step, countSpaces]] of Object.entries(directions)) {
    for (const [shift, extend] of Object.entries({ '': false, 'Shift-': true })) {
      shortcuts[`${shift}${key}`] = ({ editor }) => handleKeyCursorSkip(editor, step, extend);
      shortcuts[`${shift}Alt-${key}`] = ({ editor }) =>
        handleKeyCursorSkip(editor, step * (1 + countSpaces(editor.state.selection)), extend);
    }
  }
  return shortcuts;
}

/** Keeps the caret out of mentions after keys whose target only the browser knows. The mouse may still enter one. */
export function createCursorSkipPlugin() {
  let isKeyboardMove = false;
  const noteSource = (_view: unknown, { type }: Event) => {
    isKeyboardMove = type === 'keydown';
  };

  return new Plugin({
    key: new PluginKey('cursorSkip'),
    props: { handleDOMEvents: { keydown: noteSource, pointerdown: noteSource, blur: noteSource } },
    appendTransaction(transactions, before, { selection, tr }) {
      if (!isKeyboardMove || transactions.some(({ docChanged }) => docChanged)) return undefined;
      const skipped = getCursorSkipSelection(before, selection.head, !selection.empty);
      return skipped && tr.setSelection(skipped);
    },
  });
}

/** Backspace after a mention, or Delete before one, removes all of it. */
export const createDeletingPlugin = () =>
  new Plugin({
    key: new PluginKey('textMentionDeleting'),
    appendTransaction(transactions, { selection, doc }, { tr }) {
      if (!isEdit(transactions) || !selection.empty || getContainingMention(selection.$head)) return undefined;
      const [step] = transactions.flatMap(({ steps }) => steps);
      const mention = step instanceof ReplaceStep && step.slice.size === 0 && getMentionAfter(doc.resolve(step.from));
      if (!mention) return undefined;

      const map = (position: number, side: number) =>
        transactions.reduce((mapped, { mapping }) => mapping.map(mapped, side), position);
      const [from, to] = [map(mention.from, 1), map(mention.to, -1)];
      return from < to ? tr.delete(from, to) : undefined;
    },
  });

/** A mention whose text is edited becomes plain text. A converted one takes its present text as the original. */
function breakEditedMentions({ doc, tr }: EditorState, range = { from: 0, to: doc.content.size }) {
  doc.nodesBetween(range.from, range.to, (node, from) => {
    const mark = getMentionMark(node);
    if (!mark || mark.attrs.originalText === node.text) return;
    const to = from + node.nodeSize;
    tr.removeMark(from, to, mark);
    if (!mark.attrs.originalText) tr.addMark(from, to, mark.type.create({ ...mark.attrs, originalText: node.text }));
  });
  return tr.docChanged ? tr : undefined;
}

export const createBreakingPlugin = () =>
  new Plugin({
    key: new PluginKey('textMentionBreaking'),
    appendTransaction: (transactions, before, state) =>
      isEdit(transactions) ? breakEditedMentions(state, getChangedRange(before.doc, state.doc)) : undefined,
  });

const newMentionKey = new PluginKey<number | undefined>('newTextMention');

/** No text can be there. */
const NOWHERE = 0;

/** Notes where the space ends that came with a new mention. */
export const markNewMention = (tr: Transaction, spaceEnd: number) => tr.setMeta(newMentionKey, spaceEnd);

/** Punctuation takes the place of the space that came with a new mention, and a typed space is that very one. */
export const createPunctuationPlugin = () =>
  new Plugin<number | undefined>({
    key: newMentionKey,
    state: {
      init: () => undefined,
      apply: (tr, spaceEnd) => tr.getMeta(newMentionKey) ?? (tr.docChanged ? undefined : spaceEnd),
    },
    props: {
      handleTextInput(view, from, to, typed) {
        const isSpace = typed === ' ';
        if (from !== to || from !== newMentionKey.getState(view.state)) return false;
        if (!isSpace && !PUNCTUATION_REGEX.test(typed)) return false;
        const { tr } = view.state;
        view.dispatch(isSpace ? markNewMention(tr, NOWHERE) : tr.insertText(typed, from - 1, to));
        return true;
      },
    },
  });

/** Checks the loaded text. That is no edit: it is neither saved nor undone. */
export function settleMentions({ state, view }: Editor) {
  const tr = breakEditedMentions(state);
  if (tr) view.dispatch(tr.setMeta('preventUpdate', true).setMeta('addToHistory', false));
}
