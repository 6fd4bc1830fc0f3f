import { ElementType } from '#common/elements/elementTypes.ts';
import { registerTask } from '#common/tasks/index.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { getMainEditorId } from '../editing/elementEditorUtils.ts';
import { LoadableTaskContainer, LoadableTaskPresentational } from '../taskList/loadableTaskViews.ts';

/** The height in grid units. */
const ROW_HEIGHT = 4;

const { COLOR, TITLE, DUE_DATE, ASSIGNMENT, REACTION, INDENT_INCREASE, INDENT_DECREASE } = TOOLBAR_TOOLS;

export const registerTaskViews = () =>
  registerTask({
    containerComponent: LoadableTaskContainer,
    presentationalComponent: LoadableTaskPresentational,
    mainEditorKey: ElementType.TASK_TYPE,
    creationTool: null,
    estimateHeight: () => ROW_HEIGHT,
    earlyTyping: {
      [ElementType.TASK_TYPE]: {
        // The popup of a pill edits the to-do too, and has its own use for the keys.
        appliesTo: (task, editorId) => editorId === getMainEditorId({ element: task }),
        loadSave: async () => (await import('../taskList/taskListActions.ts')).enterTaskLines,
      },
    },
    tools: {
      editing: [COLOR, TITLE, DUE_DATE, ASSIGNMENT, REACTION, INDENT_INCREASE, INDENT_DECREASE],
      editingRange: [DUE_DATE, ASSIGNMENT, ...TOOL_SETS.TEXT_EDITING_INLINE],
    },
  });
