import { Extension, type Extensions } from '@tiptap/core';
import { Document } from '@tiptap/extension-document';
import { isTiptapEditorEmpty } from '#common/documentEditor/documentUtils.ts';
import type { LiveTextProps } from '../../../components/documentEditor/elementTextTypes.ts';
import {
  type GetTextProps,
  getCommonTiptapExtensions,
} from '../../../components/documentEditor/extensions/commonExtensions.ts';
import { SubmitOnDone } from '../../../components/documentEditor/extensions/SubmitOnDone.ts';
import { LiveText } from '../../../components/documentEditor/live/LiveText.tsx';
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
