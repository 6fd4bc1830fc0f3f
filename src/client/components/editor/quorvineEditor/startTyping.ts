import type { EditorState } from 'draft-js';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { typingBufferSingleton } from '../../documentEditor/typingBufferSingleton.ts';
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

/** Enters what was typed before the editor was there. Several lines count as a paste, where a plugin cares. */
export function typeBufferedText(host: ReturnType<typeof composePlugins>, editor: PluginFunctions, root: HTMLElement) {
  const text = typingBufferSingleton.getChars().replaceAll('\t', DEFAULT_INDENTATION);
  typingBufferSingleton.clear();
  if (text.includes('\n') && host.handlePastedText(text, undefined) === handled) return;

  function press(character: string) {
    if (character === '\n') editor.setEditorState(insertNewline(editor.getEditorState()));
    else if (host.handleBeforeInput(character) !== handled) {
      editor.setEditorState(replaceSelectionWithText(editor.getEditorState(), character));
    }
  }
  typingBufferSingleton.addChar(text);
  void typingBufferSingleton.replay(press, () => root.contains(document.activeElement));
}
