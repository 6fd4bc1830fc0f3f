// Only types come from the editor's libraries here: the toolbar reads this without loading them.
import type { EditorState } from '@tiptap/pm/state';
import { JsonAlignment } from '#common/documentEditor/jsonContent.ts';

/** Whether all selected text is centred that can be. */
export function isTextCentered({ doc, selection: { from, to } }: EditorState) {
  const alignments = new Set<string>();
  doc.nodesBetween(from, to, ({ attrs }) => {
    if (attrs.textAlign) alignments.add(attrs.textAlign);
  });
  return alignments.size === 1 && alignments.has(JsonAlignment.center);
}
