// Each command is done before its key event returns, so the next key already reaches the to-do that is edited next.
import type { Editor } from '@tiptap/core';
import { toJsonContent } from '#client/components/documentEditor/extensions/ExternalStoreSynchroniser.ts';
import type { AppMiddlewareApi } from '#client/store/storeTypes.ts';
import { getGestureTransactionId } from '#client/utils/undoRedo/undoRedoSelector.ts';
import { isTiptapEditorEmpty, isTiptapSelectionCollapsedAtEnd } from '#common/documentEditor/documentUtils.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { readPastedTask } from '#common/tasks/taskText.ts';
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

/** The position of the first character, inside the one paragraph. */
export const TEXT_START = 1;

const isAtStart = ({ state: { selection } }: Editor) => selection.empty && selection.from === TEXT_START;
const isAtEnd = ({ state }: Editor) => isTiptapSelectionCollapsedAtEnd(state);

export function createTaskCommands({ dispatch, getState }: AppMiddlewareApi, elementId: string) {
  let isFirstPastedLineComplete = false;

  /** Begins a new undo step: what was typed so far is one of its own. */
  function beginStep(editor: Editor) {
    editor.commands.flushPendingUpdate();
    return getGestureTransactionId(getState());
  }

  const insert = (contents: ElementContent[], transactionId: number, before?: boolean) =>
    unlessRefused(() => dispatch(insertTasks({ elementId, contents, before, transactionId })));

  /**
   * Handles Return. An empty to-do steps out of the one around it, and only an outermost one is followed by another.
   */
  function enter(editor: Editor) {
    if (isTiptapEditorEmpty(editor) && getTaskPosition(getState(), elementId)?.row.depth) {
      dispatch(unindentTask(elementId));
      return true;
    }
    const transactionId = beginStep(editor);
    if (isAtStart(editor) && !isAtEnd(editor)) {
      insert([{}], transactionId, true);
      return true;
    }

    const { doc, selection } = editor.state;
    const end = doc.content.size - 1;
    const id = insert([selection.to < end ? { textContent: toJsonContent(doc.cut(selection.to)) } : {}], transactionId);
    if (!id) return true;

    const from = Math.max(selection.from, TEXT_START);
    editor.chain().deleteRange({ from, to: end }).flushPendingUpdate({ transactionId }).run();
    dispatch(editTask({ id, caret: 0, transactionId }));
    return true;
  }

  function backspace(editor: Editor) {
    if (!isAtStart(editor)) return false;
    editor.commands.flushPendingUpdate();
    dispatch(isTiptapEditorEmpty(editor) ? moveTaskToTrash({ elementId }) : joinToPreviousTask(elementId));
    return true;
  }

  function deleteForward(editor: Editor) {
    if (!isAtEnd(editor)) return false;
    const transactionId = beginStep(editor);
    const nextId = getTaskPosition(getState(), elementId)?.next?.id;

    if (isTiptapEditorEmpty(editor)) {
      dispatch(moveTaskToTrash({ elementId, forward: true, transactionId }));
    } else if (nextId) {
      const seam = editor.state.selection.from;
      const tail = getTaskInlineNodes(getState(), nextId).map((node) => editor.schema.nodeFromJSON(node));
      const append = editor.chain().command(({ tr }) => !!tr.insert(seam, tail));
      append.setTextSelection(seam).flushPendingUpdate({ transactionId }).run();
      dispatch(moveTaskToTrash({ elementId: nextId, transactionId }));
    }
    return true;
  }

  /** Leads from the first or last line into the nearest line of the neighbour, straight above or below the caret. */
  function leaveVertically({ view }: Editor, direction: 'up' | 'down') {
    const { selection } = view.state;
    if (!selection.empty || !view.endOfTextblock(direction)) return false;
    const x = view.coordsAtPos(selection.head).left;
    return direction === 'up'
      ? dispatch(goToPreviousTask(elementId, { x, y: Infinity }))
      : dispatch(goToNextTask(elementId, { x, y: -Infinity }));
  }

  function readFirstLine(line: JsonContent) {
    const { textContent, isComplete = false } = readPastedTask(line);
    isFirstPastedLineComplete = isComplete;
    return textContent;
  }

  /** Adds the further lines of a paste, in one undo step with the first, which the editor has taken already. */
  function addLines(editor: Editor, lines: JsonContent[], depths: number[]) {
    const transactionId = getGestureTransactionId(getState());
    editor.commands.flushPendingUpdate({ transactionId });
    if (isFirstPastedLineComplete) dispatch(setTaskCompletion({ id: elementId, isComplete: true, transactionId }));
    const insertion = { elementId, contents: lines.map(readPastedTask), depths, transactionId };
    const id = unlessRefused(() => dispatch(insertTasks(insertion)));
    if (id) dispatch(editTask({ id, transactionId }));
  }

  return {
    enter,
    backspace,
    deleteForward,
    readFirstLine,
    addLines,
    up: (editor: Editor) => leaveVertically(editor, 'up'),
    down: (editor: Editor) => leaveVertically(editor, 'down'),
    left: (editor: Editor) => isAtStart(editor) && dispatch(goToPreviousTask(elementId)),
    right: (editor: Editor) => isAtEnd(editor) && dispatch(goToNextTask(elementId, 0)),
  };
}
