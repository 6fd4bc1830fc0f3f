import { type Editor, Extension, type KeyboardShortcutCommand } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { Plugin, PluginKey } from '@tiptap/pm/state';
import { Decoration, DecorationSet } from '@tiptap/pm/view';
import { pressNatively } from '#client/utils/keyboard/contentEditable.ts';
import { isCharacter, type PressedKey, typingBufferSingleton } from '#client/utils/keyboard/typingBufferSingleton.ts';
import { DEFAULT_TIPTAP_EXTENSION_PRIORITY } from '#common/documentEditor/jsonContent.ts';
import { hasDocChanges } from '../commands/transactionTests.ts';
import { readCaret } from '../live/freshCaret.ts';
import { getPlaceholderAttributes } from '../textMarkup.ts';

/** A new line starts without the styles of the one before it. */
export const InlineStyleClearer = Extension.create({
  name: 'inlineStyleCleaner',
  priority: DEFAULT_TIPTAP_EXTENSION_PRIORITY + 10,
  addKeyboardShortcuts: () => ({
    Enter({ editor: { state, view } }) {
      if (state.selection.empty) view.dispatch(state.tr.setStoredMarks([]));
      return false;
    },
  }),
});

/** A style that was chosen for the next words waits for them while their line is centred, or becomes a list or heading. */
export const NextStyleKeeper = Extension.create({
  name: 'nextStyleKeeper',
  addProseMirrorPlugins: () => [
    new Plugin({
      appendTransaction(transactions, { storedMarks, selection: before }, { tr, selection, storedMarks: newMarks }) {
        // The editor itself drops the style of a text that is deleted as a whole.
        const isFollowUp = !!transactions[0].getMeta('appendedTransaction');
        if (!storedMarks || newMarks || isFollowUp || !hasDocChanges(transactions)) return null;
        const [$old, $new] = [before.$from, selection.$from];
        const isAtSameText = $old.parentOffset === $new.parentOffset && $old.parent.content.eq($new.parent.content);
        return selection.empty && isAtSameText ? tr.setStoredMarks(storedMarks) : null;
      },
    }),
  ],
});

export const KeyboardShortcuts = Extension.create<{ keyboardShortcuts: Record<string, KeyboardShortcutCommand> }>({
  name: 'keyboardShortcuts',
  addOptions: () => ({ keyboardShortcuts: {} }),
  addKeyboardShortcuts() {
    return this.options.keyboardShortcuts;
  },
});

/** Types a key as if it were pressed now: a space after "-" starts a list. */
export function pressKey({ view }: Editor, pressed: PressedKey) {
  if (!isCharacter(pressed)) {
    const event = new KeyboardEvent('keydown', pressed);
    if (view.someProp('handleKeyDown', (handle) => handle(view, event))) return;
    pressNatively(pressed);
    readCaret(view);
    return;
  }
  const { from, to } = view.state.selection;
  const insert = () => view.state.tr.insertText(pressed.key).scrollIntoView();
  if (!view.someProp('handleTextInput', (handle) => handle(view, from, to, pressed.key, insert)))
    view.dispatch(insert());
}

export const TypingBuffer = Extension.create({
  name: 'typingBuffer',
  onFocus() {
    const { editor } = this;
    const press = (pressed: PressedKey) => pressKey(editor, pressed);
    void typingBufferSingleton.replay(press, () => !editor.isDestroyed && editor.isEditable && editor.view.hasFocus());
  },
});

/** Errors and logs that print a node name its type, never the user's text. */
export const HideContentDebugger = Extension.create({
  name: 'hideContentDebugger',
  extendNodeSchema: () => ({ toDebugString: (node: Node) => node.type.name }),
});

/** Looks the words up at every update, since they may change with what stands around the text. */
export const Placeholder = Extension.create<{ getPlaceholder: () => string | undefined }>({
  name: 'placeholder',
  addOptions: () => ({ getPlaceholder: () => undefined }),
  addProseMirrorPlugins() {
    const { getPlaceholder } = this.options;
    const decorations = ({ doc }: { doc: Node }) => {
      const placeholder = getPlaceholder();
      const block = doc.child(0);
      if (!placeholder || doc.childCount > 1 || !block.isTextblock || block.childCount > 0) return null;
      return DecorationSet.create(doc, [Decoration.node(0, block.nodeSize, getPlaceholderAttributes(placeholder))]);
    };
    return [new Plugin({ key: new PluginKey('placeholder'), props: { decorations } })];
  },
});
