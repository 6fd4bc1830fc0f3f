import { insertContent } from '../../customRichUtils/text.ts';
import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';
import { handleWith } from '../utils/handleWith.ts';
import { handleCharacter } from './markdownConversions.ts';
import { handleBlockTypeContextChange, restoreMarker } from './markerRestoring.ts';
import { readPastedMarkdown } from './pastedMarkdown.ts';

const INLINE_CODE_STYLE = {
  padding: '0.1rem 0.4rem',
  borderRadius: 'var(--radius-element)',
  background: 'var(--ws-text-code-background-color)',
  color: 'var(--ws-text-code-color)',
  fontFamily: 'var(--font-element-code)',
  fontSize: 'var(--font-size-element-secondary)',
};

/** Turns typed and pasted markdown into formatting. Without block styles, only typed inline styles and links. */
export const createMarkdownPlugin = ({ enableBlockStyles }: { enableBlockStyles: boolean }): EditorPlugin => ({
  customStyleMap: { [STYLE_COMMANDS.CODE]: INLINE_CODE_STYLE },

  handleBeforeInput(text, editorState, editor) {
    const converted = handleCharacter(editorState, text, enableBlockStyles);
    if (converted && text === ' ') handleBlockTypeContextChange(editorState, converted);
    return handleWith(editor, converted);
  },

  handlePastedText(text, html, editorState, editor) {
    const markdown = enableBlockStyles ? readPastedMarkdown(text, html) : undefined;
    return handleWith(editor, markdown && insertContent(editorState, markdown));
  },

  keyBindingFn(event, editor) {
    const restored = event.key === 'Backspace' && restoreMarker(editor.getEditorState());
    if (!restored) return undefined;
    event.preventDefault();
    editor.setEditorState(restored);
  },
});
