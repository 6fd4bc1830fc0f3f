import { type DraftEditorCommand, EditorState, Modifier, RichUtils } from 'draft-js';
import type { KeyboardEvent } from 'react';
import { hasCommandModifier } from '../../../../utils/keyboard/keyboardUtility.ts';
import { editorGetCurrentBlock, removeBlockStyle, removeEntireBlock } from '../../customRichUtils/blocks.ts';
import { getEntityAndRangeAtPoint } from '../../customRichUtils/entities.ts';
import { editorGetCurrentInlineStyle, shouldOverrideCurrentInlineStyle } from '../../customRichUtils/inlineStyles.ts';
import {
  comparePoints,
  createSelection,
  getFollowingPoint,
  getRangeEndPoint,
  getRangeStartPoint,
  getSelectionRange,
} from '../../customRichUtils/selection.ts';
import { insertNewline, insertSoftNewline } from '../../customRichUtils/text.ts';
import { DRAFT_COMMANDS, DRAFT_ENTITY_MUTABILITY } from '../../draftjsConstants.ts';
import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';
import { handleWith } from '../utils/handleWith.ts';

const { UNSTYLED, BLOCKQUOTE, HEADING_PREFIX } = STYLE_COMMANDS;

/** The framework has no classes for deeper items. */
const MAX_LIST_DEPTH = 4;

/** One whole line with its line end is selected, as after a triple click. */
function handleFullLineBackspace(editorState: EditorState, command: string) {
  const { startKey, startOffset, endKey, endOffset } = getSelectionRange(editorState.getSelection());
  const isLine = startOffset + endOffset === 0 && editorState.getCurrentContent().getKeyAfter(startKey) === endKey;
  if (isLine && command === DRAFT_COMMANDS.BACKSPACE) return removeEntireBlock(editorState, startKey, 'backward');
  if (isLine && command === DRAFT_COMMANDS.DELETE) return removeEntireBlock(editorState, startKey, 'forward');
  return undefined;
}

function getNewStateOnReturn(event: KeyboardEvent, editorState: EditorState) {
  if (hasCommandModifier(event)) return undefined;
  if (event.shiftKey) return insertSoftNewline(editorState);

  const block = editorGetCurrentBlock(editorState);
  const type = block.getType();
  const isLastOfType = editorState.getCurrentContent().getBlockAfter(block.getKey())?.getType() !== type;
  const isEmpty = block.getLength() === 0 && editorState.getSelection().isCollapsed();
  if (isEmpty && isLastOfType && type !== UNSTYLED) return removeBlockStyle(editorState);
  return insertNewline(editorState, type.includes(HEADING_PREFIX) || type === BLOCKQUOTE ? UNSTYLED : undefined);
}

/** The caret passes a mention in one step. */
function stepOverEntity(event: KeyboardEvent, editorState: EditorState, forward: boolean) {
  const content = editorState.getCurrentContent();
  const selection = editorState.getSelection();
  if (!selection.isCollapsed() && !event.shiftKey) return undefined;
  const focus = { key: selection.getFocusKey(), offset: selection.getFocusOffset() };
  const point = getFollowingPoint(content, focus, forward, event.altKey);
  const found = getEntityAndRangeAtPoint(content, point);
  if (found?.entity.getMutability() !== DRAFT_ENTITY_MUTABILITY.IMMUTABLE) return undefined;
  const start = getRangeStartPoint(found.entityRange);
  if (comparePoints(content.getBlockMap(), point, start) === 0) return undefined;

  const target = forward ? getRangeEndPoint(found.entityRange) : start;
  const anchor = event.shiftKey ? { key: selection.getAnchorKey(), offset: selection.getAnchorOffset() } : target;
  const isBackward = comparePoints(content.getBlockMap(), anchor, target) > 0;
  return EditorState.forceSelection(editorState, createSelection(anchor, target).merge({ isBackward }));
}

function typeIntoEmptyLine(editorState: EditorState, text: string) {
  const style = editorGetCurrentInlineStyle(editorState);
  const content = Modifier.insertText(editorState.getCurrentContent(), editorState.getSelection(), text, style);
  return EditorState.push(editorState, content, 'insert-characters');
}

/** Stands near the end of a list: Return, the removals, and the framework's standard commands. */
export const editingHelperPlugin = {
  keyBindingFn(event, { getEditorState, setEditorState }) {
    if (event.key === 'Tab') {
      setEditorState(RichUtils.onTab(event, getEditorState(), MAX_LIST_DEPTH));
    } else if ((event.key === 'ArrowLeft' || event.key === 'ArrowRight') && !hasCommandModifier(event)) {
      const stepped = stepOverEntity(event, getEditorState(), event.key === 'ArrowRight');
      if (!stepped) return undefined;
      event.preventDefault();
      setEditorState(stepped);
    }
    return undefined;
  },

  handleKeyCommand: (command, editorState, editor) =>
    handleWith(
      editor,
      handleFullLineBackspace(editorState, command) ??
        RichUtils.handleKeyCommand(editorState, command as DraftEditorCommand),
    ),

  handleReturn: (event, editorState, editor) => handleWith(editor, getNewStateOnReturn(event, editorState)),

  handleBeforeInput: (text, editorState, editor) =>
    handleWith(editor, shouldOverrideCurrentInlineStyle(editorState) ? typeIntoEmptyLine(editorState, text) : null),
} satisfies EditorPlugin;
