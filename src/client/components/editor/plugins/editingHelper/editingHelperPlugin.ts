/*
 * Gives the editors their basic behaviour for input that the plugins before it have not handled.
 * Return, key commands and typed text are turned into a new editor state, or into nothing, and
 * handleWith takes it from there. The arrows and Tab go another way: keyBindingFn lets them set
 * the state directly and cancel the browser's action, and never returns a command.
 */
import { type DraftEditorCommand, EditorState, Modifier, RichUtils } from 'draft-js';
import { isEqual } from 'es-toolkit';
import type { KeyboardEvent } from 'react';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import {
  editorGetCurrentBlock,
  getCurrentBlockType,
  isListBlockType,
  removeBlockStyle,
  removeEntireBlock,
  shiftListItems,
} from '../../customRichUtils/blocks.ts';
import { getSelectionNextPoint, getSelectionPreviousPoint } from '../../customRichUtils/caretSteps.ts';
import { getEntityAndRangeAtPoint } from '../../customRichUtils/entities.ts';
import { editorGetCurrentInlineStyle, shouldOverrideCurrentInlineStyle } from '../../customRichUtils/inlineStyles.ts';
import {
  comparePoints,
  createSelection,
  forceFocus,
  getRangeEndPoint,
  getRangeStartPoint,
  getSelectionRange,
} from '../../customRichUtils/selection.ts';
import { insertNewline, insertSoftNewline } from '../../customRichUtils/text.ts';
import { DRAFT_COMMANDS, DRAFT_ENTITY_MUTABILITY } from '../../draftjsConstants.ts';
import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import type { EditorPlugin, PluginFunctions } from '../pluginTypes.ts';
import { handleWith } from '../utils/handleWith.ts';

const { UNSTYLED, BLOCKQUOTE, HEADING_PREFIX } = STYLE_COMMANDS;

/** Removes the block when one whole line with its line end is selected, as after a triple click. */
function handleFullLineBackspace(editorState: EditorState, command: string) {
  const { startKey, startOffset, endKey, endOffset } = getSelectionRange(editorState.getSelection());
  // Offsets are not negative, so a sum of 0 means that both are 0. The selection then runs from
  // the start of one block to the start of the next; a mere caret fails, as its start and end
  // share a key.
  const isLine = startOffset + endOffset === 0 && editorState.getCurrentContent().getKeyAfter(startKey) === endKey;
  if (isLine && command === DRAFT_COMMANDS.BACKSPACE) return removeEntireBlock(editorState, startKey, 'backward');
  if (isLine && command === DRAFT_COMMANDS.DELETE) return removeEntireBlock(editorState, startKey, 'forward');
  return undefined;
}

/** An empty last line of a list, a quote or the like becomes a paragraph. */
function tryToRemoveBlockStyle(editorState: EditorState) {
  const block = editorGetCurrentBlock(editorState);
  const type = block.getType();
  // At the end of the content there is no next block, and undefined differs from any type. An
  // empty item in the middle of a list is not the last of its type and keeps its style.
  const isLastOfType = editorState.getCurrentContent().getBlockAfter(block.getKey())?.getType() !== type;
  const isEmpty = block.getLength() === 0 && editorState.getSelection().isCollapsed();
  return isEmpty && isLastOfType && type !== UNSTYLED ? removeBlockStyle(editorState) : undefined;
}

function getNewStateOnReturn(event: KeyboardEvent, editorState: EditorState) {
  if (hasCommandModifier(event)) return undefined;
  if (event.shiftKey) return insertSoftNewline(editorState);

  const type = editorGetCurrentBlock(editorState).getType();
  // A heading of any level, or a quote, is followed by plain text. With undefined the split keeps
  // the type, so a list goes on with another item.
  const followingType = type.includes(HEADING_PREFIX) || type === BLOCKQUOTE ? UNSTYLED : undefined;
  // The order matters: in an empty last item insertNewline would add yet another item, and Return
  // could not end the list.
  return tryToRemoveBlockStyle(editorState) ?? insertNewline(editorState, followingType);
}

/** The caret passes a mention in one step. */
const onHorizontalArrow =
  (getPointAhead: typeof getSelectionNextPoint, getTarget: typeof getRangeEndPoint) =>
  (event: KeyboardEvent, { getEditorState, setEditorState }: PluginFunctions) => {
    const editorState = getEditorState();
    const selection = editorState.getSelection();
    // A plain arrow on a selected range only collapses it, which needs no help.
    if (hasCommandModifier(event) || (!selection.isCollapsed() && !event.shiftKey)) return;
    const point = getPointAhead(editorState, event.altKey);
    const found = getEntityAndRangeAtPoint(editorState, point);
    if (found?.entity.getMutability() !== DRAFT_ENTITY_MUTABILITY.IMMUTABLE) return;
    // The start of the range is still outside the mention, so the normal move ends in a proper
    // place.
    if (isEqual(point, getRangeStartPoint(found.entityRange))) return;

    const target = getTarget(found.entityRange);
    // With Shift the anchor stays and only the focus jumps; without it both are the target, which
    // makes a caret.
    const anchor = event.shiftKey ? { key: selection.getAnchorKey(), offset: selection.getAnchorOffset() } : target;
    // Draft.js does not work out the direction itself. With the anchor at 9 and the target at 4 in
    // one block the flag must be true, or start and end would be mixed up.
    const isBackward = comparePoints(editorState.getCurrentContent().getBlockMap(), anchor, target) > 0;
    event.preventDefault();
    setEditorState(forceFocus(editorState, createSelection(anchor, target).merge({ isBackward })));
  };

/**
 * Moving left comes out at the mention's start, moving right at its end.
 */
const onLeftArrow = onHorizontalArrow(getSelectionPreviousPoint, getRangeStartPoint);
const onRightArrow = onHorizontalArrow(getSelectionNextPoint, getRangeEndPoint);

/** Tab changes the level of list items. Outside lists it is left to the plugin that indents text. */
function onTab(event: KeyboardEvent, { getEditorState, setEditorState }: PluginFunctions) {
  if (!isListBlockType(getCurrentBlockType(getEditorState()))) return;
  event.preventDefault();
  setEditorState(shiftListItems(getEditorState(), event.shiftKey ? -1 : 1));
}

/**
 * Modifier.insertText accepts only a collapsed selection. The style is looked up with the editor's
 * own helper and not taken from the framework.
 */
function typeIntoEmptyLine(editorState: EditorState, text: string) {
  const style = editorGetCurrentInlineStyle(editorState);
  const content = Modifier.insertText(editorState.getCurrentContent(), editorState.getSelection(), text, style);
  return EditorState.push(editorState, content, 'insert-characters');
}

/** Handles Return, the removals and the framework's standard commands, where the plugins before it leave them. */
export const editingHelperPlugin = {
  // Since undefined is returned, a Tab outside a list can still reach tabReplacementPlugin where
  // an editor has it.
  keyBindingFn(event, editor) {
    if (event.key === 'ArrowLeft') onLeftArrow(event, editor);
    if (event.key === 'ArrowRight') onRightArrow(event, editor);
    if (event.key === 'Tab') onTab(event, editor);
    return undefined;
  },

  // The whole-line case must come first, as the standard removal would take the selected text but
  // leave a block joined from both. RichUtils gives null for commands it has no change for, and
  // these stay unhandled.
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
