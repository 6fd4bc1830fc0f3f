import { type ContentState, EditorState, Modifier } from 'draft-js';
import { BLOCK_METADATA } from '../richText/richTextConstants.ts';
import { editorGetCurrentBlock, mergeContent, updateContentStateMultiBlockMetadata } from './blocks.ts';
import { forceFocus } from './selection.ts';

/** The text gets the current inline style and no entity. A line feed in it breaks the line inside the block. */
export function replaceSelectionWithText(editorState: EditorState, text: string) {
  const style = editorState.getCurrentInlineStyle();
  const content = Modifier.replaceText(editorState.getCurrentContent(), editorState.getSelection(), text, style);
  const pushed = EditorState.push(editorState, content, 'insert-characters');
  return forceFocus(pushed, content.getSelectionAfter());
}

/** Puts a content in place of what is selected. */
export function insertContent(editorState: EditorState, inserted: ContentState) {
  const [content, selection] = [editorState.getCurrentContent(), editorState.getSelection()];
  const changed = Modifier.replaceWithFragment(content, selection, inserted.getBlockMap());
  return EditorState.push(editorState, changed, 'insert-fragment');
}

export const insertSoftNewline = (editorState: EditorState) => replaceSelectionWithText(editorState, '\n');

/** Splits the block. Of its data, only the centring passes to the new one. */
export function insertNewline(editorState: EditorState, blockType?: string) {
  const { TEXT_ALIGN_CENTER } = BLOCK_METADATA;
  let content = Modifier.splitBlock(editorState.getCurrentContent(), editorState.getSelection());
  const caret = content.getSelectionAfter();
  if (blockType) content = Modifier.setBlockType(content, caret, blockType);
  if (editorGetCurrentBlock(editorState).getData().get(TEXT_ALIGN_CENTER)) {
    content = updateContentStateMultiBlockMetadata(content, [caret.getStartKey()], { [TEXT_ALIGN_CENTER]: true });
  }
  content = mergeContent(content, { selectionBefore: editorState.getSelection() });
  return EditorState.set(EditorState.push(editorState, content, 'split-block'), { inlineStyleOverride: null });
}

/** Makes the content the step to which an undo returns. */
export const replaceTopOfEditorStateUndoStack = (editorState: EditorState, content: ContentState) =>
  EditorState.set(editorState, {
    undoStack: editorState.getUndoStack().pop().push(content),
    currentContent: mergeContent(editorState.getCurrentContent(), { selectionBefore: content.getSelectionAfter() }),
  });
