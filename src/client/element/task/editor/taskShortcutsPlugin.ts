import type { KeyboardEvent } from 'react';
import { editorGetTextPriorToSelection } from '#client/components/editor/customRichUtils/blocks.ts';
import { HANDLER_RETURN_VALUES } from '#client/components/editor/draftjsConstants.ts';
import type { EditorPlugin, PluginFunctions } from '#client/components/editor/plugins/pluginTypes.ts';
import { isCaretAtEnd, readPastedLines } from '#client/components/editor/plugins/taskShortcuts/taskTextEdits.ts';
import type { AppMiddlewareApi } from '#client/store/storeTypes.ts';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { KEY_CODES } from '#client/utils/keyboard/keyConstants.ts';
import { indentTask, unindentTask } from '../../taskList/taskListActions.ts';
import { openAssignmentByTyping, openPillPopup } from '../pills/taskPillActions.ts';
import { toggleTaskCompletion } from '../taskActions.ts';
import { createTaskBlockCommands } from './taskBlockCommands.ts';

const { handled } = HANDLER_RETURN_VALUES;

const getKeyName = (event: KeyboardEvent) =>
  `${hasCommandModifier(event) ? 'Mod-' : ''}${event.altKey ? 'Alt-' : ''}${event.shiftKey ? 'Shift-' : ''}${event.keyCode}`;

/** Makes the block editor of one to-do a row of its list. */
export function createTaskShortcutsPlugin(store: AppMiddlewareApi, elementId: string): EditorPlugin {
  const commands = createTaskBlockCommands(store, elementId);
  const openAssignmentPopup = commands.saveAnd(openAssignmentByTyping(elementId));

  /** Each function answers whether it has taken the key. */
  const keys: Record<string, ((editor: PluginFunctions) => boolean) | undefined> = {
    [KEY_CODES.BACKSPACE]: commands.backspace,
    [KEY_CODES.DELETE]: commands.deleteForward,
    [KEY_CODES.UP_ARROW]: commands.up,
    [KEY_CODES.DOWN_ARROW]: commands.down,
    [KEY_CODES.LEFT_ARROW]: commands.left,
    [KEY_CODES.RIGHT_ARROW]: commands.right,
    [KEY_CODES.TAB]: commands.saveAnd(indentTask(elementId)),
    [`Shift-${KEY_CODES.TAB}`]: commands.saveAnd(unindentTask(elementId)),
    [`Mod-${KEY_CODES.PERIOD}`]: commands.saveAnd(toggleTaskCompletion(elementId)),
    [`Mod-Shift-${KEY_CODES[2]}`]: commands.saveAnd(openPillPopup('due-date', elementId)),
  };

  return {
    keyBindingFn(event, editor) {
      if (!keys[getKeyName(event)]?.(editor)) return undefined;
      event.preventDefault();
      event.stopPropagation();
    },

    handleReturn(event, _editorState, editor) {
      const isIgnored = event.altKey || hasCommandModifier(event);
      if (event.shiftKey && !isIgnored) return undefined;
      event.stopPropagation();
      if (!isIgnored) commands.enter(editor);
      return handled;
    },

    handleBeforeInput(text, editorState, editor) {
      const followsWords = text === '@' && /.\s$/s.test(editorGetTextPriorToSelection(editorState));
      return followsWords && isCaretAtEnd(editorState) && openAssignmentPopup(editor) ? handled : undefined;
    },

    handlePastedText(text, html, _editorState, editor) {
      const lines = readPastedLines(text ?? '', html ?? '');
      if (lines.length > 0) commands.paste(editor, lines);
      // A paste of nothing but line breaks is dropped: it would give the to-do a second block.
      return lines.length > 0 || /[\r\n]/.test(text ?? '') ? handled : undefined;
    },
  };
}
