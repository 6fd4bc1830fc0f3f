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
import { HYPERLINK, matchBlockTypeMarkdown, matchInlineStyleMarkdown } from './markdownPatterns.ts';

const { CODE, CODE_BLOCK, UNSTYLED } = STYLE_COMMANDS;
const OPEN_FENCE = '``';

function handleCodeBlockStyle(editorState: EditorState) {
  if (hasSelectionInCodeBlock(editorState)) {
    const { text, before } = getCaretLine(editorState);
    return text === OPEN_FENCE && before === OPEN_FENCE ? leaveCodeBlock(editorState) : undefined;
  }
  const isPlain = editorGetCurrentBlock(editorState).getType() === UNSTYLED;
  const isFence = isPlain && editorGetTextPriorToSelection(editorState) === OPEN_FENCE;
  return isFence ? changeCurrentBlockType(editorState, CODE_BLOCK) : undefined;
}

function handleBlockType(editorState: EditorState, typed: string) {
  if (typed === '`') return handleCodeBlockStyle(editorState);
  const currentType = editorGetCurrentBlock(editorState).getType();
  if (typed !== ' ' || (currentType !== UNSTYLED && !isListBlockType(currentType))) return undefined;
  const type = matchBlockTypeMarkdown(editorGetTextPriorToSelection(editorState));
  return type && changeCurrentBlockType(editorState, type);
}

/** A second space at the end of inline code takes the first one out of it. */
function removeCodeInlineStyle(editorState: EditorState, typed: string) {
  const block = editorGetCurrentBlock(editorState);
  const offset = editorState.getSelection().getStartOffset();
  const following = block.getInlineStyleAt(offset);
  if (typed !== ' ' || block.getText()[offset - 1] !== ' ' || following.has(CODE)) return undefined;
  const space = selectInBlock(block.getKey(), offset - 1, offset);
  const content = Modifier.replaceText(editorState.getCurrentContent(), space, ' ', following);
  return EditorState.push(editorState, content, 'change-inline-style');
}

function handleInlineStyle(editorState: EditorState, typed: string) {
  const markdown = matchInlineStyleMarkdown(editorGetTextPriorToSelection(editorState) + typed);
  return markdown && changeCurrentInlineStyle(editorState, markdown.match, markdown.inlineStyle);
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
  if (editorState.getCurrentInlineStyle().has(CODE)) return removeCodeInlineStyle(editorState, typed);
  return handleInlineStyle(editorState, typed) ?? handleLink(editorState, typed);
}

/** One undo of the conversion shows the text as it was typed, with its last character. */
function addMarkdownChangeToUndoStack(before: EditorState, after: EditorState, typed: string) {
  const style = before.getCurrentInlineStyle();
  const literal = Modifier.insertText(before.getCurrentContent(), before.getSelection(), typed, style);
  return replaceTopOfEditorStateUndoStack(after, literal);
}

export function handleCharacter(editorState: EditorState, typed: string, enableBlockStyles: boolean) {
  if (!editorState.getSelection().isCollapsed()) return undefined;
  const converted = (enableBlockStyles && handleBlockType(editorState, typed)) || handleInline(editorState, typed);
  return converted && addMarkdownChangeToUndoStack(editorState, converted, typed);
}
