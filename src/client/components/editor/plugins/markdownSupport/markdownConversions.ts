// Each conversion gets the state before the typed character, and answers nothing where it does not apply.
import { EditorState, Modifier } from 'draft-js';
import {
  changeCurrentBlockType,
  editorGetCurrentBlock,
  editorGetTextPriorToSelection,
  isListBlockType,
} from '../../customRichUtils/blocks.ts';
import { changeCurrentInlineStyle } from '../../customRichUtils/inlineStyles.ts';
import { selectInBlock } from '../../customRichUtils/selection.ts';
import { replaceTopOfEditorStateUndoStack } from '../../customRichUtils/text.ts';
import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import { getCaretLine, hasSelectionInCodeBlock, leaveCodeBlock } from '../codeEditor/codeEdits.ts';
import { toLinkEntity } from '../link/linkEntity.ts';
import { BLOCK_PATTERNS, HYPERLINK, INLINE_PATTERNS } from './markdownPatterns.ts';

const { CODE, CODE_BLOCK, UNSTYLED } = STYLE_COMMANDS;
const OPEN_FENCE = '``';

function handleCodeFence(editorState: EditorState) {
  if (hasSelectionInCodeBlock(editorState)) {
    const { text, before } = getCaretLine(editorState);
    return text === OPEN_FENCE && before === OPEN_FENCE ? leaveCodeBlock(editorState) : undefined;
  }
  const isPlain = editorGetCurrentBlock(editorState).getType() === UNSTYLED;
  const isFence = isPlain && editorGetTextPriorToSelection(editorState) === OPEN_FENCE;
  return isFence ? changeCurrentBlockType(editorState, CODE_BLOCK) : undefined;
}

function handleBlockType(editorState: EditorState, typed: string) {
  if (typed === '`') return handleCodeFence(editorState);
  const currentType = editorGetCurrentBlock(editorState).getType();
  if (typed !== ' ' || (currentType !== UNSTYLED && !isListBlockType(currentType))) return undefined;
  const marker = editorGetTextPriorToSelection(editorState);
  const match = BLOCK_PATTERNS.find(({ pattern }) => pattern.test(marker));
  return match && changeCurrentBlockType(editorState, match.type);
}

/** A second space at the end of inline code takes the first one out of it. */
function leaveInlineCode(editorState: EditorState, typed: string) {
  const block = editorGetCurrentBlock(editorState);
  const offset = editorState.getSelection().getStartOffset();
  const following = block.getInlineStyleAt(offset);
  if (typed !== ' ' || block.getText()[offset - 1] !== ' ' || following.has(CODE)) return undefined;
  const space = selectInBlock(block.getKey(), offset - 1, offset);
  const content = Modifier.replaceText(editorState.getCurrentContent(), space, ' ', following);
  return EditorState.push(editorState, content, 'change-inline-style');
}

function handleInlineStyle(editorState: EditorState, typed: string) {
  const inline = INLINE_PATTERNS.get(typed);
  const match = inline?.pattern.exec(editorGetTextPriorToSelection(editorState) + typed);
  return inline && match ? changeCurrentInlineStyle(editorState, match, inline.style) : undefined;
}

function handleLink(editorState: EditorState, typed: string) {
  const before = editorGetTextPriorToSelection(editorState);
  const match = typed === ')' || typed === ' ' ? HYPERLINK.exec(before + typed) : null;
  if (!match) return undefined;

  const [, label, address] = match;
  const { entityType, mutability, data } = toLinkEntity(address.trim());
  const content = editorState.getCurrentContent().createEntity(entityType, mutability, data);
  const written = selectInBlock(editorState.getSelection().getStartKey(), match.index, before.length);
  const linked = Modifier.replaceText(content, written, label, undefined, content.getLastCreatedEntityKey());
  const spaced = typed === ' ' ? Modifier.insertText(linked, linked.getSelectionAfter(), ' ') : linked;
  return EditorState.push(editorState, spaced, 'apply-entity');
}

/** Code is left as it is typed: `list[i](x)` is no link there. */
function handleInline(editorState: EditorState, typed: string) {
  if (hasSelectionInCodeBlock(editorState)) return undefined;
  if (editorState.getCurrentInlineStyle().has(CODE)) return leaveInlineCode(editorState, typed);
  return handleInlineStyle(editorState, typed) ?? handleLink(editorState, typed);
}

/** One undo of the conversion shows the text as it was typed, with its last character. */
export function handleCharacter(editorState: EditorState, typed: string, enableBlockStyles: boolean) {
  const selection = editorState.getSelection();
  if (!selection.isCollapsed()) return undefined;
  const converted = (enableBlockStyles && handleBlockType(editorState, typed)) || handleInline(editorState, typed);
  if (!converted) return undefined;

  const style = editorState.getCurrentInlineStyle();
  const literal = Modifier.insertText(editorState.getCurrentContent(), selection, typed, style);
  return replaceTopOfEditorStateUndoStack(converted, literal);
}
