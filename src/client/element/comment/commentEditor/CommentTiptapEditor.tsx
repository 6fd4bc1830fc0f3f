import { Extension, type Extensions } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import type { LiveTextProps } from '#client/components/documentEditor/elementTextTypes.ts';
import {
  type GetTextProps,
  getCommonTiptapExtensions,
} from '#client/components/documentEditor/extensions/commonExtensions.ts';
import { SubmitOnDone } from '#client/components/documentEditor/extensions/SubmitOnDone.ts';
import { LiveText } from '#client/components/documentEditor/live/LiveText.tsx';
import { isTiptapEditorEmpty } from '#common/documentEditor/documentUtils.ts';
import { submitComment } from './submitComment.ts';

const getCommentExtensions = (getProps: GetTextProps): Extensions => [
  Document,
  ...getCommonTiptapExtensions(getProps),
  SubmitOnDone.configure({ onSubmit: (content) => getProps().onSubmit?.(content) }),
  Extension.create({
    name: 'comment',
    addKeyboardShortcuts: () => ({
      Enter({ editor }) {
        submitComment(editor);
        return true;
      },
    }),
    onUpdate({ editor }) {
      const isEmpty = isTiptapEditorEmpty(editor);
      // An emptied draft is forgotten at once, so the editor must not go on taking the old one for stored.
      if (isEmpty) editor.commands.flushPendingUpdate();
      getProps().onActivity?.(isEmpty);
    },
  }),
];

export const CommentTiptapEditor = (props: LiveTextProps) => (
  <LiveText {...props} getExtensions={getCommentExtensions} />
);
