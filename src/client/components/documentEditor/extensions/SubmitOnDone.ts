import { Extension } from '@tiptap/core';
import { isTiptapEditorEmpty } from '#common/documentEditor/documentUtils.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { toJsonContent } from './ExternalStoreSynchroniser.ts';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    submitOnDone: { submitOnDone: () => ReturnType };
  }
}

/** Lets a button outside the editor submit a comment. */
export const SubmitOnDone = Extension.create<{ onSubmit: (content: JsonContent) => void; allowEmpty?: boolean }>({
  name: 'submitOnDone',
  addCommands() {
    return {
      submitOnDone:
        () =>
        ({ editor, tr, dispatch }) => {
          if (!this.options.allowEmpty && isTiptapEditorEmpty(editor)) return false;
          if (dispatch) this.options.onSubmit(toJsonContent(tr.doc));
          return true;
        },
    };
  },
});
