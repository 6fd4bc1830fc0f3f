import { type ContentState, type DraftInlineStyle, EditorState, Modifier } from 'draft-js';
import { forceFocus, getSelectionStateForContent, selectInBlock } from './selection.ts';

/** A content without characters has no styles to join, and gives nothing. */
const joinStyles =
  (join: (all: DraftInlineStyle, styles: DraftInlineStyle) => DraftInlineStyle) =>
  (content: ContentState): DraftInlineStyle | undefined =>
    content
      .getBlocksAsArray()
      .flatMap((block) => block.getCharacterList().toArray())
      .reduce<DraftInlineStyle | undefined>(
        (all, character) => (all ? join(all, character.getStyle()) : character.getStyle()),
        undefined,
      );

/** The styles that any character has. */
export const getAllContentInlineStyle = joinStyles((all, styles) => all.union(styles));

/** The styles that every character has. */
export const getContentInlineStyle = joinStyles((all, styles) => all.intersect(styles));

export const applyInlineStylesThroughoutContent = (content: ContentState, styles: readonly string[] = []) =>
  styles.reduce(
    (styled, style) => Modifier.applyInlineStyle(styled, getSelectionStateForContent(styled), style),
    content,
  );

/** Takes away entities too; the blocks keep their types. */
export function removeAllInlineStyle(editorState: EditorState) {
  const plain = editorState
    .getCurrentContent()
    .getBlocksAsArray()
    .reduce((content, block) => {
      const whole = selectInBlock(block.getKey(), 0, block.getLength());
      return Modifier.replaceText(content, whole, block.getText());
    }, editorState.getCurrentContent());
  return forceFocus(EditorState.push(editorState, plain, 'change-inline-style'), editorState.getSelection());
}
