import type { ContentBlock, EditorState } from 'draft-js';
import { editorGetCurrentBlock, isListBlockType } from '../../customRichUtils/blocks.ts';
import { editorGetCurrentInlineStyle } from '../../customRichUtils/inlineStyles.ts';
import { isAllBlockTextSelection, isBlockSelection } from '../../customRichUtils/selection.ts';
import { BLOCK_METADATA, STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import { handleColorStyleCommand } from '../../store/editorCommands.ts';
import { hasSelectionInCodeBlock } from '../codeEditor/codeEdits.ts';
import { getColorStyleChange, getSelectedColorStyles } from '../textColor/getColorStyleChange.ts';
import { isBackgroundStyle, toBackgroundStyle } from '../textColor/textColorConstants.ts';

const { BLOCKQUOTE, CODE, CODE_BLOCK, HIGHLIGHT } = STYLE_COMMANDS;
const HIGHLIGHT_CYCLE = ['green', 'orange', 'pink', 'blue', 'grey'].map(toBackgroundStyle);

export const canBlockTypeAlignCenter = (type: string) =>
  type !== BLOCKQUOTE && type !== CODE_BLOCK && !isListBlockType(type);

export const isCentered = (block: ContentBlock) => !!block.getData().get(BLOCK_METADATA.TEXT_ALIGN_CENTER);

/** The first selected block decides for all whether they become centred. */
export const getToggledCentering = (editorState: EditorState) => ({
  [BLOCK_METADATA.TEXT_ALIGN_CENTER]: !isCentered(editorGetCurrentBlock(editorState)),
});

/** Inline code is for a part of a block, and for a caret that stands in inline code. */
export function getCodeCommand(editorState: EditorState) {
  const isInline = editorState.getSelection().isCollapsed()
    ? editorGetCurrentInlineStyle(editorState).has(CODE)
    : !isBlockSelection(editorState) && !isAllBlockTextSelection(editorState);
  return isInline && !hasSelectionInCodeBlock(editorState) ? CODE : CODE_BLOCK;
}

/** The last colour is followed by none. */
export function cycleThroughHighlightStyles(editorState: EditorState) {
  const current = getSelectedColorStyles(editorState).findLast(isBackgroundStyle) ?? '';
  const position = current === HIGHLIGHT ? 0 : HIGHLIGHT_CYCLE.indexOf(current);
  return handleColorStyleCommand(editorState, getColorStyleChange(editorState, HIGHLIGHT_CYCLE.at(position + 1)));
}
