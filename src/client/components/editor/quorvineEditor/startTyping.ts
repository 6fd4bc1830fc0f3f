import type { EditorState } from 'draft-js';
import { takeWhile } from 'es-toolkit';
import { type PressedKey, typingBufferSingleton } from '#client/utils/keyboard/typingBufferSingleton.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { editorGetCurrentBlock } from '../customRichUtils/blocks.ts';
import { forceFocus, getCaretIn, getFocusEndSelection } from '../customRichUtils/selection.ts';
import { insertNewline, replaceSelectionWithText } from '../customRichUtils/text.ts';
import { getEditorPointAt } from '../domUtils/readEditorDom.ts';
import { HANDLER_RETURN_VALUES } from '../draftjsConstants.ts';
import type { PluginFunctions } from '../plugins/pluginTypes.ts';
import type { composePlugins } from '../plugins/utils/pluginHost.ts';
import { DEFAULT_INDENTATION } from '../textConstants.ts';

const { handled } = HANDLER_RETURN_VALUES;

export function placeCaret(editorState: EditorState, root: HTMLElement, caret: number | Point | undefined) {
  const content = editorState.getCurrentContent();
  const point =
    typeof caret === 'number'
      ? { key: content.getFirstBlock().getKey(), offset: caret }
      : caret && getEditorPointAt(root, caret);
  const block = point && content.getBlockForKey(point.key);
  return forceFocus(editorState, block ? getCaretIn(block, point.offset) : getFocusEndSelection(content));
}

const isCaretKey = ({ key }: PressedKey) => /^(Home|End|Arrow)/.test(key);

/** Follows the keys that were pressed before the first character. Single steps do not count. */
function moveCaret(editorState: EditorState, { key, ctrlKey }: PressedKey) {
  const content = editorState.getCurrentContent();
  if (ctrlKey && key === 'End') return forceFocus(editorState, getFocusEndSelection(content));
  const block = ctrlKey ? content.getFirstBlock() : editorGetCurrentBlock(editorState);
  if (key !== 'Home' && key !== 'End') return editorState;
  return forceFocus(editorState, getCaretIn(block, key === 'Home' ? 0 : block.getLength()));
}

/** Enters what was typed before the editor was there. Several lines count as a paste, where a plugin cares. */
export function typeBufferedText(host: ReturnType<typeof composePlugins>, editor: PluginFunctions, root: HTMLElement) {
  const keys = typingBufferSingleton.takeKeys();
  const caretKeys = takeWhile(keys, isCaretKey);
  editor.setEditorState(caretKeys.reduce(moveCaret, editor.getEditorState()));
  typingBufferSingleton.addKeys(keys.slice(caretKeys.length));

  const text = typingBufferSingleton.getChars().replaceAll('\t', DEFAULT_INDENTATION);
  typingBufferSingleton.clear();
  if (text.includes('\n') && host.handlePastedText(text, undefined) === handled) return;

  function press({ key }: PressedKey) {
    if (key === 'Enter') editor.setEditorState(insertNewline(editor.getEditorState()));
    else if (host.handleBeforeInput(key) !== handled) {
      editor.setEditorState(replaceSelectionWithText(editor.getEditorState(), key));
    }
  }
  typingBufferSingleton.addChar(text);
  void typingBufferSingleton.replay(press, () => root.contains(document.activeElement));
}
