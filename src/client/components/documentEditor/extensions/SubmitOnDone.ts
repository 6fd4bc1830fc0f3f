import { Extension } from '@tiptap/core';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { getEditorJsonWordCount } from '#common/documentEditor/richContentQueries.ts';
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
        ({ tr, dispatch }) => {
          const content = toJsonContent(tr.doc);
          if (!this.options.allowEmpty && getEditorJsonWordCount(content) === 0) return false;
          if (dispatch) this.options.onSubmit(content);
          return true;
        },
    };
  },
});
