import type { MouseEvent } from 'react';
import { ElementText, type ElementTextProps } from '#client/components/documentEditor/ElementText.tsx';
import { createLazyEditor } from '#client/components/documentEditor/lazyEditor.ts';
import { loadTextTools } from '#client/components/documentEditor/textToolsLoader.ts';

const lazyCommentEditor = createLazyEditor(async () => {
  const [{ CommentTiptapEditor }] = await Promise.all([import('./CommentTiptapEditor.tsx'), loadTextTools()]);
  return CommentTiptapEditor;
});

/** Handles a press beside the text, which must neither take its focus nor end the editing. */
export function keepEditing(event: MouseEvent) {
  event.preventDefault();
  event.stopPropagation();
}

type CommentEditorProps = Omit<ElementTextProps, 'className' | 'lazyEditor' | 'isEditable' | 'isSingleSelected'>;

/** The thread decides when editing starts, so clicks pass through. The editor goes as soon as editing ends. */
export const CommentEditor = (props: CommentEditorProps) => (
  <ElementText
    {...props}
    className="CommentEditor CommentTiptapEditor"
    kind="comment"
    lazyEditor={lazyCommentEditor}
    isEditable
    isSingleSelected={false}
  />
);
