import { Extension } from '@tiptap/core';
import { Plugin, PluginKey } from '@tiptap/pm/state';
import { Decoration, DecorationSet } from '@tiptap/pm/view';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    virtualSelection: {
      /** Gives the selected text a class, until the text changes. */
      markSelection: (className: string) => ReturnType;
      unmarkSelection: () => ReturnType;
    };
  }
}

const key = new PluginKey<DecorationSet>('virtualSelection');

/** Shows the selection while the focus is elsewhere. */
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

  addProseMirrorPlugins: () => [
    new Plugin({
      key,
      state: {
        init: () => DecorationSet.empty,
        apply: (tr, shown) => tr.getMeta(key) ?? (tr.docChanged ? DecorationSet.empty : shown),
      },
      props: { decorations: (state) => key.getState(state) },
    }),
  ],
});
