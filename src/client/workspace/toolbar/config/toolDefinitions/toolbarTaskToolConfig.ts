import { lazyView } from '#client/routing/lazyView.tsx';
import type { ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';

const loadViews = () => import('../../components/selectionTools/taskTools/taskTools.tsx');

const taskTool = (id: string, name: string, view: keyof Awaited<ReturnType<typeof loadViews>>, shortcut?: string[]) =>
  ({
    id,
    name,
    shortcut,
    height: TOOL_HEIGHT.SQUARE,
    appModeAvailability: ALL_APP_MODES,
    component: lazyView(loadViews, view),
  }) satisfies ToolbarToolDefinition;

export const TASK_TOOLS = {
  DUE_DATE: taskTool('DUE_DATE', 'Due date', 'DueDateTool', ['cmd', 'shift', '2']),
  ASSIGNMENT: taskTool('ASSIGNMENT', 'Assign', 'AssignUserTool', ['@']),
  INDENT_INCREASE: taskTool('INDENT_INCREASE', 'Indent', 'IndentTaskTool', ['Tab']),
  INDENT_DECREASE: taskTool('INDENT_DECREASE', 'Unindent', 'UnindentTaskTool', ['shift', 'Tab']),
};

export const preloadTaskTools = () =>
  Promise.all(Object.values(TASK_TOOLS).map(({ component }) => component.preload()));
