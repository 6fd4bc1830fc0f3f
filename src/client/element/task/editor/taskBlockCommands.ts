// Each command is done before its key event returns, so the next key already reaches the to-do that is edited next.
import type { EditorState } from 'draft-js';
import { isEmptyEditor } from '#client/components/editor/customRichUtils/blocks.ts';
import { fromRawContent } from '#client/components/editor/customRichUtils/rawConversion.ts';
import { insertContent } from '#client/components/editor/customRichUtils/text.ts';
import { getBlockDiv } from '#client/components/editor/domUtils/getBlockDiv.ts';
import type { PluginFunctions } from '#client/components/editor/plugins/pluginTypes.ts';
import {
  appendContent,
  isCaretAtEnd,
  isCaretAtStart,
  splitAtSelection,
  type TaskLine,
} from '#client/components/editor/plugins/taskShortcuts/taskTextEdits.ts';
import { handleEditorUndoRedoClear } from '#client/components/editor/store/editorCommands.ts';
import type { AppMiddlewareApi, AppThunk } from '#client/store/storeTypes.ts';
import { getSelectionRect } from '#client/utils/dom/getSelectionRect.ts';
import { getGestureTransactionId } from '#client/utils/undoRedo/undoRedoSelector.ts';
import { convertTiptapToDraft } from '#common/documentEditor/conversion/convertTiptapToDraft.ts';
import { isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { toTaskText } from '#common/tasks/taskText.ts';
import { unlessRefused } from '../../actions/RefusedEditError.ts';
import {
  getTaskInlineNodes,
  goToNextTask,
  goToPreviousTask,
  insertTasks,
  joinToPreviousTask,
  moveTaskToTrash,
  unindentTask,
} from '../../taskList/taskListActions.ts';
import { getTaskPosition } from '../../taskList/taskListSelector.ts';
import { editTask, setTaskCompletion } from '../taskActions.ts';

const keepFormat = (joined: JsonContent, replaced: unknown) =>
  isTiptapContent(replaced) ? joined : convertTiptapToDraft(joined);

/** Makes the editor forget its own steps, so that an undo takes back the whole of the command that follows. */
function handOver(editor: PluginFunctions, editorState: EditorState, transactionId?: number) {
  editor.setEditorState(handleEditorUndoRedoClear(editorState));
  editor.getProps().saveCurrentContent(transactionId);
}

export function createTaskBlockCommands({ dispatch, getState }: AppMiddlewareApi, elementId: string) {
  /** Begins a new undo step: what was typed so far is one of its own. */
  function beginStep(editor: PluginFunctions) {
    handOver(editor, editor.getEditorState());
    return getGestureTransactionId(getState());
  }

  const insert = (contents: ElementContent[], transactionId: number, before?: boolean) =>
    unlessRefused(() => dispatch(insertTasks({ elementId, contents, before, transactionId })));

  const saveAnd = (thunk: AppThunk) => (editor: PluginFunctions) => {
    handOver(editor, editor.getEditorState());
    dispatch(thunk);
    return true;
  };

  /**
   * Handles Return. An empty to-do steps out of the one around it, and only an outermost one is followed by another.
   */
  function enter(editor: PluginFunctions) {
    const transactionId = beginStep(editor);
    if (isEmptyEditor(editor.getEditorState()) && getTaskPosition(getState(), elementId)?.row.depth) {
      dispatch(unindentTask(elementId));
      return;
    }
    const editorState = editor.getEditorState();
    if (isCaretAtStart(editorState) && !isCaretAtEnd(editorState)) {
      insert([{}], transactionId, true);
      return;
    }

    const { head, tail } = splitAtSelection(editorState);
    const id = insert([tail ? { textContent: tail } : {}], transactionId);
    if (!id) return;
    handOver(editor, head, transactionId);
    dispatch(editTask({ id, caret: 0, transactionId }));
  }

  function backspace(editor: PluginFunctions) {
    const editorState = editor.getEditorState();
    const leave = isEmptyEditor(editorState)
      ? moveTaskToTrash({ elementId })
      : joinToPreviousTask(elementId, keepFormat);
    return isCaretAtStart(editorState) && saveAnd(leave)(editor);
  }

  function deleteForward(editor: PluginFunctions) {
    if (!isCaretAtEnd(editor.getEditorState())) return false;
    const transactionId = beginStep(editor);
    const nextId = getTaskPosition(getState(), elementId)?.next?.id;

    if (isEmptyEditor(editor.getEditorState())) {
      dispatch(moveTaskToTrash({ elementId, forward: true, transactionId }));
    } else if (nextId) {
      const tail = convertTiptapToDraft(toTaskText(getTaskInlineNodes(getState(), nextId)));
      handOver(editor, appendContent(editor.getEditorState(), tail), transactionId);
      dispatch(moveTaskToTrash({ elementId: nextId, transactionId }));
    }
    return true;
  }

  /** Leads from the first or last line into the nearest line of the neighbour, straight above or below the caret. */
  function leaveVertically(editor: PluginFunctions, direction: 'up' | 'down') {
    const selection = editor.getEditorState().getSelection();
    const box = getBlockDiv(selection.getStartKey())?.closest('[data-contents]')?.getBoundingClientRect();
    const caret = getSelectionRect();
    if (!selection.isCollapsed() || !box || !caret) return false;

    const room = direction === 'up' ? caret.top - box.top : box.bottom - caret.bottom;
    if (room >= caret.height) return false;
    return direction === 'up'
      ? dispatch(goToPreviousTask(elementId, { x: caret.left, y: Infinity }))
      : dispatch(goToNextTask(elementId, { x: caret.left, y: -Infinity }));
  }

  /** Pastes lines in one undo step. The first goes into this to-do, and each further one becomes a new to-do. */
  function paste(editor: PluginFunctions, [first, ...others]: TaskLine[]) {
    if (!others.length)
      return editor.setEditorState(insertContent(editor.getEditorState(), fromRawContent(first.textContent)));

    const transactionId = beginStep(editor);
    handOver(editor, insertContent(editor.getEditorState(), fromRawContent(first.textContent)), transactionId);
    if (first.isComplete) dispatch(setTaskCompletion({ id: elementId, isComplete: true, transactionId }));
    const id = insert(others, transactionId);
    if (id) dispatch(editTask({ id, transactionId }));
  }

  return {
    enter,
    backspace,
    deleteForward,
    paste,
    saveAnd,
    up: (editor: PluginFunctions) => leaveVertically(editor, 'up'),
    down: (editor: PluginFunctions) => leaveVertically(editor, 'down'),
    left: (editor: PluginFunctions) => isCaretAtStart(editor.getEditorState()) && dispatch(goToPreviousTask(elementId)),
    right: (editor: PluginFunctions) => isCaretAtEnd(editor.getEditorState()) && dispatch(goToNextTask(elementId, 0)),
  };
}
