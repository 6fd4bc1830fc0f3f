import { type ContentBlock, ContentState, EditorState, Modifier } from 'draft-js';
import type { RawContent } from '#common/documentEditor/rawContent.ts';
import { readHtmlBlocks } from '../../customRichUtils/pastedHtml.ts';
import { fromRawContent, toRawContent } from '../../customRichUtils/rawConversion.ts';
import {
  createSelection,
  forceFocus,
  getFocusEndSelection,
  getRangeEndPoint,
  getRangeStartPoint,
  getSelectionRange,
  getSelectionStateForContent,
} from '../../customRichUtils/selection.ts';
import { insertContent } from '../../customRichUtils/text.ts';
import { BLOCK_METADATA, STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import { readPastedMarkdown } from '../markdownSupport/pastedMarkdown.ts';

const { STRIKETHROUGH, UNSTYLED } = STYLE_COMMANDS;

export type TaskLine = { textContent: RawContent; isComplete?: true };

function getRanges(editorState: EditorState) {
  const whole = getSelectionStateForContent(editorState.getCurrentContent());
  return { whole: getSelectionRange(whole), selected: getSelectionRange(editorState.getSelection()) };
}

export function isCaretAtStart(editorState: EditorState) {
  const { whole, selected } = getRanges(editorState);
  return selected.endKey === whole.startKey && selected.endOffset === 0;
}

export function isCaretAtEnd(editorState: EditorState) {
  const { whole, selected } = getRanges(editorState);
  return selected.startKey === whole.endKey && selected.startOffset === whole.endOffset;
}

/** What stands before the selection, and what after it. Selected text is in neither. */
export function splitAtSelection(editorState: EditorState) {
  const content = editorState.getCurrentContent();
  const { whole, selected } = getRanges(editorState);
  const fromSelection = createSelection(getRangeStartPoint(selected), getRangeEndPoint(whole));
  const toSelection = createSelection(getRangeStartPoint(whole), getRangeEndPoint(selected));
  const tail = Modifier.removeRange(content, toSelection, 'forward');
  return {
    head: EditorState.push(editorState, Modifier.removeRange(content, fromSelection, 'forward'), 'remove-range'),
    tail: tail.hasText() ? toRawContent(tail) : undefined,
  };
}

/** Appends a text and leaves the caret at the seam. */
export function appendContent(editorState: EditorState, appended: RawContent) {
  const seam = getFocusEndSelection(editorState.getCurrentContent());
  const atSeam = EditorState.acceptSelection(editorState, seam);
  return forceFocus(insertContent(atSeam, fromRawContent(appended)), seam);
}

function toPlainLine(block: ContentBlock): RawContent {
  const { blocks, entityMap } = toRawContent(ContentState.createFromBlockArray([block]));
  return { blocks: [{ ...blocks[0], type: UNSTYLED, depth: 0, data: {} }], entityMap };
}

/** A ticked line is a finished to-do, and so is one that is struck through from end to end. */
function toTaskLine(block: ContentBlock): TaskLine {
  const textContent = toPlainLine(block);
  const isStruck = block.getCharacterList().every((character) => !!character?.hasStyle(STRIKETHROUGH));
  if (!isStruck && !block.getData().get(BLOCK_METADATA.CHECKED)) return { textContent };
  const [line] = textContent.blocks;
  const inlineStyleRanges = line.inlineStyleRanges.filter(({ style }) => style !== STRIKETHROUGH);
  return { textContent: { ...textContent, blocks: [{ ...line, inlineStyleRanges }] }, isComplete: true };
}

const hasText = (block: ContentBlock) => block.getText().trim() !== '';

/** Empty lines make no to-dos. A single line is only text, however it is styled. */
export function readPastedLines(text: string, html: string): TaskLine[] {
  const markdown = readPastedMarkdown(text, html);
  const styled = (markdown?.getBlocksAsArray() ?? readHtmlBlocks(html)).filter(hasText);
  const blocks = styled.length ? styled : ContentState.createFromText(text).getBlocksAsArray().filter(hasText);
  return blocks.length > 1 ? blocks.map(toTaskLine) : blocks.map((block) => ({ textContent: toPlainLine(block) }));
}
