import { Extension } from '@tiptap/core';
import { Plugin, PluginKey } from '@tiptap/pm/state';
import { Decoration, DecorationSet, type EditorView } from '@tiptap/pm/view';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    virtualSelection: {
      /** Gives the selected text a class, which also stays when the text is styled. */
      markSelection: (className: string) => ReturnType;
      unmarkSelection: () => ReturnType;
    };
  }
}

const key = new PluginKey<DecorationSet>('virtualSelection');

const isMarked = ({ state }: EditorView) => key.getState(state) !== DecorationSet.empty;

/** Shows the selection while the focus is elsewhere, for as long as the editor is there. */
export const VirtualSelection = Extension.create({
  name: 'virtualSelection',

  addCommands: () => ({
    markSelection:
      (className) =>
      ({ tr }) => {
        const decoration = Decoration.inline(tr.selection.from, tr.selection.to, { class: className });
        tr.setMeta(key, DecorationSet.create(tr.doc, [decoration]));
        return true;
      },
    unmarkSelection:
      () =>
      ({ tr }) => {
        tr.setMeta(key, DecorationSet.empty);
        return true;
      },
  }),

  addProseMirrorPlugins() {
    const { editor } = this;
    return [
      new Plugin({
        key,
        state: {
          init: () => DecorationSet.empty,
          apply: (tr, shown) => tr.getMeta(key) ?? shown.map(tr.mapping, tr.doc),
        },
        props: {
          decorations: (state) => key.getState(state),
          handleDOMEvents: {
            blur(view) {
              // A visit to another window leaves the editor the active element, and its selection as it is.
              const hasLeft = document.activeElement !== view.dom;
              if (hasLeft && !view.state.selection.empty && !isMarked(view))
                editor.commands.markSelection('virtual-selection');
            },
            focus(view) {
              if (isMarked(view)) editor.commands.unmarkSelection();
            },
          },
        },
      }),
    ];
  },
});
