import { type Editor, Extension, type Extensions } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { mapValues } from 'es-toolkit';
import {
  type GetTextProps,
  getCommonTiptapExtensions,
} from '#client/components/documentEditor/extensions/commonExtensions.ts';
import { AppUndo, OneLineDocument, TaskPaste } from '#client/components/documentEditor/extensions/taskExtensions.ts';
import type { AppMiddlewareApi, AppThunk } from '#client/store/storeTypes.ts';
import { movePointIntoText } from '#client/utils/dom/movePointIntoText.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { isTiptapSelectionCollapsedAtEnd } from '#common/documentEditor/documentUtils.ts';
import { DEFAULT_TIPTAP_EXTENSION_PRIORITY } from '#common/documentEditor/jsonContent.ts';
import { indentTask, unindentTask } from '../../taskList/taskListActions.ts';
import { openAssignmentByTyping, openPillPopup } from '../pills/taskPillActions.ts';
import { type TaskCaret, takeTaskCaret, toggleTaskCompletion } from '../taskActions.ts';
import { createTaskCommands, TEXT_START } from './taskCommands.ts';

function getCaretPosition(view: EditorView, caret: TaskCaret) {
  if (typeof caret === 'number') return TEXT_START + caret;
  const { x: left, y: top } = movePointIntoText(view.dom, caret);
  return view.posAtCoords({ left, top })?.pos;
}

const asksForAssignee = ({ state }: EditorView, typed: string) =>
  typed === '@' && isTiptapSelectionCollapsedAtEnd(state) && /.\s$/s.test(state.doc.textContent);

export function getTaskTiptapExtensions(
  getProps: GetTextProps,
  store: AppMiddlewareApi,
  elementId: string,
): Extensions {
  const { dispatch } = store;
  const commands = createTaskCommands(store, elementId);
  let ownEditor: Editor;

  const saveAnd = (thunk: AppThunk) => (editor: Editor) => {
    editor.commands.flushPendingUpdate();
    dispatch(thunk);
    return true;
  };

  const keys: Record<string, (editor: Editor) => boolean> = {
    Enter: commands.enter,
    'Mod-Enter': () => true,
    'Alt-Enter': () => true,
    Backspace: commands.backspace,
    Delete: commands.deleteForward,
    ArrowUp: commands.up,
    ArrowDown: commands.down,
    ArrowLeft: commands.left,
    ArrowRight: commands.right,
    Tab: saveAnd(indentTask(elementId)),
    'Shift-Tab': saveAnd(unindentTask(elementId)),
    'Mod-.': saveAnd(toggleTaskCompletion(elementId)),
    'Mod-Shift-2': saveAnd(openPillPopup('due-date', elementId)),
  };

  const TaskKeys = Extension.create({
    name: 'taskKeys',
    priority: DEFAULT_TIPTAP_EXTENSION_PRIORITY + 100,
    addKeyboardShortcuts: () => mapValues(keys, (run) => () => run(ownEditor)),

    addProseMirrorPlugins() {
      ownEditor = this.editor;
      const handleTextInput = (view: EditorView, _from: number, _to: number, typed: string) =>
        asksForAssignee(view, typed) && saveAnd(openAssignmentByTyping(elementId))(this.editor);
      return [new Plugin({ props: { handleTextInput } })];
    },

    onFocus() {
      const caret = takeTaskCaret(elementId);
      const position = caret === undefined ? undefined : getCaretPosition(this.editor.view, caret);
      if (position !== undefined) this.editor.commands.setTextSelection(position);
    },
  });

  return [
    OneLineDocument,
    TaskKeys,
    AppUndo.configure({ onUndo: () => dispatch(undoAction()), onRedo: () => dispatch(redoAction()) }),
    TaskPaste.configure({
      readFirstBlock: commands.readFirstLine,
      createMultipleNewTasksWithContent: (lines, depths) => commands.addLines(ownEditor, lines, depths),
    }),
    ...getCommonTiptapExtensions(getProps),
  ];
}
